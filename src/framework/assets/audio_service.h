// Plays sounds through two groups of voices: one for loops, which are used in turn, and one for all other
// sounds. A sound is loaded from "sounds/NAME.ab" when it is first heard, and then kept.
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
    void PlayCachedSound(const Text& name, const PlayOptions& options) override;
    void PlaySound(const Ref<AudioClip>& clip, const PlayOptions& options) override;
    void StopContinuousCachedSound(const Text& name, int invoker) override;
    void ChangeSoundVolume(const Text& name, float volume, int invoker) override;

private:
    struct Voice {
        Weak<AudioSource> source;
        int priority = 0;
        float volume = 1;  // without the player's settings
        int invoker = 0;
        double start = -1;  // when its last sound began, or begins after a delay
    };
    struct Sound {
        Ref<AudioClip> clip;             // null while it is loading, or if it can't be loaded
        std::optional<Connection> load;  // set when loading begins
        // To be played when the clip has been loaded. Loops also wait until sounds are turned on.
        std::vector<PlayOptions> waitingPlays;
    };
    void PlayWaiting(const Text& name);
    Voice* ChooseVoice(const PlayOptions& options);
    Voice* ChooseLessImportantVoice(int priority);
    void SetVolume(Voice& voice, float volume);
    void UpdateVolumes();
    std::vector<Voice*> FindLoops(const Text& name, int invoker);

    bool _soundsEnabled, _isAdvertOpen = false;
    float _loudness;
    std::map<Text, Sound> _sounds;
    std::array<Voice, 7> _oneShots;
    std::array<Voice, 4> _loops;
    // The voices that were taken last. They begin with the last ones, so that the first come next.
    size_t _lastLowPriority = _oneShots.size() - 1;
    size_t _lastLoop = _loops.size() - 1;
    Service<IAssetService> _assets;
    Connection _adverts;
};

}
