// What screen files say of tweens: which properties move, where to, how long it takes.
#pragma once
#include "engine/asset.h"
#include "engine/gradient.h"
#include "engine/node.h"
#include "framework/binders/tween_equation.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

// What a tween moves. Most go from where they are to a number; From: from the number back to where they are.
enum class TweenType : int32_t {
    MoveToX = 0,
    MoveToY = 1,
    RotateToZ = 2,
    ScaleTo = 3,
    ScaleToX = 4,
    ScaleToY = 5,
    ColorTo = 6,          // of the ColorMultiplier
    TransformTo = 7,      // place, turn and size of another node
    MoveToTransform = 8,
    MoveFromX = 9,
    MoveFromY = 10,
    ScaleFrom = 11,
    MoveLeftEdge = 12,
    MoveRightEdge = 13,
    MoveTopEdge = 14,
    MoveBottomEdge = 15,  // from their anchors
    ScaleSizeWidth = 16,
    ScaleSizeHeight = 17,
    MoveAnchoredX = 18,
    MoveAnchoredY = 19,
    ColorFrom = 20,
    MoveToWorldTransform = 21,
    MoveToWorldX = 22,
    MoveToWorldY = 23,
    MoveToWorldZ = 24,
    RotateToY = 25,
    CanvasGroupAlpha = 26,
    MoveAnchorMinX = 27,
    MoveAnchorMaxX = 28,
    MoveAnchorMinY = 29,
    MoveAnchorMaxY = 30,
    FillAmountTo = 31,
    RotateToX = 32,
    NumberToText = 33,    // the number that the node's label shows
    ScaleFromY = 34,
    BrightnessTo = 35,
    ImageColorTo = 36,
    ScaleToZ = 37,
    // the size of the outermost node or the parent, and so much more
    RootHeight = 38,
    RootWidth = 39,
    ParentHeight = 40,
    ParentWidth = 41,
    // at once: 0 is off
    CanvasGroupInteractive = 42,
    ScrollRectVertical = 43,
    ScrollRectHorizontal = 44,
    BehaviourEnabled = 45,
    PivotX = 46,
    PivotY = 47,
    RoundedCornerRadius = 48,
    SliderPercent = 49,
    NumberToNumberStringFormat = 50,  // the number that the node's IShowsNumber shows
    ParabolaMovement = 51,
    MaterialColorTo = 52,
    MoveToZ = 53,
};
ENUM_NAMES(TweenType, MoveToX, MoveToY, RotateToZ, ScaleTo, ScaleToX, ScaleToY, ColorTo, TransformTo,
    MoveToTransform, MoveFromX, MoveFromY, ScaleFrom, MoveLeftEdge, MoveRightEdge, MoveTopEdge,
    MoveBottomEdge, ScaleSizeWidth, ScaleSizeHeight, MoveAnchoredX, MoveAnchoredY, ColorFrom,
    MoveToWorldTransform, MoveToWorldX, MoveToWorldY, MoveToWorldZ, RotateToY, CanvasGroupAlpha,
    MoveAnchorMinX, MoveAnchorMaxX, MoveAnchorMinY, MoveAnchorMaxY, FillAmountTo, RotateToX, NumberToText,
    ScaleFromY, BrightnessTo, ImageColorTo, ScaleToZ, RootHeight, RootWidth, ParentHeight, ParentWidth,
    CanvasGroupInteractive, ScrollRectVertical, ScrollRectHorizontal, BehaviourEnabled, PivotX, PivotY,
    RoundedCornerRadius, SliderPercent, NumberToNumberStringFormat, ParabolaMovement, MaterialColorTo,
    MoveToZ)

// A way in a bow.
struct ParabolaMovementData {
    Weak<Transform> FinalTransform;  // none: FinalPosition counts, a place in the world
    Vec3 FinalPosition;
    Vec3 Rotation;  // about which it bows, and how far: at right angles to the way

    Vec3 GetFinalPosition() const { return FinalTransform ? FinalTransform->WorldPosition() : FinalPosition; }
    static void Describe(PartFields& f);
};

// One property and its end. With `useObserver`, a view model's field gives the end.
struct TweenTypeValue {
    TweenType type = TweenType::MoveToX;
    float value = 0;
    Color color;
    Weak<Transform> transform;
    ParabolaMovementData parabola;
    bool useObserver = false;
    ObserverOf<Color> colorObserver;
    ObserverOf<float, int, int64_t, uint32_t, std::optional<int>, Text> numberObserver;
    ObserverOf<Weak<Transform>> transformObserver;
    ObserverOf<ParabolaMovementData> parabolaObserver;

    float GetNumberValue() const;  // of any number, or a text that is one
    bool GetBoolValue() const;
    Color GetColorValue() const;
    Transform* GetTransformValue() const;
    ParabolaMovementData GetParabolaValue() const;
    static void Describe(PartFields& f);
};

struct TweenerSequence {
    Text name;
    EquationEnum equation = EquationEnum::SineEaseOut;
    Curve curve;  // for Custom
    float duration = 0, delay = 0;
    bool useDurationObserver = false, useDelayObserver = false;
    ObserverOf<float> durationObserver, delayObserver;
    std::vector<TweenTypeValue> tweenTypeValues;
    ActionObserver onCompleteObserver;

    float Duration() const {
        return useDurationObserver && durationObserver.HasObservable() ? durationObserver.GetValue<float>()
                                                                       : duration;
    }
    float Delay() const {
        return useDelayObserver && delayObserver.HasObservable() ? delayObserver.GetValue<float>() : delay;
    }
    static void Describe(PartFields& f);
};

// Sequences that several screens use.
struct TweenerSO final : Asset {
    std::vector<TweenerSequence> _tweenerSequences;
    static void Describe(PartFields& f);
};

}
