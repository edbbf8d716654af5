// Sounds. Without a sound device everything behaves the same, silently.
#pragma once
#include "engine/component.h"

struct Mix_Chunk;

namespace Engine {

class AudioClip {
public:
    static Ref<AudioClip> Load(const std::filesystem::path& file);  // WAV or OGG; throws IoError with the file's name
    explicit AudioClip(Text name, Mix_Chunk* chunk, float length) : name(std::move(name)), length(length), _chunk(chunk) {}
    ~AudioClip();

    const Text name;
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

    void OnTick() override;
    void OnDisabled() override { Stop(); }
    void OnPropertyChanged(const void* property) override;

private:
    void Begin();
    int _channel = -1;
    double _begins = -1, _ends = -1;  // on the real clock; −1: not
};

}
