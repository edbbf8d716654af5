/*
 * Evaluates keyed colours and curves at a given time. Both search for the first key later than the
 * time, which needs the keys sorted. Outside the keys the end values hold; inside, the two
 * neighbouring keys are blended.
 */
#include "engine/gradient.h"

namespace Engine {

// The number of keys at or before this time.
template <class Key>
static size_t KeyCountUntil(const std::vector<Key>& keys, float time) {
    return size_t(std::ranges::upper_bound(keys, time, {}, &Key::time) - keys.begin());
}

Color Gradient::Evaluate(float time) const {
    if (keys.empty()) return {};
    // A key at exactly this time is counted, so b lies strictly later than a and the division
    // below is never by zero.
    size_t next = KeyCountUntil(keys, time);
    if (next == 0) return keys.front().color;
    if (next == keys.size()) return keys.back().color;
    auto& a = keys[next - 1];
    auto& b = keys[next];
    return Lerp(a.color, b.color, (time - a.time) / (b.time - a.time));
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    // With the line's own slope at both ends the cubic becomes straight: from (0, 0) to (2, 6) the
    // slope is 3, and time 1 gives 3.
    float slope = (toValue - fromValue) / (toTime - fromTime);
    return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}
Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return {{{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}}};
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    size_t next = KeyCountUntil(keys, time);
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    auto& a = keys[next - 1];
    auto& b = keys[next];
    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    // A step holds a's value until b's time. The formula would multiply infinity by 0 at t = 0 and
    // give NaN.
    if (std::isinf(a.out) || std::isinf(b.in)) return a.value;
    // Cubic Hermite interpolation.
    const float t2 = t * t;
    const float t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
        (t3 - t2) * span * b.in;
}

}
