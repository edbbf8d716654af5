// Random numbers. Where client and server must draw the same numbers, they use a PseudoRandom. Everything
// else uses ThreadSafeRandom::Random().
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
    virtual int Next(int min, int max) = 0;  // in [min, max); min if both are equal
    virtual void NextBytes(std::span<uint8_t> buffer) = 0;
};

// The general-purpose generator. Its algorithm may change, since nothing depends on its exact numbers.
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

// The generator for the rules of the game. The same seed and the same calls give the same numbers on every
// machine. A game stores its seed and the number of calls, from which PseudoProject makes a generator.
class PseudoRandom : public IRandom {
public:
    PseudoRandom();  // takes its seed from the clock
    explicit PseudoRandom(int64_t seed);
    explicit PseudoRandom(std::span<const uint32_t> table);  // starts with this lag table of 16 words

    // Each call takes one step of the generator, but NextBytes takes a step for each byte.
    double NextDouble() override;
    int Next() override;  // may be negative
    int Next(int max) override;
    int Next(int min, int max) override;
    void NextBytes(std::span<uint8_t> buffer) override;

    int Stage = 0;  // calls of Next and NextBytes so far

private:
    uint32_t Cmwc();

    std::array<uint32_t, 16> _lagTable;  // lag table
    uint32_t _carry = 362436;
    uint32_t _lastIndex = 15;  // index in _lagTable of the last used word
};

// Returns given values first, and random numbers when these are used up. Tests choose draws with it.
class ScriptedRandom : public GeneralRandom {
public:
    explicit ScriptedRandom(std::vector<double> sequence) : _script(sequence.begin(), sequence.end()) {}
    std::vector<double> GetRemainingScript() const { return {_script.begin(), _script.end()}; }

    double NextDouble() override;
    int Next() override;
    int Next(int max) override;  // a value from the list is clamped to the range
    int Next(int min, int max) override;
    void NextBytes(std::span<uint8_t> buffer) override;

private:
    std::optional<double> NextScripted();
    std::deque<double> _script;
};

// A lagged subtractive generator. It draws the premium tiles of the daily puzzle, on client and server alike.
// Each call takes one step.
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
    std::array<int, 56> _state{};  // the element 0 isn't used
    int _nextIndex = 0, _laggingIndex = 21;
};

// The standard MT19937 generator. RandomIntervalPrerequisite draws with it, so that all devices get the same.
class MersenneTwister : public IRandom {
public:
    explicit MersenneTwister(int seed) : _engine(uint32_t(seed)) {}

    double NextDouble() override;
    int Next() override;  // not negative
    int Next(int max) override;
    int Next(int min, int max) override;  // throws if the range is empty, unlike the other generators
    void NextBytes(std::span<uint8_t> buffer) override;

private:
    uint32_t NextBits(int count);
    uint32_t NextBelow(uint32_t bound);
    std::mt19937 _engine;
};

// Gives each thread generators of its own, so that they need no lock.
class ThreadSafeRandom {
public:
    static GeneralRandom& Random();
    static Kindrel::PseudoRandom& PseudoRandom();

    // Returns a generator with this seed that is ready for the next draw after `steps` calls of Next().
    // Throws if the seed is 0.
    static Kindrel::PseudoRandom PseudoProject(int seed, int steps);
    static Kindrel::PseudoRandom PseudoProject(const Text& seed, int steps);
};

}
