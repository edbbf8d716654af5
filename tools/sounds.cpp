// sounds NOTES.json OUT.wav
//
// Plays a sound on recorded instruments in a small room, and saves it. content/sounds.json contains all
// sounds. The records Sound and Voice below explain its format.
#include <fluidsynth.h>
#include <sndfile.h>

#include <iostream>

#include "base/files.h"
#include "base/function.h"
#include "base/json.h"
#include "base/json_lines.h"
#include "base/strings.h"

using namespace Base;

// The numbers are those of General MIDI.
enum class Instrument {
    Celesta = 8,
    Vibraphone = 11,
    Marimba = 12,
    Guitar = 24,
    Bass = 32,
    Pizzicato = 45,
    Harp = 46,
    Kalimba = 108,
    Wood = 115,
    Drum = 116
};
ENUM_NAMES(Instrument, Celesta, Vibraphone, Marimba, Guitar, Bass, Pizzicato, Harp, Kalimba, Wood, Drum)

// The notes of one instrument.
struct Voice : Record {
    Instrument On{};
    // "C4 . e4+g4" is a note, a rest, and two notes at once. Notes in lower case are played softly.
    Text Notes;
    float At = 0;        // seconds from the start of the sound to the first note
    float Step = 0;      // seconds from each note to the next
    float For = 0;       // seconds until a note is damped; 0: it fades by itself
    float Force = 0.5f;  // how hard the notes are struck, up to 1
    float Side = 0;      // where they come from: −1 is left, 1 is right

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(Voice, On = 1, Notes = 2, At = 3, Step = 4, For = 5, Force = 6, Side = 7);

struct Sound : Record {
    float Volume = 1;
    // After this many seconds the sound starts again, while the last notes still fade. 0: it isn't repeated.
    float Loop = 0;
    std::vector<Ref<Voice>> Voices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(Sound, Volume = 1, Loop = 2, Voices = 3);

constexpr int rate = 44100;
using Frame = std::array<float, 2>;  // left and right

static int KeyOf(std::string_view note) {
    const size_t key = std::string_view("c d ef g a b").find(char(std::tolower(note[0])));
    const bool hasOctave = note.size() == 2 && note[1] >= '0' && note[1] <= '8';
    if (key == note.npos || !hasOctave) throw FormatError(Concat("\"", note, "\" isn't a note, such as C4"));
    return 12 * (note[1] - '0' + 1) + int(key);
}

static fluid_synth_t* Synthesizer() {
    // Newer versions warn about audio drivers, but this program only writes files.
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    fluid_settings_t* settings = new_fluid_settings();
    // Only load the instruments that are used.
    fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
    fluid_settings_setint(settings, "synth.midi-channels", 64);  // one for each voice
    fluid_settings_setnum(settings, "synth.gain", 5);
    fluid_settings_setint(settings, "synth.chorus.active", 0);
    fluid_settings_setnum(settings, "synth.reverb.room-size", 0.1);
    fluid_settings_setnum(settings, "synth.reverb.damp", 0.4);
    fluid_settings_setnum(settings, "synth.reverb.width", 1);
    fluid_settings_setnum(settings, "synth.reverb.level", 1);
    fluid_synth_t* synth = new_fluid_synth(settings);
    if (fluid_synth_sfload(synth, "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3", true) == FLUID_FAILED) {
        throw IoError("The instruments are missing. They are in the package fluidr3mono-gm-soundfont");
    }
    // The font treats the wood block as a drum: C4 sounds like F#5, and each further key is only a fifth of a
    // semitone higher. With these pitches, it is in tune up to F5.
    std::array<double, 128> pitches;
    for (size_t key = 0; key < pitches.size(); ++key) {
        pitches[key] = std::min(4186 + 500 * (double(key) - 60), 13400.);
    }
    fluid_synth_activate_key_tuning(synth, 0, 0, "Wood", pitches.data(), false);
    return synth;
}

static std::vector<Frame> Play(const Sound& sound) {
    static fluid_synth_t* const synth = Synthesizer();  // is needed until the program ends
    std::multimap<size_t, Function<void()>> strokes;  // by frame
    for (int channel = 0; auto& voice : sound.Voices) {
        fluid_synth_program_select(synth, channel, /*sfont_id=*/1, /*bank_num=*/0, int(voice->On));
        if (voice->On == Instrument::Wood) fluid_synth_activate_tuning(synth, channel, 0, 0, false);
        fluid_synth_cc(synth, channel, 10, std::clamp(int(64 + 64 * voice->Side), 0, 127));
        fluid_synth_cc(synth, channel, 91, 60);  // reverb
        // Damped notes fade in half the usual time.
        fluid_synth_set_gen(synth, channel, GEN_VOLENVRELEASE, -1200);
        float at = voice->At;
        for (auto& beat : Split(voice->Notes, " ", true)) {
            for (std::string_view note : Split(beat, "+", true)) {
                if (note == ".") continue;
                const int key = KeyOf(note);
                const int force = int((std::islower(note[0]) ? 90 : 127) * voice->Force);
                strokes.emplace(at * rate, [=] { fluid_synth_noteon(synth, channel, key, force); });
                if (voice->For > 0) {
                    strokes.emplace(
                        (at + voice->For) * rate, [=] { fluid_synth_noteoff(synth, channel, key); });
                }
            }
            at += voice->Step;
        }
        ++channel;
    }

    std::vector<Frame> played;
    // Adds so many frames to `played`, and returns the highest amplitude.
    auto play = [&](size_t frames) {
        float peak = 0;
        if (frames == 0) return peak;
        auto* part = &*played.insert(played.end(), frames, {});
        fluid_synth_write_float(synth, int(frames), part, 0, 2, part, 1, 2);
        for (auto& [left, right] : std::span(part, frames)) {
            peak = std::max({peak, std::abs(left), std::abs(right)});
        }
        return peak;
    };
    float peak = 0;
    for (auto& [at, strike] : strokes) {
        peak = std::max(peak, play(at - played.size()));
        strike();
    }
    // Go on until the last notes can't be heard any more. Without notes, the synthesizer still makes some noise.
    constexpr float silence = 1e-4f;
    for (float last = 1; last > std::max(peak / 1000, silence);) {
        last = play(rate / 20);
        peak = std::max(peak, last);
    }
    if (const size_t loop = size_t(sound.Loop * rate)) {
        for (size_t i = loop; i < played.size(); ++i) {
            played[i % loop][0] += played[i][0];
            played[i % loop][1] += played[i][1];
        }
        played.resize(loop);
    }
    for (auto& [left, right] : played) {
        left *= sound.Volume;
        right *= sound.Volume;
    }
    return played;
}

static std::vector<Frame> PlayFile(const std::filesystem::path& file) {
    const auto notes = ReadFile(file);
    if (!notes) throw IoError(Concat("Can't read ", file.string()));
    try {
        return Play(*FromJson<Sound>(AsChars(*notes), true));
    } catch (const Exception& e) {
        throw FormatError(
            WithLine(Concat("content/sounds.json: ", file.stem().string(), ": ", e.what()), "."));
    }
}

int main(int count, char** arguments) try {
    if (count != 3) throw InvalidArgument("Usage: sounds NOTES.json OUT.wav");
    const auto played = PlayFile(arguments[1]);
    const std::filesystem::path out = arguments[2];
    if (out.has_parent_path()) create_directories(out.parent_path());
    SF_INFO format{.frames = 0,
        .samplerate = rate,
        .channels = 2,
        .format = SF_FORMAT_WAV | SF_FORMAT_PCM_24,
        .sections = 0,
        .seekable = 0};
    SNDFILE* file = sf_open(out.c_str(), SFM_WRITE, &format);
    sf_command(file, SFC_SET_CLIPPING, nullptr, SF_TRUE);
    const auto frames = sf_count_t(played.size());
    if (!file || sf_writef_float(file, played[0].data(), frames) != frames || sf_close(file) != 0) {
        throw IoError(Concat("Can't write ", arguments[2]));
    }
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
