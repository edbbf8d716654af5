/*
 * Both ranges draw from one generator, seeded at first use, so Seed restarts the sequence for
 * both.
 */
#include "engine/random.h"

namespace Engine {

static std::mt19937& Generator() {
    static std::mt19937 generator{std::random_device()()};
    return generator;
}

float Random::Range(float min, float max) {
    return min + (max - min) * float(double(Generator()()) / double(std::mt19937::max()));
}

int Random::Range(int from, int to) {
    if (to <= from) return from;
    // In 64 bits, to - from can't overflow, as it would from -2000000000 to 2000000000.
    return int(from + int64_t(Generator()()) % (int64_t(to) - from));
}

void Random::Seed(uint32_t seed) {
    Generator().seed(seed);
}

}
