#include "framework/binders/tween_equation.h"

namespace Harbix {

namespace {

constexpr float pi = 3.1415927f;

// Each function is the EaseIn variant of an equation. Eased() derives the two others from it.
float Back(float x, float overshoot) {
    return x * x * ((overshoot + 1) * x - overshoot);
}
float Circ(float x) {
    return 1 - std::sqrt(std::max(0.f, 1 - x * x));
}
float Expo(float x) {
    return x <= 0 ? 0 : std::exp2(10 * (x - 1));
}
float Sine(float x) {
    return 1 - std::cos(x * pi / 2);
}

float Elastic(float x, float period) {
    if (x <= 0 || x >= 1) return x;
    return -std::exp2(10 * (x - 1)) * std::sin((x - 1 - period / 4) * 2 * pi / period);
}

float Bounce(float x) {
    x = 1 - x;
    constexpr float width = 2.75f, height = 7.5625f;
    struct {
        float until, middle, lift;  // the end and the middle of a bounce, and the progress in the middle
    } constexpr bounces[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {width, 2.625f, 0.984375f}};
    for (auto& [until, middle, lift] : bounces) {
        if (x >= until / width && until < width) continue;
        x -= middle / width;
        return 1 - (height * x * x + lift);
    }
    return 0;
}

// way 0: EaseIn, 1: EaseOut, 2: EaseInOut.
template <class F>
float Eased(unsigned way, float x, F in) {
    if (way == 0) return in(x);
    if (way == 1) return 1 - in(1 - x);
    return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2;
}

}

float TweenEquation::Evaluate(EquationEnum equation, float x) {
    unsigned number = unsigned(equation) - 1;
    unsigned way = number % 3;
    bool both = way == 2;
    switch (equation) {
        case EquationEnum::Linear:
        case EquationEnum::Custom: return x;
        case EquationEnum::StrongBackEaseOut: return 1 - Back(1 - x, 6);
        default: break;
    }
    switch (number / 3) {
        case 0: return Eased(way, x, [&](float x) { return Back(x, both ? 2.5949094f : 1.70158f); });
        case 1: return Eased(way, x, Bounce);
        case 2: return Eased(way, x, Circ);
        case 3: return Eased(way, x, [](float x) { return x * x * x; });
        case 4: return Eased(way, x, [&](float x) { return Elastic(x, both ? 0.45f : 0.3f); });
        case 5: return Eased(way, x, Expo);
        case 6: return Eased(way, x, [](float x) { return x * x; });
        case 7: return Eased(way, x, [](float x) { return x * x * x * x; });
        case 8: return Eased(way, x, [](float x) { return x * x * x * x * x; });
        case 9: return Eased(way, x, Sine);
        default: return 0;
    }
}

}
