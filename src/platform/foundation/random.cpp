/*
 * Produces random numbers, either from a random seed or so that a seed reproduces them. Each
 * seeded generator carries a state from draw to draw, so an added or omitted draw changes what
 * later calls return. Bounded draws scale a fraction, but MersenneTwister takes whole bits and
 * rejects values outside the range. ScriptedRandom serves its queue first and falls back on
 * GeneralRandom. Generators for replay are built from a seed and advanced by repeated calls.
 */
#include "platform/foundation/random.h"

#include "base/date_time.h"
#include "base/numbers.h"
#include "platform/foundation/random_choices.h"

namespace Kindrel {

namespace {

constexpr double WordToFraction = 0x1p-32;

// Adds as unsigned numbers, because overflow of a signed int is undefined.
int WrappingAdd(int a, int b) {
    return int(uint32_t(a) + uint32_t(b));
}
int WrappingSubtract(int a, int b) {
    return int(uint32_t(a) - uint32_t(b));
}

void CheckRange(int max) {
    if (max < 0) throw InvalidArgument("max must be non-negative");
}
void CheckRange(int min, int max) {
    if (max < min) throw InvalidArgument("min must be less than or equal to max");
}

uint64_t SystemSeed() {
    std::random_device device;
    return uint64_t(device()) << 32 | device();
}

}

GeneralRandom::GeneralRandom() : _engine(SystemSeed()) {}

double GeneralRandom::NextDouble() {
    // Keeps the top 53 bits, which a double holds exactly, so the result can't round up to 1.
    return double(_engine() >> 11) * 0x1p-53;
}

int GeneralRandom::Next() {
    // A shift by 33 leaves 31 bits, so the int can't be negative.
    return int(_engine() >> 33);
}

int GeneralRandom::Next(int max) {
    CheckRange(max);
    // The qualified call bypasses the override in ScriptedRandom. Otherwise a fallback draw there
    // would look into the script a second time.
    return int(GeneralRandom::NextDouble() * max);
}

int GeneralRandom::Next(int min, int max) {
    CheckRange(min, max);
    // The width needs 64 bits: from the lowest to the highest int it is 4294967295.
    return int(min + int64_t(GeneralRandom::NextDouble() * double(int64_t(max) - min)));
}

void GeneralRandom::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(_engine());
}

PseudoRandom::PseudoRandom() : PseudoRandom(DateTime::Now().Ticks()) {}

PseudoRandom::PseudoRandom(int64_t seed) {
    // The shifts and XORs below turn 0 into 0 again, so this seed would give a table of zeros.
    if (seed == 0) throw InvalidArgument("Seed must be non-zero");
    auto low = uint32_t(seed);
    auto high = uint32_t(uint64_t(seed) >> 32);
    uint32_t x = low;
    for (uint32_t& word : _lagTable) {
        x ^= x << 13;
        x ^= x >> 17;
        x ^= x << 5;
        word = x;
    }
    // The high half of the seed enters only here. So two seeds with the same low half give the
    // same first 15 draws and can differ from the 16th on.
    _lagTable[15] = low ^ high;
}

PseudoRandom::PseudoRandom(std::span<const uint32_t> table) {
    if (table.size() != _lagTable.size()) {
        throw InvalidArgument(Concat("Q must have length 16, was ", table.size()));
    }
    std::ranges::copy(table, _lagTable.begin());
}

// A complementary multiply-with-carry generator with a lag of 16 words.
uint32_t PseudoRandom::Cmwc() {
    // The table is a ring. The index starts at 15, so the first draw uses word 0.
    _lastIndex = (_lastIndex + 1) & 15;
    uint64_t t = uint64_t(_lagTable[_lastIndex]) * 487198574 + _carry;
    _carry = uint32_t(t >> 32);
    uint32_t x = uint32_t(t) + _carry;
    // A sum below one of its addends has wrapped around 32 bits. The lost carry is added to both
    // the word and the carry for the next draw.
    if (x < _carry) {
        ++x;
        ++_carry;
    }
    _lagTable[_lastIndex] = 0xFFFFFFFE - x;
    return _lagTable[_lastIndex];
}

double PseudoRandom::NextDouble() {
    // Takes a step without raising Stage, so Stage alone doesn't tell how far the generator has
    // moved.
    return Cmwc() * WordToFraction;
}

int PseudoRandom::Next() {
    ++Stage;
    return int(Cmwc());
}

int PseudoRandom::Next(int max) {
    // Checked before the stage and the draw, so a refused call leaves the generator unchanged. A
    // max of 0 passes and still uses a draw.
    CheckRange(max);
    ++Stage;
    return int(Cmwc() * WordToFraction * max);
}

int PseudoRandom::Next(int min, int max) {
    CheckRange(min, max);
    ++Stage;
    int span = WrappingSubtract(max, min);
    return WrappingAdd(min, int(Cmwc() * WordToFraction * span));
}

void PseudoRandom::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(Cmwc());
    ++Stage;
}

std::optional<double> ScriptedRandom::NextScripted() {
    if (_script.empty()) return std::nullopt;
    double value = _script.front();
    _script.pop_front();
    return value;
}

double ScriptedRandom::NextDouble() {
    auto value = NextScripted();
    return value ? *value : GeneralRandom::NextDouble();
}

int ScriptedRandom::Next() {
    auto value = NextScripted();
    return value ? SaturatedInt(*value) : GeneralRandom::Next();
}

