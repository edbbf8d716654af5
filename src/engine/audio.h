// Sounds. Without a sound device everything behaves the same, silently.
#pragma once
#include "engine/asset.h"
#include "engine/component.h"

struct Mix_Chunk;

namespace Engine {

class AudioClip final : public Asset {
public:
    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);  // WAV or OGG
    AudioClip(Mix_Chunk* chunk, float length) : length(length), _chunk(chunk) {}
    ~AudioClip() override;

    const float length;  // seconds

private:
    friend class AudioSource;
    Mix_Chunk* _chunk;
};

class AudioSource final : public Component {
public:
    Property<Ref<AudioClip>> clip{this};
    Property<float> volume{this, 1};
    Property<bool> loop{this, false};

    void Play(float delay = 0);
    void Stop();
    bool Playing() const;
    static void Describe(PartFields& f);

    void OnTick() override;
    void OnDisabled() override { Stop(); }
    void OnPropertyChanged(const void* property) override;

private:
    void Begin();
    int _channel = -1;
    double _begins = -1, _ends = -1;  // on the real clock; −1: not
};

}
