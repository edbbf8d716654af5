// Binders that play sounds when a view model changes, sounds for buttons, and a slider for the volume.
#include "engine/random.h"
#include "engine/slider.h"
#include "framework/assets/api/audio_service.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/assets/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/touch_manager.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

using Sounds = Service<IAudioService>;

struct AudioProperties {
    ::Harbix::AudioFile AudioFile;
    float Delay = 0;
    float Percent = 0;  // where a range of values ends, from 0 to 1

    static void Describe(PartFields& f) { PART_FIELDS(f, AudioProperties, AudioFile, Delay, Percent); }
};

class AudioClipStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, AudioClipStateBinder, _audioClip, _delay);
    }

private:
    void OnBind(bool state) override {
        if (state) _sounds->PlaySound(_audioClip, {.Delay = _delay});
    }
    Ref<AudioClip> _audioClip;
    float _delay = 0;
    Sounds _sounds;
};

class RandomAudioFileStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, RandomAudioFileStateBinder, _audioFiles, _delay, _priority);
    }

private:
    void OnBind(bool state) override {
        if (!state || _audioFiles.empty()) return;
        auto& file = _audioFiles[size_t(Random::Range(0, int(_audioFiles.size())))];
        _sounds->PlayCachedSound(file.Name, {.Delay = _delay, .Priority = _priority});
    }
    std::vector<AudioFile> _audioFiles;
    float _delay = 0;
    int _priority = 0;
    Sounds _sounds;
};

// Plays a sound when the state becomes true: once, several times, or as a loop for some time.
class AudioFileStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, AudioFileStateBinder, _defaultAudio, _delaySource, _delay, _cooldown, _repeatCount,
            _loopPlayTime, _priority, _playOnEnable, _playOnEnableOnce);
        f.Method("Play", &AudioFileStateBinder::Play);
    }

private:
    void OnStart() override {
        _delaySource.Bind<float>([this](float delay) { _delay = delay; });
    }
    void OnEnabled() override {
        if (!_playOnEnable || (_playOnEnableOnce && _hasBeenEnabled)) return;
        _hasBeenEnabled = true;
        Play();
    }
    void OnBind(bool state) override {
        if (state && IsActiveAndEnabled() && !_repeating.IsRunning()) Play();
    }
    void OnDisabled() override { EndLoop(); }

    void Play() {
        if (_cooldown > 0) {
            _repeating = Start(Repeat());
        } else {
            PlayOnce(_delay);
        }
    }
    // While this runs, OnBind ignores the state.
    Routine Repeat() {
        for (int i = 0; i <= _repeatCount; ++i) {
            float delay = i == 0 ? _delay : 0;
            PlayOnce(delay);
            co_await Seconds(delay + _cooldown);
        }
    }
    void PlayOnce(float delay) {
        bool loops = _loopPlayTime > 0;
        _sounds->PlayCachedSound(_defaultAudio.Name,
            {.Delay = delay, .Loop = loops, .Priority = _priority, .Invoker = InstanceId()});
        if (!loops) return;
        _loopEnd.Stop();
        _loopEnd = After(_loopPlayTime, [this] { EndLoop(); });
    }
    void EndLoop() {
        if (_loopPlayTime > 0) _sounds->StopContinuousCachedSound(_defaultAudio.Name, InstanceId());
    }

    AudioFile _defaultAudio;
    ObserverOf<float> _delaySource;
    float _delay = 0;         // seconds, like the next two times
    float _cooldown = 0;      // how long the sound can't be played again
    int _repeatCount = 0;     // how often it is repeated, if there is a cooldown
    float _loopPlayTime = 0;  // how long it is played as a loop; 0: it isn't one
    int _priority = 0;
    bool _playOnEnable = false, _playOnEnableOnce = false;
    bool _hasBeenEnabled = false;
    RoutineHandle _repeating, _loopEnd;
    Sounds _sounds;
};

