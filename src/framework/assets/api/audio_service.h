// All sounds of the game. They go by the names in content/sounds.json.
#pragma once
#include "engine/audio.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// A sound in a screen file: {"Name": "click"}.
struct AudioFile {
    Text Name;
    static void Describe(PartFields& f);
};

struct PlayOptions {
    float Delay = 0;  // seconds
    bool Loop = false;
    // the larger, the more important: when many sound at once, the least important makes way
    int Priority = 0;
    float Volume = 1;
    int Invoker = 0;   // the InstanceId of the component for whom it loops
};

class IAudioService : public virtual IBaseService {
public:
    // Remembered on this device. What loops goes on in silence, to be heard when sounds are on again.
    virtual bool SoundsEnabled() const = 0;
    virtual void SetSoundsEnabled(bool enabled) = 0;

    virtual void PlayCachedSound(const Text& name, const PlayOptions& how = {}) = 0;
    virtual void PlaySound(const Ref<AudioClip>& clip, const PlayOptions& how = {}) = 0;

    // Loops: the invoker's, or everybody's.
    virtual void StopContinuousCachedSound(const Text& name, int invoker = 0) = 0;
    virtual void ChangeSoundVolume(const Text& name, float volume, int invoker = 0) = 0;

    // The whole program's, 0 to 1. Remembered on this device, too.
    virtual float Loudness() const = 0;
    virtual void SetLoudness(float loudness) = 0;
};

}
