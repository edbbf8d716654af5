/*
 * Turns the elapsed part of a tween's time into its progress. Evaluate() splits an enumerator into
 * a family and a direction, and Eased() turns the family's EaseIn function in that direction, so
 * each curve is written once. Linear, Custom and StrongBackEaseOut fit into no group of three and
 * are answered first.
 */
#include "framework/binders/tween_equation.h"

namespace Harbix {

namespace {

constexpr float Pi = 3.1415927f;

// Each function is the EaseIn variant of an equation. Eased() derives the two others from it.
float Back(float x, float overshoot) {
    // Negative below overshoot / (overshoot + 1), which is the swing beyond the start: an
    // overshoot of 1.70158 gives −0.088 at 0.5.
    return x * x * ((overshoot + 1) * x - overshoot);
}
float Circ(float x) {
    return 1 - std::sqrt(std::max(0.f, 1 - x * x));
}
float Expo(float x) {
    // 2^−10 isn't quite 0, so the start is a case of its own.
    return x <= 0 ? 0 : std::exp2(10 * (x - 1));
}
float Sine(float x) {
    return 1 - std::cos(x * Pi / 2);
}

float Elastic(float x, float period) {
    if (x <= 0 || x >= 1) return x;
    return -std::exp2(10 * (x - 1)) * std::sin((x - 1 - period / 4) * 2 * Pi / period);
}

float Bounce(float x) {
    x = 1 - x;
    constexpr float width = 2.75f, height = 7.5625f;
    struct {
        float until, middle, lift;  // the end and the middle of a bounce, and the progress in the middle
    } constexpr bounces[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {width, 2.625f, 0.984375f}};
    for (auto& [until, middle, lift] : bounces) {
        if (x >= until / width && until < width) continue;
        // If x is 0.5, the second bounce applies: 0.5 − 1.5 / 2.75 = −0.045, which squared and
        // multiplied by the height is 0.0156. The result is 1 − (0.0156 + 0.75) = 0.2344.
        x -= middle / width;
        return 1 - (height * x * x + lift);
    }
    return 0;
}

enum class EaseDirection { In, Out, InOut };

template <class F>
float Eased(EaseDirection direction, float x, F in) {
    if (direction == EaseDirection::In) return in(x);
    if (direction == EaseDirection::Out) return 1 - in(1 - x);
    // With x * x as `in`, 0.25 gives 0.5² / 2 = 0.125, and 0.75 gives 1 − 0.5² / 2 = 0.875.
    return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2;
}

}

float TweenEquation::Evaluate(EquationEnum equation, float x) {
    switch (equation) {
        case EquationEnum::Linear:
        case EquationEnum::Custom: return x;
        case EquationEnum::StrongBackEaseOut: return 1 - Back(1 - x, 6);
        default: break;
    }
    if (equation < EquationEnum::Linear) return 0;  // not in the enumeration
    // The other enumerators stand in groups of three, which have the order of EaseDirection.
    const auto direction = EaseDirection((int(equation) - int(EquationEnum::BackEaseIn)) % 3);
    const bool isInOut = direction == EaseDirection::InOut;
    // Subtracting the direction leads to the EaseIn of the group: QuadEaseOut is 20, (20 − 1) % 3
    // = 1 is Out, and 20 − 1 = 19 is QuadEaseIn.
    switch (EquationEnum(int(equation) - int(direction))) {
        case EquationEnum::BackEaseIn:
            return Eased(direction, x, [&](float x) { return Back(x, isInOut ? 2.5949094f : 1.70158f); });
        case EquationEnum::BounceEaseIn: return Eased(direction, x, Bounce);
        case EquationEnum::CircEaseIn: return Eased(direction, x, Circ);
        case EquationEnum::CubicEaseIn: return Eased(direction, x, [](float x) { return x * x * x; });
        case EquationEnum::ElasticEaseIn:
            return Eased(direction, x, [&](float x) { return Elastic(x, isInOut ? 0.45f : 0.3f); });
        case EquationEnum::ExpoEaseIn: return Eased(direction, x, Expo);
        case EquationEnum::QuadEaseIn: return Eased(direction, x, [](float x) { return x * x; });
        case EquationEnum::QuartEaseIn: return Eased(direction, x, [](float x) { return x * x * x * x; });
        case EquationEnum::QuintEaseIn: return Eased(direction, x, [](float x) { return x * x * x * x * x; });
        case EquationEnum::SineEaseIn: return Eased(direction, x, Sine);
        // Numbers above Custom end here.
        default: return 0;
    }
}

}
