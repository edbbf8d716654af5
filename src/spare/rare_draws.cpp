/*
 * Draws evenly spread 64-bit numbers from `min` up to but not including `max`, and builds a
 * generator that is already some steps ahead.
 */
#include "spare/rare_draws.h"

namespace Kindrel {

int64_t Next(IRandom& random, int64_t min, int64_t max) {
    if (max <= min) throw OutOfRange("max must be > min!");
    // Unsigned numbers can hold even the distance between the lowest and highest int64_t.
    const uint64_t span = uint64_t(max) - uint64_t(min);
    const uint64_t most = std::numeric_limits<uint64_t>::max();
    // Higher numbers are drawn again, or some results would be more probable than others.
    const uint64_t limit = most - (most % span + 1) % span;
    // With a span of 10, the highest 6 of the 2^64 values are drawn again.
    uint64_t drawn;
    do {
        std::array<uint8_t, 8> bytes;
        random.NextBytes(bytes);
        drawn = 0;
        for (int i = 7; i >= 0; --i) drawn = drawn << 8 | bytes[size_t(i)];
    } while (drawn > limit);
    return int64_t(uint64_t(min) + drawn % span);
}

GeneralRandom Project(int seed, int steps) {
    GeneralRandom random(seed);
    for (int i = 0; i < steps; ++i) random.Next();
    return random;
}

}