int ScriptedRandom::Next(int max) {
    auto value = NextScripted();
    const int drawnNumber = value ? SaturatedInt(*value) : GeneralRandom::Next(max);
    return std::min(std::max(drawnNumber, 0), max - 1);
}

int ScriptedRandom::Next(int min, int max) {
    auto value = NextScripted();
    const int drawnNumber = value ? SaturatedInt(*value) : GeneralRandom::Next(min, max);
    return std::min(std::max(drawnNumber, min), max - 1);
}

void ScriptedRandom::NextBytes(std::span<uint8_t> buffer) {
    // An empty script means random bytes, but a script that has begun must fill the whole buffer.
    // If it runs out, the bytes before that point are already written.
    if (_script.empty()) return GeneralRandom::NextBytes(buffer);
    for (uint8_t& byte : buffer) {
        auto value = NextScripted();
        if (!value) throw OutOfRange("The script holds fewer values than there are bytes to fill");
        byte = uint8_t(SaturatedInt(*value));
    }
}

// Takes the low bytes of four outputs as one number, and returns its top `count` bits.
uint32_t MersenneTwister::NextBits(int count) {
    // Shifting a 32-bit number by 32 would be undefined. This also means that a bound of 1 uses no
    // output.
    if (count == 0) return 0;
    std::array<uint8_t, 4> bytes;
    NextBytes(bytes);
    uint32_t sample = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24;
    return sample >> (32 - count);
}

uint32_t MersenneTwister::NextBelow(uint32_t bound) {
    // A power of two needs no rejection: 8 takes 3 bits, and all their values are below it. For 6,
    // also 3 bits, the values 6 and 7 are drawn again, since folding them back would favour some
    // results. Each attempt uses four outputs.
    if (std::has_single_bit(bound)) return NextBits(std::countr_zero(bound));
    uint32_t sample;
    do {
        sample = NextBits(std::bit_width(bound));
    } while (sample >= bound);
    return sample;
}

double MersenneTwister::NextDouble() {
    return _engine() * WordToFraction;
}

int MersenneTwister::Next() {
    constexpr uint32_t limit = std::numeric_limits<int>::max();
    uint32_t sample;
    do {
        sample = uint32_t(_engine()) >> 1;
    } while (sample == limit);
    return int(sample);
}

int MersenneTwister::Next(int max) {
    if (max <= 0) throw InvalidArgument("maxExclusive must be positive");
    return max == std::numeric_limits<int>::max() ? Next() : int(NextBelow(uint32_t(max)));
}

int MersenneTwister::Next(int min, int max) {
    if (min >= max) throw InvalidArgument("maxExclusive must be greater than minInclusive");
    // Goes through Next(max) so that the range up to the highest int uses single outputs here,
    // too.
    if (min == 0) return Next(max);
    // The unsigned difference is right for negative limits as well: from -2 to 3 it wraps to 5.
    return WrappingAdd(min, int(NextBelow(uint32_t(max) - uint32_t(min))));
}

void MersenneTwister::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(_engine());
}

GeneralRandom& ThreadSafeRandom::Random() {
    thread_local GeneralRandom random;
    return random;
}

PseudoRandom& ThreadSafeRandom::PseudoRandom() {
    // Setting the lowest bit keeps the seed from being 0, which the constructor refuses.
    thread_local Kindrel::PseudoRandom random(int64_t(SystemSeed() | 1));
    return random;
}

PseudoRandom ThreadSafeRandom::PseudoProject(int seed, int steps) {
    Kindrel::PseudoRandom random(seed);
    for (int i = 0; i < steps; ++i) random.Next();
    return random;
}

PseudoRandom ThreadSafeRandom::PseudoProject(const Text& seed, int steps) {
    return PseudoProject(StringToSeed(seed), steps);
}

// ---- SubtractiveRandom ----

static int LaggedDifference(int a, int b) {
    const int difference = WrappingSubtract(a, b);
    // Brings a negative difference back into the range: 3 - 5 becomes 2147483645.
    return difference < 0 ? difference + INT32_MAX : difference;
}

SubtractiveRandom::SubtractiveRandom(int seed) {
    // The lowest int has no positive counterpart, so it is replaced before abs() could overflow. A
    // seed and its negative give the same numbers.
    int last = 161803398 - (seed == INT32_MIN ? INT32_MAX : std::abs(seed));
    _state[55] = last;
    for (int i = 1, value = 1; i < 55; ++i) {
        // 21 and 55 have no common factor, so the steps 21, 42, 8 and so on reach each place from
        // 1 to 54 once.
        _state[21 * i % 55] = value;
        const int next = LaggedDifference(last, value);
        last = value;
        value = next;
    }
    for (int pass = 0; pass < 4; ++pass) {
        // Subtracts the element 31 places further on in the ring from 1 to 55: 1 uses 32, and 25
        // uses 1. The pass works in place, so later elements already see changed ones, and the
        // order matters.
        for (int i = 1; i <= 55; ++i) _state[i] = LaggedDifference(_state[i], _state[1 + (i + 30) % 55]);
    }
}

int SubtractiveRandom::Next() {
    _nextIndex = _nextIndex % 55 + 1;
    _laggingIndex = _laggingIndex % 55 + 1;
    // The cap keeps NextDouble(), which divides by INT32_MAX, below 1.
    _state[_nextIndex] = std::min(LaggedDifference(_state[_nextIndex], _state[_laggingIndex]), INT32_MAX - 1);
    return _state[_nextIndex];
}

}
