#include "framework/binders/tweener_sequence.h"

#include "base/numbers.h"
#include "engine/parts.h"

namespace Harbix {

float TweenTypeValue::GetNumberValue() const {
    auto& source = numberObserver;
    if (!useObserver || !source.HasObservable()) return value;
    if (source.IsValue<float>()) return source.GetValue<float>();
    if (source.IsValue<Text>()) return ParseNumber<float>(source.GetValue<Text>()).value_or(0);
    if (source.IsValue<std::optional<int>>()) return float(source.GetValue<std::optional<int>>().value_or(0));
    return float(source.GetValue<int>()) + float(source.GetValue<int64_t>()) + float(source.GetValue<uint32_t>());  // 0 for all types but its own
}

bool TweenTypeValue::GetBoolValue() const {
    return (useObserver && numberObserver.HasObservable() ? numberObserver.GetValue<float>() : value) != 0;
}
Color TweenTypeValue::GetColorValue() const {
    return useObserver && colorObserver.HasObservable() ? colorObserver.GetValue<Color>() : color;
}
Transform* TweenTypeValue::GetTransformValue() const {
    return (useObserver && transformObserver.HasObservable() ? transformObserver.GetValue<Weak<Transform>>() : transform).Get();
}
ParabolaMovementData TweenTypeValue::GetParabolaValue() const {
    return useObserver && parabolaObserver.HasObservable() ? parabolaObserver.GetValue<ParabolaMovementData>() : parabola;
}

// ---- In files ----

void ParabolaMovementData::Describe(PartFields& f) {
    f.Field("FinalTransform", &ParabolaMovementData::FinalTransform);
    f.Field("FinalPosition", &ParabolaMovementData::FinalPosition);
    f.Field("Rotation", &ParabolaMovementData::Rotation);
}
void TweenTypeValue::Describe(PartFields& f) {
    f.Field("type", &TweenTypeValue::type);
    f.Field("value", &TweenTypeValue::value);
    f.Field("color", &TweenTypeValue::color);
    f.Field("transform", &TweenTypeValue::transform);
    f.Field("parabola", &TweenTypeValue::parabola);
    f.Field("useObserver", &TweenTypeValue::useObserver);
    f.Field("colorObserver", &TweenTypeValue::colorObserver);
    f.Field("numberObserver", &TweenTypeValue::numberObserver);
    f.Field("transformObserver", &TweenTypeValue::transformObserver);
    f.Field("parabolaObserver", &TweenTypeValue::parabolaObserver);
}
void TweenerSequence::Describe(PartFields& f) {
    f.Field("name", &TweenerSequence::name);
    f.Field("equation", &TweenerSequence::equation);
    f.Field("curve", &TweenerSequence::curve);
    f.Field("duration", &TweenerSequence::duration);
    f.Field("useDurationObserver", &TweenerSequence::useDurationObserver);
    f.Field("durationObserver", &TweenerSequence::durationObserver);
    f.Field("delay", &TweenerSequence::delay);
    f.Field("useDelayObserver", &TweenerSequence::useDelayObserver);
    f.Field("delayObserver", &TweenerSequence::delayObserver);
    f.Field("tweenTypeValues", &TweenerSequence::tweenTypeValues);
    f.Field("onCompleteObserver", &TweenerSequence::onCompleteObserver);
}
void TweenerSO::Describe(PartFields& f) { f.Field("_tweenerSequences", &TweenerSO::_tweenerSequences); }

}
