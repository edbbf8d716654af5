// Random numbers for what needn't be repeatable, such as effects. A game's own draws come from IRandom.
#pragma once

namespace Engine {

class Random {
public:
    static float Range(float min, float max);  // both ends included
    // `to` isn't included. Returns `from` if `to` isn't larger.
    static int Range(int from, int to);
    static float Value() { return Range(0.f, 1.f); }
    static void Seed(uint32_t seed);
};

}
