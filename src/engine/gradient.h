// Values that change along a line from 0 to 1: colours, and curves through keys.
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
    std::vector<Key> keys;  // in the order of their times

    Color Evaluate(float time) const;  // before the first and after the last key: theirs
    friend bool operator==(const Gradient&, const Gradient&) = default;
};

class Curve {
public:
    static void Describe(PartFields& f);

    struct Key {
        static void Describe(PartFields& f);
        float time = 0, value = 0;
        float in = 0, out = 0;  // the slopes on both sides
        friend bool operator==(const Key&, const Key&) = default;
    };
    std::vector<Key> keys;

    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    int KeyCount() const { return int(keys.size()); }
    float Evaluate(float time) const;
    friend bool operator==(const Curve&, const Curve&) = default;
};

}
