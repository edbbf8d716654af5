#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/parts.h"

namespace Engine {

namespace {

constexpr int SampleRate = 44100, ChannelCount = 2, VoiceCount = 24;
// In bytes. Larger files are decoded while they play, because decoding them at once would delay a frame and
// need much memory.
constexpr size_t MaxPreloadedBytes = 400'000;

bool OpenDevice() {
    // Every device is opened with this format, so that clips which are already loaded fit a new device, too.
    const int failed = Mix_OpenAudioDevice(SampleRate, AUDIO_S16SYS, ChannelCount, /*chunksize=*/1024,
        /*device=*/nullptr, /*allowed_changes=*/0);
    if (failed) return false;
    Mix_AllocateChannels(VoiceCount);
    return true;
}

bool isDeviceClosed = false;  // the device was closed, and the next sound opens it again

void CloseDevice() {
    // AudioSource::Stop asks for its channel even after this. Without this line, SDL_mixer would look for a
    // channel that no longer exists.
    Mix_AllocateChannels(0);
    Mix_CloseAudio();
    isDeviceClosed = true;
}

// Called in each frame. An open device takes power even when it is silent.
void CloseDeviceWhileHidden() {
    if (App::IsPaused() && !isDeviceClosed && Mix_Playing(-1) == 0 && !Mix_PlayingMusic()) CloseDevice();
}

// Opens the sound device for the first sound. If it was closed meanwhile, or lost together with a headset or
// the sound server, the next sound opens one again. Returns false if there is none.
bool HasDevice() {
    static const bool wasOpened = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && OpenDevice();
    static Connection losses = Display::Events().Connect([](const SDL_Event& event) {
        // 0 stands for devices that weren't in use.
        if (event.type == SDL_AUDIODEVICEREMOVED && event.adevice.which != 0) CloseDevice();
    });
    if (!wasOpened) return false;
    App::CallInEachFrame(App::Point::Draw, &CloseDeviceWhileHidden);
    if (isDeviceClosed) isDeviceClosed = !OpenDevice();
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
        if (!HasDevice()) return Make<AudioClip>(/*chunk=*/nullptr, /*length=*/0.2f);
        auto fail = [&] {
            throw FormatError(Concat(archive.PathOf(file), ": no sound that can be read: ", Mix_GetError()));
        };
        if (bytes->size() > MaxPreloadedBytes) {
            auto music = std::make_shared<Music>(std::move(*bytes));
            if (!music->handle) fail();
            auto clip = Make<AudioClip>(nullptr, float(Mix_MusicDuration(music->handle)));
            clip->_music = std::move(music);
            return clip;
        }
        Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), int(bytes->size())), 1);
        if (!chunk) fail();
        return Make<AudioClip>(chunk, SecondsOf(*chunk));
    }
    return {};
}

AudioClip::~AudioClip() {
    if (_chunk) Mix_FreeChunk(_chunk);  // stops the channels that play it
}

void AudioSource::Play(float delaySeconds) {
    Stop();
    _beginTime = Frame::RealNow() + delaySeconds;
    if (delaySeconds <= 0) BeginPlaying();
}

void AudioSource::BeginPlaying() {
    _beginTime = -1;
    if (!*clip) return;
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
    const int loudness = int(std::clamp<float>(volume, 0, 1) * MIX_MAX_VOLUME);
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
    _beginTime = _endTime = -1;
}

bool AudioSource::IsPlaying() const {
    return _beginTime >= 0 || _endTime > Frame::RealNow();
}

void AudioSource::OnTick() {
    if (_beginTime >= 0 && Frame::RealNow() >= _beginTime) BeginPlaying();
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
