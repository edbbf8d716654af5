#include "framework/assets/audio_service.h"

#include "engine/parts.h"
#include "engine/scene.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Harbix {

static constexpr const char* enabledKey = "SoundsEnabled";
static constexpr const char* loudnessKey = "Loudness";

void AudioFile::Describe(PartFields& f) {
    PART_FIELDS(f, AudioFile, Name);
}

AudioService::AudioService()
    : _soundsEnabled(PlayerPrefsProxy::GetBool(enabledKey, true)),
      _loudness(PlayerPrefsProxy::GetFloat(loudnessKey, 1)) {
    Node& node = Node::New("Sounds", Scene::Lasting(), false);
    for (auto& voice : _oneShots) voice.source = &node.Add<AudioSource>();
    for (auto& voice : _loops) voice.source = &node.Add<AudioSource>();
    _adverts = DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>([this](auto& event) {
        _isUnderAdvert = event.IsOpening;
        SetVolumes();
    });
}

void AudioService::SetSoundsEnabled(bool enabled) {
    _soundsEnabled = enabled;
    PlayerPrefsProxy::PutBool(enabledKey, enabled);
    SetVolumes();
    // Starts the loops that were asked for while sounds were off.
    for (auto& [name, sound] : _sounds) {
        if (sound.clip || !sound.load) PlayWaiting(name);
    }
}

void AudioService::SetLoudness(float loudness) {
    _loudness = std::clamp(loudness, 0.f, 1.f);
    PlayerPrefsProxy::PutFloat(loudnessKey, _loudness);
    SetVolumes();
}

void AudioService::SetVolumes() {
    for (auto& voice : _oneShots) SetVolume(voice, voice.volume);
    for (auto& voice : _loops) SetVolume(voice, voice.volume);
}

void AudioService::SetVolume(Voice& voice, float volume) {
    voice.volume = volume;
    voice.source->volume = _soundsEnabled && !_isUnderAdvert ? volume * _loudness : 0;
}

void AudioService::PlayCachedSound(const Text& name, const PlayOptions& how) {
    if (name.Empty() || (!_soundsEnabled && !how.Loop)) return;
    auto& sound = _sounds[name];
    if (_soundsEnabled && sound.clip) return PlaySound(sound.clip, how);
    if (how.Loop || !sound.load) sound.waiting.push_back(how);
    if (!_soundsEnabled || sound.load) return;
    sound.load = _assets->LoadAsset<AudioClip>(
        {"sound", Concat("sounds/", name, ".ab")},
        [this, name](const Ref<AudioClip>& clip) {
            _sounds[name].clip = clip;
            if (clip) PlayWaiting(name);
        },
        "Sounds");
}

void AudioService::PlayWaiting(const Text& name) {
    for (auto& how : std::exchange(_sounds[name].waiting, {})) PlayCachedSound(name, how);
}

void AudioService::PlaySound(const Ref<AudioClip>& clip, const PlayOptions& how) {
    if (!clip || (!_soundsEnabled && !how.Loop)) return;
    Voice* voice = VoiceFor(how);
    if (!voice) return;
    auto& source = *voice->source;
    source.Stop();
    voice->priority = how.Priority;
    voice->invoker = how.Invoker;
    SetVolume(*voice, how.Volume);
    source.clip = clip;
    source.loop = how.Loop;
    source.Play(how.Delay);
}

AudioService::Voice* AudioService::VoiceFor(const PlayOptions& how) {
    if (how.Loop) {
        _lastLoop = (_lastLoop + 1) % _loops.size();
        return &_loops[_lastLoop];
    }
    auto idle = std::ranges::find_if(_oneShots, [](auto& voice) { return !voice.source->Playing(); });
    return idle != _oneShots.end() ? &*idle : LessImportant(how.Priority);
}

// Returns the voice with the lowest priority, or null if even that is more important than the new sound. If
// several have this priority, they take turns.
AudioService::Voice* AudioService::LessImportant(int priority) {
    size_t least = (_lastLowPriority + 1) % _oneShots.size();
    for (size_t i = 2; i <= _oneShots.size(); ++i) {
        size_t at = (_lastLowPriority + i) % _oneShots.size();
        if (_oneShots[at].priority < _oneShots[least].priority) least = at;
    }
    if (priority < _oneShots[least].priority) return nullptr;
    _lastLowPriority = least;
    return &_oneShots[least];
}

std::vector<AudioService::Voice*> AudioService::Looping(const Text& name, int invoker) {
    std::vector<Voice*> found;
    auto sound = _sounds.find(name);
    if (sound == _sounds.end() || !sound->second.clip) return found;
    for (auto& voice : _loops) {
        if (voice.source && *voice.source->clip == sound->second.clip &&
            (!invoker || voice.invoker == invoker)) {
            found.push_back(&voice);
        }
    }
    return found;
}

void AudioService::StopContinuousCachedSound(const Text& name, int invoker) {
    for (auto* voice : Looping(name, invoker)) voice->source->Stop();
    std::erase_if(
        _sounds[name].waiting, [&](auto& how) { return how.Loop && (!invoker || how.Invoker == invoker); });
}
void AudioService::ChangeSoundVolume(const Text& name, float volume, int invoker) {
    for (auto* voice : Looping(name, invoker)) SetVolume(*voice, volume);
    for (auto& how : _sounds[name].waiting) {
        if (how.Loop && (!invoker || how.Invoker == invoker)) how.Volume = volume;
    }
}

}
