#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/parts.h"
#include "engine/player_attention.h"

namespace Engine {

namespace {

constexpr int SampleRate = 44100, ChannelCount = 2, VoiceCount = 24;
// In bytes. Larger files are decoded while they play, because decoding them at once would delay a frame and
// need much memory.
constexpr size_t MaxPreloadedBytes = 400'000;

bool OpenDevice() {
    // Without this check, ALSA would complain in the terminal.
    if (SDL_GetNumAudioDevices(/*iscapture=*/0) == 0) return false;
    // Every device is opened with this format, so that clips which are already loaded fit a new device, too.
    const int failed = Mix_OpenAudioDevice(SampleRate, AUDIO_S16SYS, ChannelCount, /*chunksize=*/1024,
        /*device=*/nullptr, /*allowed_changes=*/0);
    if (failed) return false;
    Mix_AllocateChannels(VoiceCount);
    return true;
}

bool isDeviceClosed = true;  // the next sound opens a device
double lastUseTime = 0;  // when the device was opened, or last played a sound

void CloseDevice() {
    // AudioSource::Stop asks for its channel even after this. Without this line, SDL_mixer would look for a
    // channel that no longer exists.
    Mix_AllocateChannels(0);
    Mix_CloseAudio();
    isDeviceClosed = true;
}

// Called in each frame. An open device takes power even when it is silent. But opening it delays a frame, so
// in a visible window it stays open while the player may just be thinking.
void CloseUnusedDevice() {
    static constexpr double MaxRestSeconds = 120;
    if (isDeviceClosed) return;
    if (Mix_Playing(-1) > 0 || Mix_PlayingMusic()) {
        lastUseTime = Frame::RealNow();
        return;
    }
    const double restSeconds = std::min(Frame::RealNow() - lastUseTime, SecondsSinceInput());
    if (App::IsPaused() || restSeconds > MaxRestSeconds) CloseDevice();
}

// Opens the sound device for the first sound. If there was none, or if it was closed meanwhile, or lost
// together with a headset or the sound server, the next sound tries again. Returns false if there is none.
bool HasDevice() {
    static const bool hasSystem = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    static Connection losses = Display::Events().Connect([](const SDL_Event& event) {
        // 0 stands for devices that weren't in use.
        if (event.type == SDL_AUDIODEVICEREMOVED && event.adevice.which != 0) CloseDevice();
    });
    if (!hasSystem) return false;
    App::CallInEachFrame(App::Point::Draw, &CloseUnusedDevice);
    if (isDeviceClosed) {
        isDeviceClosed = !OpenDevice();
        lastUseTime = Frame::RealNow();
    }
    return !isDeviceClosed;
}

float SecondsOf(const Mix_Chunk& chunk) {
    return float(chunk.alen) / (SampleRate * ChannelCount * 2);
}

const AudioSource* musicSource = nullptr;  // the source that plays the long sound

}

// A long sound. SDL_mixer decodes it while it plays, so the file's content has to stay in memory.
struct AudioClip::Music {
    const Bytes fileContent;
    Mix_Music* const handle =
        Mix_LoadMUS_RW(SDL_RWFromConstMem(fileContent.data(), int(fileContent.size())), 1);
    ~Music() { Mix_FreeMusic(handle); }
};

Ref<Asset> AudioClip::LoadFrom(Archive& archive, std::string_view name) {
    for (auto* ending : {".ogg", ".wav"}) {
        auto file = Concat(name, ending);
        auto bytes = archive.Read(file);
        if (!bytes) continue;
        auto clip = Make<AudioClip>(/*chunk=*/nullptr, /*length=*/0.2f);
        clip->_path = archive.PathOf(file);
        clip->_fileContent = std::move(*bytes);
        if (HasDevice()) clip->Decode();
        return clip;
    }
    return {};
}

void AudioClip::Decode() {
    Bytes content = std::exchange(_fileContent, {});
    if (content.size() > MaxPreloadedBytes) {
        _music = std::make_shared<Music>(std::move(content));
        if (_music->handle) length = float(Mix_MusicDuration(_music->handle));
    } else {
        _chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1);
        if (_chunk) length = SecondsOf(*_chunk);
    }
    const bool isDecoded = _chunk || (_music && _music->handle);
    if (!isDecoded) throw FormatError(Concat(_path, ": no sound that can be read: ", Mix_GetError()));
}

AudioClip::~AudioClip() {
    if (_chunk) Mix_FreeChunk(_chunk);  // stops the channels that play it
}

void AudioSource::Play(float delaySeconds) {
    Stop();
    _delayedUntil = Frame::RealNow() + delaySeconds;
    if (delaySeconds <= 0) BeginPlaying();
}

void AudioSource::BeginPlaying() {
    _delayedUntil = -1;
    if (!*clip) return;
    // The clip was loaded while there was no sound device.
    if (!clip->Get()->_fileContent.empty() && HasDevice()) clip->Get()->Decode();
    _endTime = *loop ? std::numeric_limits<double>::infinity() : Frame::RealNow() + clip->Get()->length;
    if (auto& music = clip->Get()->_music; music && HasDevice()) {
        musicSource = this;
        Mix_VolumeMusic(0);
        Mix_PlayMusic(music->handle, *loop ? -1 : 1);
    } else if (auto* chunk = clip->Get()->_chunk; chunk && HasDevice()) {
        constexpr int anyChannel = -1;
        _channel = Mix_PlayChannel(anyChannel, chunk, *loop ? -1 : 0);
    }
    ApplyVolume();
}

void AudioSource::ApplyVolume() const {
    // Music would play on for hours in a hidden window. Short sounds may call the player back.
    const bool isSilenced = *loop && App::IsPaused();
    const int loudness = isSilenced ? 0 : int(std::clamp<float>(volume, 0, 1) * MIX_MAX_VOLUME);
    if (_channel >= 0) Mix_Volume(_channel, loudness);
    if (musicSource != this) return;
    Mix_VolumeMusic(loudness);
    if (loudness > 0) {
        Mix_ResumeMusic();
    } else {
        Mix_PauseMusic();  // a silent sound needn't be decoded
    }
}

void AudioSource::Stop() {
    // The channel may meanwhile belong to another sound.
    if (_channel >= 0 && *clip && Mix_GetChunk(_channel) == clip->Get()->_chunk) Mix_HaltChannel(_channel);
    if (musicSource == this) {
        Mix_HaltMusic();
        musicSource = nullptr;
    }
    _channel = -1;
    _delayedUntil = _endTime = -1;
}

bool AudioSource::IsPlaying() const {
    return _delayedUntil >= 0 || _endTime > Frame::RealNow();
}

void AudioSource::OnTick() {
    if (_delayedUntil >= 0 && Frame::RealNow() >= _delayedUntil) BeginPlaying();
}

void AudioSource::OnPause(bool) {
    if (IsPlaying()) ApplyVolume();
}

void AudioSource::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (property == &volume && IsPlaying()) ApplyVolume();
}

void AudioSource::Describe(PartFields& f) {
    PART_FIELDS(f, AudioSource, clip, volume, loop);
    f.Method("Stop", &AudioSource::Stop);
}

}
