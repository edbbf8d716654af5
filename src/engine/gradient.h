// Values that change along a line: colours, and curves. Both are given by keys and interpolated between them.
#pragma once
#include "engine/math.h"

namespace Engine {

class PartFields;

class Gradient {
public:
    static void Describe(PartFields& f);

    struct Key {
        static void Describe(PartFields& f);
        float time = 0;
        Color color;
        friend bool operator==(const Key&, const Key&) = default;
    };
    std::vector<Key> keys;  // sorted by time

    Color Evaluate(float time) const;  // beyond the keys, the colour of the nearest one
    friend bool operator==(const Gradient&, const Gradient&) = default;
};

class Curve {
public:
    static void Describe(PartFields& f);

    struct Key {
        static void Describe(PartFields& f);
        float time = 0, value = 0;
        float in = 0, out = 0;  // the curve's slopes before and after the key; infinite ones make a step
        friend bool operator==(const Key&, const Key&) = default;
    };
    std::vector<Key> keys;  // sorted by time

    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    int KeyCount() const { return int(keys.size()); }
    float Evaluate(float time) const;
    friend bool operator==(const Curve&, const Curve&) = default;
};

}