// Plays a loop while the state is true. The view model can change its volume.
class ContinuousAudioFileStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, ContinuousAudioFileStateBinder, _audioFile, _delay, _volumeSource, _volumeMultiplier,
            _playOnEnable, _playOnEnableOnce);
    }

private:
    void OnStart() override {
        _volumeSource.Bind<float>([this](float volume) {
            _volume = volume;
            if (_isPlaying) _sounds->ChangeSoundVolume(_audioFile.Name, Volume(), InstanceId());
        });
    }
    void OnEnabled() override {
        if (!_playOnEnable || (_playOnEnableOnce && _hasBeenEnabled)) return;
        _hasBeenEnabled = true;
        OnBind(true);
    }
    void OnBind(bool state) override {
        if (_isPlaying == state) return;
        _isPlaying = state;
        if (!state) return _sounds->StopContinuousCachedSound(_audioFile.Name, InstanceId());
        _sounds->PlayCachedSound(
            _audioFile.Name, {.Delay = _delay, .Loop = true, .Volume = Volume(), .Invoker = InstanceId()});
    }
    void OnDestroyed() override { OnBind(false); }
    float Volume() const { return _volume * _volumeMultiplier; }

    AudioFile _audioFile;
    float _delay = 0;
    ObserverOf<float> _volumeSource;
    float _volumeMultiplier = 1, _volume = 1;
    bool _playOnEnable = false, _playOnEnableOnce = false;
    bool _hasBeenEnabled = false, _isPlaying = false;
    Sounds _sounds;
};

// Has a sound for each state. It is played when the state changes, or, if there is an _invoker, each time
// this event is raised.
class MultipleAudioFileStateBinder final : public MultipleStatesBinderBase<AudioProperties> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, MultipleAudioFileStateBinder, _invoker);
    }

private:
    void OnStarted() override {
        _invoker.Bind([this] { Play(); });
        MultipleStatesBinderBase::OnStarted();
    }
    void Bind(int i) override {
        auto& option = _properties[size_t(i)];
        if (Exposes("AudioFile")) _audioToPlay = option.AudioFile;
        _delay = Exposes("Delay") ? option.Delay : 0;
        if (!_invoker.HasObservable()) Play();
    }
    void Play() { _sounds->PlayCachedSound(_audioToPlay.Name, {.Delay = _delay}); }

    ObserverOf<ObservableEvent> _invoker;
    AudioFile _audioToPlay;
    float _delay = 0;
    Sounds _sounds;
};

// Divides the values from 0 to 1 into ranges that have a sound each. When the observed value comes into a
// range, the sound is played.
class MultipleAudioFilePercentBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MultipleAudioFilePercentBinder, _rangeToObserve, _inverse, _audios);
    }

private:
    void OnStarted() override {
        std::ranges::stable_sort(_audios, {}, &AudioProperties::Percent);
        _rangeToObserve.Bind<float>([this](float value) {
            float percent = _inverse ? 1 - value : value;
            auto range = std::ranges::find_if(_audios, [&](auto& audio) { return percent <= audio.Percent; });
            const auto* audio = range == _audios.end() ? nullptr : &*range;
            const auto* lastAudio = std::exchange(_lastPlayed, audio);
            if (audio && audio != lastAudio) {
                _sounds->PlayCachedSound(audio->AudioFile.Name, {.Delay = audio->Delay});
            }
        });
    }
    ObserverOf<float> _rangeToObserve;
    bool _inverse = false;
    std::vector<AudioProperties> _audios;
    const AudioProperties* _lastPlayed = nullptr;
    Sounds _sounds;
};

// ---- Music ----

struct Fading {
    float VolumeStart = 0, VolumeEnd = 0;
    float FadeTime = 0;  // seconds
    static void Describe(PartFields& f) { PART_FIELDS(f, Fading, VolumeStart, VolumeEnd, FadeTime); }
};

// Plays music. Each state fades it from one volume to another. It stops when it has faded out, or when
// the component is destroyed.
class MusicFileStateBinder final : public MultipleStatesBinderBase<Fading> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, MusicFileStateBinder, _audioClip, _priority);
    }

