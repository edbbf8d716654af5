// Describes tweens as screen files contain them: which properties change, to which values, and how long it
// takes.
#pragma once
#include "engine/asset.h"
#include "engine/gradient.h"
#include "engine/node.h"
#include "framework/binders/tween_equation.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

// What a tween changes. Most types go from the current value to a given number. The types with "From" in
// their names start at the given number and return to the current value.
enum class TweenType : int32_t {
    MoveToX = 0,
    MoveToY = 1,
    RotateToZ = 2,
    ScaleTo = 3,
    ScaleToX = 4,
    ScaleToY = 5,
    ColorTo = 6,      // the colour of the node's ColorMultiplier
    TransformTo = 7,  // to the position, rotation and scale of another node
    MoveToTransform = 8,
    MoveFromX = 9,
    MoveFromY = 10,
    ScaleFrom = 11,
    // The next four: the distance of an edge from its anchor.
    MoveLeftEdge = 12,
    MoveRightEdge = 13,
    MoveTopEdge = 14,
    MoveBottomEdge = 15,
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
    NumberToText = 33,  // the number in the node's Label
    ScaleFromY = 34,
    BrightnessTo = 35,
    ImageColorTo = 36,
    ScaleToZ = 37,
    // The next four: to the size of the outermost node or the parent, plus the given number.
    RootHeight = 38,
    RootWidth = 39,
    ParentHeight = 40,
    ParentWidth = 41,
    // The next four are switched when the tween starts: 0 is off, any other number is on.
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

// A movement along a curve.
struct ParabolaMovementData {
    // The end of the movement, in world coordinates: the position of FinalTransform, or FinalPosition if
    // there is no FinalTransform.
    Weak<Transform> FinalTransform;
    Vec3 FinalPosition;
    // The axis about which the path curves, at right angles to the straight line. Its length is how far the
    // middle of the path lies from that line.
    Vec3 Rotation;

    Vec3 GetFinalPosition() const { return FinalTransform ? FinalTransform->WorldPosition() : FinalPosition; }
    static void Describe(PartFields& f);
};

// One property and its target value. With `useObserver`, a field of a view model gives the target value.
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

    // The observed value may be a number of any type, or a Text that contains one.
    float GetNumberValue() const;
    bool GetBoolValue() const;
    Color GetColorValue() const;
    Transform* GetTransformValue() const;
    ParabolaMovementData GetParabolaValue() const;
    static void Describe(PartFields& f);
};

// Properties that change at the same time, and their timing.
struct TweenerSequence {
    Text name;
    EquationEnum equation = EquationEnum::SineEaseOut;
    Curve curve;  // used if the equation is Custom
    float duration = 0, delay = 0;  // seconds
    bool useDurationObserver = false, useDelayObserver = false;
    ObserverOf<float> durationObserver, delayObserver;
    std::vector<TweenTypeValue> tweenTypeValues;
    ActionObserver onCompleteObserver;

    float Duration() const { return useDurationObserver ? durationObserver.GetValueOr(duration) : duration; }
    float Delay() const { return useDelayObserver ? delayObserver.GetValueOr(delay) : delay; }
    static void Describe(PartFields& f);
};

// Sequences in a file of their own, which several screens can use.
struct TweenerSO final : Asset {
    std::vector<TweenerSequence> _tweenerSequences;
    static void Describe(PartFields& f);
};

}
