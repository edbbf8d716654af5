// Sources of random numbers. What must come out the same on client and server draws from a PseudoRandom; the rest from
// the thread's own generator, ThreadSafeRandom::Random().
#pragma once
#include "base/object.h"
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class IRandom {
public:
    virtual ~IRandom() = default;
    virtual double NextDouble() = 0;  // in [0, 1)
    virtual int Next() = 0;
    virtual int Next(int max) = 0;  // in [0, max)
    virtual int Next(int min, int max) = 0;  // in [min, max); min when both are equal
    virtual void NextBytes(std::span<uint8_t> buffer) = 0;
};

// The general-purpose generator. Nothing reproducible depends on its algorithm.
class GeneralRandom : public IRandom {
public:
    GeneralRandom();
    explicit GeneralRandom(int seed) : _engine(uint32_t(seed)) {}

    double NextDouble() override;
    int Next() override;  // not negative
    int Next(int max) override;
    int Next(int min, int max) override;
    void NextBytes(std::span<uint8_t> buffer) override;

private:
    std::mt19937_64 _engine;
};

// The generator of the game's rules: two of one seed give the same draws for the same calls, on every machine.
// A game stores its seed and the number of draws made; PseudoProject brings a generator back to that point.
class PseudoRandom : public IRandom {
public:
    PseudoRandom();  // seeded by the clock
    explicit PseudoRandom(int64_t seed);
    explicit PseudoRandom(std::span<const uint32_t> table);  // of 16 words, at the start of their stream

    // Every call takes one raw draw, except NextBytes, which takes one a byte.
    double NextDouble() override;
    int Next() override;  // any int, negative ones too
    int Next(int max) override;
    int Next(int min, int max) override;
    void NextBytes(std::span<uint8_t> buffer) override;

    int Stage = 0;  // calls of Next and NextBytes so far

private:
    uint32_t Cmwc();

    std::array<uint32_t, 16> _q;  // lag table
    uint32_t _carry = 362436;
    uint32_t _last = 15;  // index of the word used last
};

// Plays a list of values, then goes on as a general-purpose generator: for first games whose tiles are chosen.
class ScriptedRandom : public GeneralRandom {
public:
    explicit ScriptedRandom(std::vector<double> sequence) : _sequence(sequence.begin(), sequence.end()) {}
    std::vector<double> GetRemainingScript() const { return {_sequence.begin(), _sequence.end()}; }

    double NextDouble() override;
    int Next() override;
    int Next(int max) override;  // scripted values are brought into the range
    int Next(int min, int max) override;
    void NextBytes(std::span<uint8_t> buffer) override;

private:
    std::optional<double> Take();
    std::deque<double> _sequence;
};

// A lagged subtractive generator, as the server draws the premiums of a daily puzzle. Every call takes one step.
class SubtractiveRandom : public IRandom {
public:
    explicit SubtractiveRandom(int seed);

    int Next() override;
    double NextDouble() override { return Next() / double(INT32_MAX); }
    int Next(int max) override { return int(NextDouble() * max); }
    int Next(int min, int max) override { return min + int(NextDouble() * (double(max) - min)); }
    void NextBytes(std::span<uint8_t> buffer) override {
        std::ranges::generate(buffer, [this] { return uint8_t(Next()); });
    }

private:
    std::array<int, 56> _state{};  // the first is not used
    int _next = 0, _lagging = 21;
};

// The standard MT19937 stream, drawn from as the server draws deterministic loot.
class MersenneTwister : public IRandom {
public:
    explicit MersenneTwister(int seed) : _engine(uint32_t(seed)) {}

    double NextDouble() override;
    int Next() override;  // not negative
    int Next(int max) override;
    int Next(int min, int max) override;  // here an empty range is an error
    void NextBytes(std::span<uint8_t> buffer) override;

private:
    uint32_t Bits(int count);
    uint32_t Below(uint32_t bound);
    std::mt19937 _engine;
};

// Generators of the calling thread, made at its first use of them.
class ThreadSafeRandom {
public:
    static GeneralRandom& Random();
    static Kindrel::PseudoRandom& PseudoRandom();

    // A generator of that seed after so many calls of Next(). Seed 0 is refused.
    static Kindrel::PseudoRandom PseudoProject(int seed, int steps);
    static Kindrel::PseudoRandom PseudoProject(const Text& seed, int steps);
};

}
