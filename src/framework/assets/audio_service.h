// Two pools of voices: one for what loops, taken in turn, and one for all other sounds. A sound is loaded when it is first
// to be heard, from "sounds/NAME.ab", and kept.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/audio_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class AudioService : public BaseService, public IAudioService {
public:
    AudioService();

    bool SoundsEnabled() const override { return _soundsEnabled; }
    void SetSoundsEnabled(bool enabled) override;
    float Loudness() const override { return _loudness; }
    void SetLoudness(float loudness) override;
    void PlayCachedSound(const Text& name, const PlayOptions& how) override;
    void PlaySound(const Ref<AudioClip>& clip, const PlayOptions& how) override;
    void StopContinuousCachedSound(const Text& name, int invoker) override;
    void ChangeSoundVolume(const Text& name, float volume, int invoker) override;

private:
    struct Voice {
        Weak<AudioSource> source;
        int priority = 0;
        float volume = 1;  // while sounds are on, and as loud as can be
        int invoker = 0;
    };
    struct Sound {
        Ref<AudioClip> clip;  // none while it is loading, and when there is none
        std::optional<Connection> load;  // none before somebody has heard it
        std::vector<PlayOptions> waiting;  // for the clip; loops also for sounds to be on
    };
    void PlayWaiting(const Text& name);
    Voice* VoiceFor(const PlayOptions& how);
    Voice* LessImportant(int priority);
    void SetVolume(Voice& voice, float volume);
    void SetVolumes();
    std::vector<Voice*> Looping(const Text& name, int invoker);

    bool _soundsEnabled, _isUnderAdvert = false;
    float _loudness;
    std::map<Text, Sound> _sounds;
    std::array<Voice, 7> _oneShots;
    std::array<Voice, 4> _loops;
    size_t _lastLowPriority = 6, _lastLoop = 3;  // the last ones taken: at first, the pools' ends
    Service<IAssetService> _assets;
    Connection _adverts;
};

}
