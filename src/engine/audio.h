// Plays sounds. Without a sound device, everything works the same, but silently. Long sounds (files of more
// than 400 kB) are decoded while they play. Only one long sound plays at a time: the next one replaces it.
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

    float length;  // in seconds; a guess until the sound is decoded

private:
    friend class AudioSource;
    struct Music;
    void Decode();  // needs a sound device. Throws FormatError
    std::string _path;  // of the file
    Bytes _fileContent;  // until it is decoded
    Mix_Chunk* _chunk;
    std::shared_ptr<Music> _music;  // a long sound, which has no chunk
};

class AudioSource final : public Component {
public:
    Property<Ref<AudioClip>> clip{this};
    Property<float> volume{this, 1};
    Property<bool> loop{this, false};

    void Play(float delaySeconds = 0);
    void Stop();
    bool IsPlaying() const;
    static void Describe(PartFields& f);

    void OnTick() override;
    void OnPause(bool paused) override;  // loops are silent while the game is paused
    void OnDisabled() override { Stop(); }
    void OnPropertyChanged(const void* property) override;

private:
    void BeginPlaying();
    void ApplyVolume() const;
    int _channel = -1;  // SDL_mixer's channel; −1: none
    // In real time (Frame::RealNow). −1: none.
    double _delayedUntil = -1;  // set only while the sound waits for its delay
    double _endTime = -1;  // set when the sound begins
};

}
