/*
 * Loops one tune and moves its volume between 0 and 1 in a routine that advances once per frame.
 * PlayIntro and PlayOutro flip _shouldPlay and restart that routine. The sound itself starts in
 * PlayIntro and stops at the end of a fade to 0 or when the tune changes.
 */
#include "modes/minigames/music.h"

#include "framework/assets/api/audio_service.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static constexpr float FadeInSeconds = 5, FadeOutSeconds = 2;

MinigameMusic::MinigameMusic() {
    _connections += DomainEvents::RegisterDomainEventHandler<SceneStateChangedEvent>([this](auto& event) {
        if (event.CurrentScene == NavigationRoute::GAME && event.State != SceneStates::ENTER) PlayOutro();
    });
}

void MinigameMusic::PlayIntro(const Text& tune) {
    if (std::exchange(_shouldPlay, true)) return;
    _fade.StopAll();
    // The same tune, asked for again during its outro, keeps playing and fades up from its current
    // volume.
    if (_tune != tune) StopTune();
    _tune = tune;
    if (!std::exchange(_isPlaying, true)) {
        Service<IAudioService>()->PlayCachedSound(_tune, {.Loop = true, .Priority = 10, .Volume = 0});
    }
    _fade.Start(FadeTo(1, FadeInSeconds));
}

void MinigameMusic::PlayOutro() {
    if (!std::exchange(_shouldPlay, false)) return;
    _fade.StopAll();
    _fade.Start(FadeTo(0, FadeOutSeconds));
}

Routine MinigameMusic::FadeTo(float volume, float seconds) {
    while (_volume != volume) {
        co_await NextFrame();
        // The rate is constant, so an outro that begins at volume 0.5 takes 1 of the 2 seconds.
        const float step = Frame::Delta() / seconds;
        _volume = volume > _volume ? std::min(_volume + step, volume) : std::max(_volume - step, volume);
        ApplyVolume();
    }
    if (volume == 0) StopTune();
}

void MinigameMusic::StopTune() {
    if (std::exchange(_isPlaying, false)) Service<IAudioService>()->StopContinuousCachedSound(_tune);
    _volume = 0;
}

void MinigameMusic::ApplyVolume() {
    if (_isPlaying) Service<IAudioService>()->ChangeSoundVolume(_tune, _volume);
}

}
