#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/parts.h"

namespace Engine {

namespace {

constexpr int rate = 44100, channels = 2, voices = 24;

bool Open() {
    if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, channels, 1024, nullptr, 0) != 0) return false;  // clips fit whatever device comes
    Mix_AllocateChannels(voices);
    return true;
}

bool isClosed = false;  // until the next sound

void Close() {
    Mix_AllocateChannels(0);  // a source that stops asks for its own, and SDL_mixer would look where none is left
    Mix_CloseAudio();
    isClosed = true;
}

// An open device takes power even when it is silent.
void CloseWhileHidden() {
    if (App::Paused() && !isClosed && Mix_Playing(-1) == 0) Close();
}

// Opened at the first sound. False without a device. One that goes, with its sound server or a headset, is replaced at the next sound.
bool HasDevice() {
    static const bool wasThere = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Open();
    static Connection losses = Display::Events().Connect([](const SDL_Event& event) {
        if (event.type == SDL_AUDIODEVICEREMOVED && event.adevice.which != 0) Close();  // 0: not the one in use
    });
    if (!wasThere) return false;
    App::At(App::Point::Draw, &CloseWhileHidden);
    if (isClosed) isClosed = !Open();
    return !isClosed;
}

float Length(const Mix_Chunk& chunk) { return float(chunk.alen) / (rate * channels * 2); }

}

Ref<Asset> AudioClip::LoadFrom(Archive& archive, std::string_view name) {
    for (auto* ending : {".ogg", ".wav"}) {
        auto file = Concat(name, ending);
        auto bytes = archive.Read(file);
        if (!bytes) continue;
        if (!HasDevice()) return Make<AudioClip>(nullptr, 0.2f);
        Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), int(bytes->size())), 1);
        if (!chunk) throw FormatError(Concat(archive.PathOf(file), ": no sound that can be read: ", Mix_GetError()));
        return Make<AudioClip>(chunk, Length(*chunk));
    }
    return {};
}

AudioClip::~AudioClip() {
    if (_chunk) Mix_FreeChunk(_chunk);  // stops the channels that play it
}

void AudioSource::Play(float delay) {
    Stop();
    _begins = Frame::RealNow() + delay;
    if (delay <= 0) Begin();
}

void AudioSource::Begin() {
    _begins = -1;
    if (!*clip) return;
    _ends = *loop ? std::numeric_limits<double>::infinity() : Frame::RealNow() + clip->Get()->length;
    if (auto* chunk = clip->Get()->_chunk; chunk && HasDevice()) {
        _channel = Mix_PlayChannel(-1, chunk, *loop ? -1 : 0);
        if (_channel >= 0) Mix_Volume(_channel, int(std::clamp<float>(volume, 0, 1) * MIX_MAX_VOLUME));
    }
}

void AudioSource::Stop() {
    // The channel may meanwhile belong to another sound.
    if (_channel >= 0 && *clip && Mix_GetChunk(_channel) == clip->Get()->_chunk) Mix_HaltChannel(_channel);
    _channel = -1;
    _begins = _ends = -1;
}

bool AudioSource::Playing() const { return _begins >= 0 || _ends > Frame::RealNow(); }

void AudioSource::OnTick() {
    if (_begins >= 0 && Frame::RealNow() >= _begins) Begin();
}

void AudioSource::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (property == &volume && _channel >= 0 && Playing()) Mix_Volume(_channel, int(std::clamp<float>(volume, 0, 1) * MIX_MAX_VOLUME));
}

void AudioSource::Describe(PartFields& f) {
    PART_FIELDS(f, AudioSource, clip, volume, loop);
    f.Method("Stop", &AudioSource::Stop);
}

}
