// Sounds. Without a sound device everything behaves the same, silently. A long one (a file of more than 400 kB) is unpacked
// while it is heard, and only one such sounds at a time: the next takes its place.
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
    struct Music;
    Mix_Chunk* _chunk;
    std::shared_ptr<Music> _music;  // of a long one, in place of the chunk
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
    void ApplyVolume() const;
    int _channel = -1;
    double _begins = -1, _ends = -1;  // on the real clock; −1: not
};

}