private:
    void Bind(int i) override {
        _fade.Stop();
        auto& option = _properties[size_t(i)];
        if (!std::exchange(_isPlaying, true)) {
            _sounds->PlayCachedSound(_audioClip.Name,
                {.Loop = true, .Priority = _priority, .Volume = option.VolumeStart, .Invoker = InstanceId()});
        }
        if (node->ActiveInHierarchy()) {
            _fade = Start(Fade(option));
        } else {
            SetVolume(option.VolumeEnd);
        }
    }
    Routine Fade(Fading option) {
        for (float t = 0; t < option.FadeTime; t += Frame::Delta()) {
            _sounds->ChangeSoundVolume(_audioClip.Name,
                Lerp(option.VolumeStart, option.VolumeEnd, t / option.FadeTime), InstanceId());
            co_await NextFrame();
        }
        SetVolume(option.VolumeEnd);
    }
    void SetVolume(float volume) {
        if (volume <= 0) {
            Stop();
        } else {
            _sounds->ChangeSoundVolume(_audioClip.Name, volume, InstanceId());
        }
    }
    void Stop() {
        if (std::exchange(_isPlaying, false)) {
            _sounds->StopContinuousCachedSound(_audioClip.Name, InstanceId());
        }
    }
    void OnDestroyed() override { Stop(); }

    AudioFile _audioClip;
    int _priority = 0;
    RoutineHandle _fade;
    bool _isPlaying = false;
    Sounds _sounds;
};

// ---- Buttons ----

// Plays a sound when the player touches the node. The sound doesn't depend on what else the touch does.
template <Signal<TouchManager&> TouchManager::* touched>
class PlayLexaroAudio final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, PlayLexaroAudio, _lexaroAudio); }

private:
    void OnStarted() override {
        auto* touch = node->Get<TouchManager>();
        if (touch) {
            _touched = (touch->*touched).Connect([this](TouchManager&) {
                Lexaro::LexaroAudioConfig::PlayButtonSound(_lexaroAudio);
            });
        }
    }
    Lexaro::LexaroButtonAudioType _lexaroAudio = Lexaro::LexaroButtonAudioType::ButtonClick;
    Connection _touched;
};

// A slider for the volume of all sounds. When the player has stopped moving it, a click lets the
// new volume be heard.
class LoudnessVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, LoudnessVM, _slider); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _soundsEnabled); }
    void OnEnabled() override {
        OnTick();
        _slider->value = _sounds->Loudness();
        _changed = _slider->changed.Connect([this](float loudness) {
            _sounds->SetLoudness(loudness);
            _delayedClick.Stop();
            _delayedClick = After(0.2, [] {
                Lexaro::LexaroAudioConfig::PlayButtonSound(Lexaro::LexaroButtonAudioType::ButtonClick);
            });
        });
    }
    void OnDisabled() override { _changed = {}; }
    // The sounds can be turned on and off elsewhere, so this looks in each frame.
    void OnTick() override { _soundsEnabled.Set(_sounds->SoundsEnabled()); }

    Weak<Slider> _slider;
    Observable<bool> _soundsEnabled;
    Connection _changed;
    RoutineHandle _delayedClick;  // plays the click
    Sounds _sounds;
};

}

void RegisterAudioBinders() {
    REGISTER_PARTS(AudioClipStateBinder, AudioFileStateBinder, ContinuousAudioFileStateBinder,
        MultipleAudioFileStateBinder, MultipleAudioFilePercentBinder, MusicFileStateBinder);
    Parts::Register<PlayLexaroAudio<&TouchManager::TouchDown>>("PlayLexaroAudioOnPress");
    Parts::Register<PlayLexaroAudio<&TouchManager::TouchUp>>("PlayLexaroAudioOnClick");
    REGISTER_PARTS(RandomAudioFileStateBinder, LoudnessVM);
}

}
