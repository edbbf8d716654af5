// Plays the sounds of the game. content/sounds.json defines them and their names.
#pragma once
#include "engine/audio.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// How screen files name a sound: {"Name": "click"}.
struct AudioFile {
    Text Name;
    static void Describe(PartFields& f);
};

struct PlayOptions {
    float Delay = 0;  // seconds
    bool Loop = false;
    // When too many sounds play at once, the one with the lowest priority is dropped. Loops ignore this.
    int Priority = 0;
    float Volume = 1;  // 0 to 1
    int Invoker = 0;   // of a loop: the InstanceId of the component that plays it
};

class IAudioService : public virtual IBaseService {
public:
    // The setting is saved on this device. While sounds are off, loops go on silently.
    virtual bool SoundsEnabled() const = 0;
    virtual void SetSoundsEnabled(bool enabled) = 0;

    virtual void PlayCachedSound(const Text& name, const PlayOptions& options = {}) = 0;
    virtual void PlaySound(const Ref<AudioClip>& clip, const PlayOptions& options = {}) = 0;

    // These two apply to loops only: to the invoker's, or to those of all components if `invoker` is 0.
    virtual void StopContinuousCachedSound(const Text& name, int invoker = 0) = 0;
    virtual void ChangeSoundVolume(const Text& name, float volume, int invoker = 0) = 0;

    // The volume of all sounds together, 0 to 1. It is saved on this device, too.
    virtual float Loudness() const = 0;
    virtual void SetLoudness(float loudness) = 0;
};

}
