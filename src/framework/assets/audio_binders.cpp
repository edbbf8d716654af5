// Binders that make what a view model says heard.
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
    float Percent = 0;  // for ranges: up to here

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

// Once, several times, or on and on for a while.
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
        if (!_playOnEnable || (_playOnEnableOnce && _didEnable)) return;
        _didEnable = true;
        Play();
    }
    void OnBind(bool state) override {
        if (state && IsActiveAndEnabled() && !_repeating.Running()) Play();
    }
    void OnDisabled() override { EndLoop(); }

    void Play() {
        if (_cooldown > 0) {
            _repeating = Start(Repeat());
        } else {
            PlayOnce(_delay);
        }
    }
    // Deaf to its state until the last cooldown is over.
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
    float _delay = 0;         // seconds, as all here
    float _cooldown = 0;      // before it can play again
    int _repeatCount = 0;     // how often it does so by itself
    float _loopPlayTime = 0;  // it loops so long
    int _priority = 0;
    bool _playOnEnable = false, _playOnEnableOnce = false;
    bool _didEnable = false;
    RoutineHandle _repeating, _loopEnd;
    Sounds _sounds;
};

// Loops while the state is on, as loud as the view model says.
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
            if (_playing) _sounds->ChangeSoundVolume(_audioFile.Name, Volume(), InstanceId());
        });
    }
    void OnEnabled() override {
        if (!_playOnEnable || (_playOnEnableOnce && _didEnable)) return;
        _didEnable = true;
        OnBind(true);
    }
    void OnBind(bool state) override {
        if (std::exchange(_playing, state) == state) return;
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
    bool _didEnable = false, _playing = false;
    Sounds _sounds;
};

// A sound for each state: at once, or whenever the event is raised.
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

// A sound for each stretch of a value from 0 to 1, when the value comes into it.
class MultipleAudioFilePercentBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MultipleAudioFilePercentBinder, _rangeToObserve, _inverse, _audios);
    }

private:
    void OnStarted() override {
        std::ranges::stable_sort(_audios, {}, &AudioProperties::Percent);
        _rangeToObserve.Bind<float>([this](float value) {
            float at = _inverse ? 1 - value : value;
            auto stretch = std::ranges::find_if(_audios, [&](auto& audio) { return at <= audio.Percent; });
            const auto* now = stretch == _audios.end() ? nullptr : &*stretch;
            if (std::exchange(_lastPlayed, now) != now && now) {
                _sounds->PlayCachedSound(now->AudioFile.Name, {.Delay = now->Delay});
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
    float VolumeStart = 0, VolumeEnd = 0, FadeTime = 0;  // seconds
    static void Describe(PartFields& f) { PART_FIELDS(f, Fading, VolumeStart, VolumeEnd, FadeTime); }
};

// Each state fades the music from one volume to another. It ends when it has faded out, and with its screen.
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
        if (!std::exchange(_playing, true)) {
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
        if (std::exchange(_playing, false)) _sounds->StopContinuousCachedSound(_audioClip.Name, InstanceId());
    }
    void OnDestroyed() override { Stop(); }

    AudioFile _audioClip;
    int _priority = 0;
    RoutineHandle _fade;
    bool _playing = false;
    Sounds _sounds;
};

// ---- Buttons ----

// What is heard when its node is touched, whatever else comes of it.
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

// A slider for the loudness of the whole program. Once it rests, a click tells how loud that is.
class LoudnessVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, LoudnessVM, _slider); }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _soundsEnabled); }
    void OnEnabled() override {
        OnTick();
        _slider->value = _sounds->Loudness();
        _changed = _slider->changed.Connect([this](float loudness) {
            _sounds->SetLoudness(loudness);
            _rests.Stop();
            _rests = After(0.2, [] {
                Lexaro::LexaroAudioConfig::PlayButtonSound(Lexaro::LexaroButtonAudioType::ButtonClick);
            });
        });
    }
    void OnDisabled() override { _changed = {}; }
    // there may be a switch beside it
    void OnTick() override { _soundsEnabled.Set(_sounds->SoundsEnabled()); }

    Weak<Slider> _slider;
    Observable<bool> _soundsEnabled;
    Connection _changed;
    RoutineHandle _rests;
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
