#include "platform/foundation/random.h"

#include "base/date_time.h"
#include "base/numbers.h"
#include "platform/foundation/algorithms.h"

namespace Kindrel {

namespace {

constexpr double Fraction = 0x1p-32;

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
    return double(_engine() >> 11) * 0x1p-53;
}

int GeneralRandom::Next() {
    return int(_engine() >> 33);
}

int GeneralRandom::Next(int max) {
    CheckRange(max);
    return int(GeneralRandom::NextDouble() * max);
}

int GeneralRandom::Next(int min, int max) {
    CheckRange(min, max);
    return int(min + int64_t(GeneralRandom::NextDouble() * double(int64_t(max) - min)));
}

void GeneralRandom::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(_engine());
}

PseudoRandom::PseudoRandom() : PseudoRandom(DateTime::Now().Ticks()) {}

PseudoRandom::PseudoRandom(int64_t seed) {
    if (seed == 0) throw InvalidArgument("Seed must be non-zero");
    auto low = uint32_t(seed);
    auto high = uint32_t(uint64_t(seed) >> 32);
    uint32_t x = low;
    for (uint32_t& word : _q) {
        x ^= x << 13;
        x ^= x >> 17;
        x ^= x << 5;
        word = x;
    }
    _q[15] = low ^ high;
}

PseudoRandom::PseudoRandom(std::span<const uint32_t> table) {
    if (table.size() != _q.size()) throw InvalidArgument(Concat("Q must have length 16, was ", table.size()));
    std::ranges::copy(table, _q.begin());
}

// A complementary multiply-with-carry generator with a lag of 16 words.
uint32_t PseudoRandom::Cmwc() {
    _last = (_last + 1) & 15;
    uint64_t t = uint64_t(_q[_last]) * 487198574 + _carry;
    _carry = uint32_t(t >> 32);
    uint32_t x = uint32_t(t) + _carry;
    if (x < _carry) {
        ++x;
        ++_carry;
    }
    _q[_last] = 0xFFFFFFFE - x;
    return _q[_last];
}

double PseudoRandom::NextDouble() {
    return Cmwc() * Fraction;
}

int PseudoRandom::Next() {
    ++Stage;
    return int(Cmwc());
}

int PseudoRandom::Next(int max) {
    CheckRange(max);
    ++Stage;
    return int(Cmwc() * Fraction * max);
}

int PseudoRandom::Next(int min, int max) {
    CheckRange(min, max);
    ++Stage;
    int span = WrappingSubtract(max, min);
    return WrappingAdd(min, int(Cmwc() * Fraction * span));
}

void PseudoRandom::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(Cmwc());
    ++Stage;
}

std::optional<double> ScriptedRandom::Take() {
    if (_sequence.empty()) return std::nullopt;
    double value = _sequence.front();
    _sequence.pop_front();
    return value;
}

double ScriptedRandom::NextDouble() {
    auto value = Take();
    return value ? *value : GeneralRandom::NextDouble();
}

int ScriptedRandom::Next() {
    auto value = Take();
    return value ? SaturatedInt(*value) : GeneralRandom::Next();
}

int ScriptedRandom::Next(int max) {
    auto value = Take();
    const int drawn = value ? SaturatedInt(*value) : GeneralRandom::Next(max);
    return std::min(std::max(drawn, 0), max - 1);
}

int ScriptedRandom::Next(int min, int max) {
    auto value = Take();
    const int drawn = value ? SaturatedInt(*value) : GeneralRandom::Next(min, max);
    return std::min(std::max(drawn, min), max - 1);
}

void ScriptedRandom::NextBytes(std::span<uint8_t> buffer) {
    if (_sequence.empty()) return GeneralRandom::NextBytes(buffer);
    for (uint8_t& byte : buffer) {
        auto value = Take();
        if (!value) throw OutOfRange("The script holds fewer values than there are bytes to fill");
        byte = uint8_t(SaturatedInt(*value));
    }
}

// Takes the low bytes of four outputs as one number, and returns its top `count` bits.
uint32_t MersenneTwister::Bits(int count) {
    if (count == 0) return 0;
    std::array<uint8_t, 4> bytes;
    NextBytes(bytes);
    uint32_t sample = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24;
    return sample >> (32 - count);
}

uint32_t MersenneTwister::Below(uint32_t bound) {
    if (std::has_single_bit(bound)) return Bits(std::countr_zero(bound));
    uint32_t sample;
    do {
        sample = Bits(std::bit_width(bound));
    } while (sample >= bound);
    return sample;
}

double MersenneTwister::NextDouble() {
    return _engine() * Fraction;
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
    return max == std::numeric_limits<int>::max() ? Next() : int(Below(uint32_t(max)));
}

int MersenneTwister::Next(int min, int max) {
    if (min >= max) throw InvalidArgument("maxExclusive must be greater than minInclusive");
    if (min == 0) return Next(max);
    return WrappingAdd(min, int(Below(uint32_t(max) - uint32_t(min))));
}

void MersenneTwister::NextBytes(std::span<uint8_t> buffer) {
    for (uint8_t& byte : buffer) byte = uint8_t(_engine());
}

GeneralRandom& ThreadSafeRandom::Random() {
    thread_local GeneralRandom random;
    return random;
}

PseudoRandom& ThreadSafeRandom::PseudoRandom() {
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

static int Difference(int a, int b) {
    const int difference = WrappingSubtract(a, b);
    return difference < 0 ? difference + INT32_MAX : difference;
}

SubtractiveRandom::SubtractiveRandom(int seed) {
    int last = 161803398 - (seed == INT32_MIN ? INT32_MAX : std::abs(seed));
    _state[55] = last;
    for (int i = 1, value = 1; i < 55; ++i) {
        _state[21 * i % 55] = value;
        const int next = Difference(last, value);
        last = value;
        value = next;
    }
    for (int pass = 0; pass < 4; ++pass) {
        for (int i = 1; i <= 55; ++i) _state[i] = Difference(_state[i], _state[1 + (i + 30) % 55]);
    }
}

int SubtractiveRandom::Next() {
    _next = _next % 55 + 1;
    _lagging = _lagging % 55 + 1;
    _state[_next] = std::min(Difference(_state[_next], _state[_lagging]), INT32_MAX - 1);
    return _state[_next];
}

}
