// Chance for everything that is only seen. What must be replayed draws from the rules' own generators.
#pragma once

namespace Engine {

class Random {
public:
    static float Range(float least, float most);  // both ends included
    static int Range(int from, int to);           // without `to`; `from` when there is nothing between
    static float Value() { return Range(0.f, 1.f); }
    static void Seed(uint32_t seed);
};

}
