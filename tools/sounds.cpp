// sounds FILE.json NAME OUT.wav: synthesises one of the sounds that the file describes as strokes on small instruments.
#include <iostream>

#include "base/files.h"
#include "base/json.h"

using namespace Base;

enum class Tone { Soft, Wood, Bell, Brush };
ENUM_NAMES(Tone, Soft, Wood, Bell, Brush)

struct Stroke : Record {
    ::Tone Tone{};
    float At = 0;      // seconds from the sound's beginning
    float Pitch = 0;   // Hz; of a brush, the highest it lets through
    float Fade = 0;    // seconds until it is gone
    float Volume = 0;  // 1 is as loud as can be

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(Stroke, Tone = 1, At = 2, Pitch = 3, Fade = 4, Volume = 5);

constexpr int rate = 44100;

// What sounds beside the ground tone: how much higher, how loud, and how long in comparison.
struct Partial {
    float pitch, volume, fade;
};
static std::span<const Partial> PartialsOf(Tone tone) {
    static constexpr Partial soft[] = {{1, 1, 1}, {2, 0.15f, 0.6f}};
    static constexpr Partial wood[] = {{1, 1, 1}, {3.93f, 0.25f, 0.35f}, {9.2f, 0.06f, 0.15f}};
    static constexpr Partial bell[] = {{1, 1, 1}, {2.76f, 0.3f, 0.6f}, {5.4f, 0.1f, 0.35f}};
    return tone == Tone::Soft ? soft : tone == Tone::Wood ? std::span<const Partial>(wood) : bell;
}

static void Play(const Stroke& stroke, std::vector<float>& sound) {
    size_t begin = size_t(stroke.At * rate), length = size_t(stroke.Fade * rate);
    sound.resize(std::max(sound.size(), begin + length));
    std::minstd_rand noise(1);
    float brushed = 0;
    for (size_t i = 0; i < length; ++i) {
        float t = float(i) / rate, part = float(i) / float(length), value = 0;
        if (stroke.Tone == Tone::Brush) {
            float smoothing = 1 - std::exp(-2 * float(M_PI) * stroke.Pitch / rate);
            brushed += smoothing * (std::uniform_real_distribution<float>(-1, 1)(noise) - brushed);
            value = brushed * std::sin(float(M_PI) * part);
        } else {
            for (auto& partial : PartialsOf(stroke.Tone)) {
                value += partial.volume * std::sin(2 * float(M_PI) * stroke.Pitch * partial.pitch * t) * std::exp(-6 * part / partial.fade);
            }
        }
        float attack = std::min(t / 0.003f, 1.f), end = std::min((1 - part) * 10, 1.f);  // without them it would crackle
        sound[begin + i] += stroke.Volume * value * attack * end;
    }
}

static Bytes Wav(const std::vector<float>& sound) {
    Bytes file;
    auto add = [&](std::integral auto... numbers) {
        (file.insert(file.end(), reinterpret_cast<const uint8_t*>(&numbers), reinterpret_cast<const uint8_t*>(&numbers + 1)), ...);
    };
    auto name = [&](std::string_view four) { file.insert(file.end(), four.begin(), four.end()); };
    uint32_t size = uint32_t(sound.size() * 2);
    name("RIFF"), add(size + 36), name("WAVE");
    name("fmt "), add(16, int16_t(1), int16_t(1), rate, rate * 2, int16_t(2), int16_t(16));
    name("data"), add(size);
    for (float value : sound) add(int16_t(std::clamp(value, -1.f, 1.f) * 32767));
    return file;
}

int main(int count, char** arguments) try {
    if (count != 4) throw InvalidArgument("call it with FILE.json NAME OUT.wav");
    auto file = ReadFile(arguments[1]);
    if (!file) throw IoError(Concat("Can't read ", arguments[1]));
    auto sounds = FromJson<OrderedMap<Text, std::vector<Ref<Stroke>>>>(AsChars(*file), true);
    std::vector<float> sound;
    for (auto& stroke : sounds.At(arguments[2])) Play(*stroke, sound);
    if (!WriteFile(arguments[3], Wav(sound))) throw IoError(Concat("Can't write ", arguments[3]));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
