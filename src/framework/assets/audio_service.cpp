/*
 * Plays sounds by name or by clip. A name leads to an entry in `_sounds`, whose clip is loaded on
 * the first audible play. Plays that can't start yet wait in that entry and go through
 * PlayCachedSound again when the clip arrives or sounds are turned on. PlaySound then picks a
 * voice, and SetVolume works out the volume that is heard. While sounds are off, single sounds are
 * dropped but loops are kept, so that they can be heard later.
 */
#include "framework/assets/audio_service.h"

#include "engine/parts.h"
#include "engine/scene.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Harbix {

static constexpr const char* SoundsEnabledKey = "SoundsEnabled";
static constexpr const char* LoudnessKey = "Loudness";

void AudioFile::Describe(PartFields& f) {
    PART_FIELDS(f, AudioFile, Name);
}

AudioService::AudioService()
    : _soundsEnabled(PlayerPrefsProxy::GetBool(SoundsEnabledKey, true)),
      _loudness(PlayerPrefsProxy::GetFloat(LoudnessKey, 1)) {
    Node& node = Node::New("Sounds", Scene::Lasting(), false);
    for (auto& voice : _oneShots) voice.source = &node.Add<AudioSource>();
    for (auto& voice : _loops) voice.source = &node.Add<AudioSource>();
    _adverts = DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>([this](auto& event) {
        _isAdvertOpen = event.IsOpening;
        UpdateVolumes();
    });
}

void AudioService::SetSoundsEnabled(bool enabled) {
    _soundsEnabled = enabled;
    PlayerPrefsProxy::PutBool(SoundsEnabledKey, enabled);
    UpdateVolumes();
    // Starts the loops that were asked for while sounds were off.
    for (auto& [name, sound] : _sounds) {
        // A sound that is still loading is left out. PlayCachedSound would drop its waiting single
        // sound, because the load has begun but there is no clip yet.
        if (sound.clip || !sound.load) PlayWaiting(name);
    }
}

void AudioService::SetLoudness(float loudness) {
    _loudness = std::clamp(loudness, 0.f, 1.f);
    PlayerPrefsProxy::PutFloat(LoudnessKey, _loudness);
    UpdateVolumes();
}

void AudioService::UpdateVolumes() {
    for (auto& voice : _oneShots) SetVolume(voice, voice.volume);
    for (auto& voice : _loops) SetVolume(voice, voice.volume);
}

void AudioService::SetVolume(Voice& voice, float volume) {
    voice.volume = volume;
    // `voice.volume` stays unscaled, so UpdateVolumes can apply changed settings again and again.
    // A volume of 0.5 at a loudness of 0.5 gives 0.25, or 0 while muted.
    voice.source->volume = _soundsEnabled && !_isAdvertOpen ? volume * _loudness : 0;
}

void AudioService::PlayCachedSound(const Text& name, const PlayOptions& options) {
    if (name.Empty() || (!_soundsEnabled && !options.Loop)) return;
    auto& sound = _sounds[name];
    if (_soundsEnabled && sound.clip) return PlaySound(sound.clip, options);
    // Queued before the load starts, in case the callback runs at once. During a load, loops are
    // still queued but further single sounds are dropped. After a failed load, `load` stays set,
    // so the file isn't requested again.
    if (options.Loop || !sound.load) sound.waitingPlays.push_back(options);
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
    // The list is emptied first, because PlayCachedSound puts loops back into it while sounds are
    // off.
    for (auto& options : std::exchange(_sounds[name].waitingPlays, {})) PlayCachedSound(name, options);
}

void AudioService::PlaySound(const Ref<AudioClip>& clip, const PlayOptions& options) {
    if (!clip || (!_soundsEnabled && !options.Loop)) return;
    // Twice at the same moment, a sound would only be louder.
    const double start = Frame::RealNow() + options.Delay;
    auto isSame = [&](auto& voice) { return voice.start == start && *voice.source->clip == clip; };
    if (!options.Loop && std::ranges::any_of(_oneShots, isSame)) return;
    Voice* voice = ChooseVoice(options);
    if (!voice) return;
    auto& source = *voice->source;
    source.Stop();
    voice->priority = options.Priority;
    voice->invoker = options.Invoker;
    voice->start = start;
    // A loop may start while sounds are off. It then runs at volume 0 until UpdateVolumes raises
    // it.
    SetVolume(*voice, options.Volume);
    source.clip = clip;
    source.loop = options.Loop;
    source.Play(options.Delay);
}

AudioService::Voice* AudioService::ChooseVoice(const PlayOptions& options) {
    if (options.Loop) {
        // The fifth loop takes the voice of the first, even if another one has been stopped in the
        // meantime.
        _lastLoop = (_lastLoop + 1) % _loops.size();
        return &_loops[_lastLoop];
    }
    auto idle = std::ranges::find_if(_oneShots, [](auto& voice) { return !voice.source->IsPlaying(); });
    return idle != _oneShots.end() ? &*idle : ChooseLessImportantVoice(options.Priority);
}

// Returns the voice with the lowest priority, or null if even that is more important than the new sound. If
// several have this priority, they take turns.
AudioService::Voice* AudioService::ChooseLessImportantVoice(int priority) {
    // The search starts behind the voice taken last, and only a strictly lower priority changes
    // the choice, which gives the turns. With priorities 3, 1, 1, 5, 2, 1, 4, three new sounds of
    // priority 1 take the voices 1, 2 and 5.
    size_t leastImportant = (_lastLowPriority + 1) % _oneShots.size();
    for (size_t i = 2; i <= _oneShots.size(); ++i) {
        size_t candidate = (_lastLowPriority + i) % _oneShots.size();
        if (_oneShots[candidate].priority < _oneShots[leastImportant].priority) leastImportant = candidate;
    }
    if (priority < _oneShots[leastImportant].priority) return nullptr;
    _lastLowPriority = leastImportant;
    return &_oneShots[leastImportant];
}

std::vector<AudioService::Voice*> AudioService::FindLoops(const Text& name, int invoker) {
    std::vector<Voice*> voices;
    auto sound = _sounds.find(name);
    if (sound == _sounds.end() || !sound->second.clip) return voices;
    for (auto& voice : _loops) {
        // An invoker of 0 stands for all.
        if (voice.source && *voice.source->clip == sound->second.clip &&
            (!invoker || voice.invoker == invoker)) {
            voices.push_back(&voice);
        }
    }
    return voices;
}

void AudioService::StopContinuousCachedSound(const Text& name, int invoker) {
    for (auto* voice : FindLoops(name, invoker)) voice->source->Stop();
    // A loop that hasn't started yet has no voice. It would still begin later if it stayed in this
    // list.
    std::erase_if(_sounds[name].waitingPlays,
        [&](auto& options) { return options.Loop && (!invoker || options.Invoker == invoker); });
}
void AudioService::ChangeSoundVolume(const Text& name, float volume, int invoker) {
    for (auto* voice : FindLoops(name, invoker)) SetVolume(*voice, volume);
    for (auto& options : _sounds[name].waitingPlays) {
        if (options.Loop && (!invoker || options.Invoker == invoker)) options.Volume = volume;
    }
}

}
