/*
 * Finds the target values of sequence entries, and names the fields that files can set. With
 * useObserver, each getter prefers the observed value, and falls back to the one from the file if
 * there is none. The observer is asked in each call, so a sequence that is started again picks up
 * the view model's current values.
 */
#include "framework/binders/tweener_sequence.h"

#include "base/numbers.h"
#include "engine/parts.h"

namespace Harbix {

// Whole numbers beyond 16,777,216 may be rounded to fit a float: 16,777,217 becomes 16,777,216,
// for example.
float TweenTypeValue::GetNumberValue() const {
    auto& source = numberObserver;
    if (!useObserver || !source.HasObservable()) return value;
    if (source.IsValue<float>()) return source.GetValue<float>();
    // A Text that isn't a number counts as 0.
    if (source.IsValue<Text>()) return ParseNumber<float>(source.GetValue<Text>()).value_or(0);
    if (source.IsValue<std::optional<int>>()) return float(source.GetValue<std::optional<int>>().value_or(0));
    // GetValue returns 0 for every type but the observable's own.
    return float(source.GetValue<int>()) + float(source.GetValue<int64_t>()) +
        float(source.GetValue<uint32_t>());
}

bool TweenTypeValue::GetBoolValue() const {
    return GetNumberValue() != 0;
}
Color TweenTypeValue::GetColorValue() const {
    return useObserver ? colorObserver.GetValueOr(color) : color;
}
Transform* TweenTypeValue::GetTransformValue() const {
    const Weak<Transform> target = useObserver ? transformObserver.GetValueOr(transform) : transform;
    return target.Get();
}
ParabolaMovementData TweenTypeValue::GetParabolaValue() const {
    return useObserver ? parabolaObserver.GetValueOr(parabola) : parabola;
}

// ---- In files ----

void ParabolaMovementData::Describe(PartFields& f) {
    PART_FIELDS(f, ParabolaMovementData, FinalTransform, FinalPosition, Rotation);
}
void TweenTypeValue::Describe(PartFields& f) {
    // Type and value come first, in the order in which files list them, as in ["MoveToX", 10].
    PART_FIELDS(f, TweenTypeValue, type, value, color, transform, parabola, useObserver, colorObserver,
        numberObserver, transformObserver, parabolaObserver);
}
void TweenerSequence::Describe(PartFields& f) {
    PART_FIELDS(f, TweenerSequence, name, equation, curve, duration, useDurationObserver, durationObserver,
        delay, useDelayObserver, delayObserver, tweenTypeValues, onCompleteObserver);
}
void TweenerSO::Describe(PartFields& f) {
    PART_FIELDS(f, TweenerSO, _tweenerSequences);
}

}
