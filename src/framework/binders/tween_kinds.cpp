// The properties that tweens can change, and how.
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/scroll_rect.h"
#include "engine/slider.h"
#include "engine/renderer.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/rounded_corners_image.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// ---- Numbers ----

// A number that a tween can change.
struct NumberProperty {
    TweenType type;
    // `get` and `set` are plain function pointers that find the component through the node on each
    // call. A step can thus keep `set` without holding on to a component that may be removed.
    float (*get)(Node&);
    void (*set)(Node&, float);
    bool needsRect = false;  // only nodes with a RectTransform have it
};

// Returns the object that has the property: the node's transform, or a component, which is added if it is
// missing.
template <class C, class V>
C& GetOrAddOwner(Node& node, Property<V> C::*) {
    // C follows from the type of the member pointer, which names the class that declares the
    // property: &RectTransform::sizeDelta gives RectTransform.
    if constexpr (std::same_as<C, Transform>) {
        return node.Place();
    } else if constexpr (std::same_as<C, RectTransform>) {
        // Rect() is null for nodes without a RectTransform. FindNumberProperty() turns those away
        // by `needsRect`, so `get` and `set` must not be called without that check.
        return *node.Rect();
    } else {
        return node.GetOrAdd<C>();
    }
}

template <class C, class V>
constexpr bool NeedsRect(Property<V> C::*) {
    return std::same_as<C, RectTransform>;
}

// The whole property, which is a single number.
template <auto property>
NumberProperty WholeProperty(TweenType type) {
    // The property is a template argument, so the lambdas capture nothing and convert to function
    // pointers. `-> float` is needed because the deduced return type would be the Property itself.
    return {type, [](Node& node) -> float { return GetOrAddOwner(node, property).*property; },
        [](Node& node, float value) { GetOrAddOwner(node, property).*property = value; },
        NeedsRect(property)};
}

// One axis of a vector.
template <auto property, auto axis>
NumberProperty AxisProperty(TweenType type) {
    return {type, [](Node& node) { return (*(GetOrAddOwner(node, property).*property)).*axis; },
        [](Node& node, float value) { SetAxis(GetOrAddOwner(node, property).*property, axis, value); },
        NeedsRect(property)};
}

// The angle is given between −180° and 180°, so that tweens turn the short way.
template <auto axis>
NumberProperty AngleProperty(TweenType type) {
    auto angle = AxisProperty<&Transform::rotation, axis>(type);
    // The remainder refers to the nearest multiple of 360: 350° is read as −10°, so a tween to 0
    // turns by 10° instead of 350°. Only reading is affected.
    angle.get = [](Node& node) { return std::remainder((*node.Place().rotation).*axis, 360.f); };
    return angle;
}

// One axis of the position in the world.
template <auto axis>
NumberProperty WorldPositionProperty(TweenType type) {
    return {type, [](Node& node) { return node.Place().WorldPosition().*axis; },
        [](Node& node, float value) {
            // The other two axes are read anew in each step, so tweens of different axes can run
            // side by side.
            Vec3 position = node.Place().WorldPosition();
            position.*axis = value;
            node.Place().SetWorldPosition(position);
        }};
}

// If the label is empty, it shows 0 from the beginning of the tween.
float ReadLabelNumber(Node& node) {
    auto& label = node.GetOrAdd<Label>();
    if (label.text->Empty()) label.text = "0";
    std::string text = label.text->Str();
    // WriteLabelNumber() groups the digits, so "1,500" has to become "1500" again. Text that isn't
    // a number counts as 0.
    std::erase(text, ',');
    return float(Culture::Current().ParseNumber(text).value_or(0));
}
void WriteLabelNumber(Node& node, float value) {
    // The label shows whole numbers all the way. A plain cast of a float outside the range of
    // int64_t would be undefined.
    node.GetOrAdd<Label>().text = Text(Culture::Current().FormatNumber(SaturatedInt<int64_t>(value), "N0"));
}

// Null if the tween doesn't change a number, or if the node has no such property.
const NumberProperty* FindNumberProperty(TweenType type, Node& node) {
    // Built at the first call and then kept, so the returned pointers stay valid.
    static const NumberProperty properties[] = {
        AxisProperty<&Transform::position, &Vec3::x>(TweenType::MoveToX),
        AxisProperty<&Transform::position, &Vec3::y>(TweenType::MoveToY),
        AxisProperty<&Transform::position, &Vec3::z>(TweenType::MoveToZ),
        WorldPositionProperty<&Vec3::x>(TweenType::MoveToWorldX),
        WorldPositionProperty<&Vec3::y>(TweenType::MoveToWorldY),
        WorldPositionProperty<&Vec3::z>(TweenType::MoveToWorldZ),
        AngleProperty<&Vec3::x>(TweenType::RotateToX),
        AngleProperty<&Vec3::y>(TweenType::RotateToY),
        AngleProperty<&Vec3::z>(TweenType::RotateToZ),
        {TweenType::ScaleTo, [](Node& node) { return node.Place().scale->x; },
            [](Node& node, float size) { node.Place().scale = Vec3(size, size, size); }},
        AxisProperty<&Transform::scale, &Vec3::x>(TweenType::ScaleToX),
        AxisProperty<&Transform::scale, &Vec3::y>(TweenType::ScaleToY),
        AxisProperty<&Transform::scale, &Vec3::z>(TweenType::ScaleToZ),

        AxisProperty<&RectTransform::offsetMin, &Vec2::x>(TweenType::MoveLeftEdge),
        AxisProperty<&RectTransform::offsetMax, &Vec2::x>(TweenType::MoveRightEdge),
        AxisProperty<&RectTransform::offsetMax, &Vec2::y>(TweenType::MoveTopEdge),
        AxisProperty<&RectTransform::offsetMin, &Vec2::y>(TweenType::MoveBottomEdge),
        AxisProperty<&RectTransform::sizeDelta, &Vec2::x>(TweenType::ScaleSizeWidth),
        AxisProperty<&RectTransform::sizeDelta, &Vec2::y>(TweenType::ScaleSizeHeight),
        AxisProperty<&RectTransform::anchoredPosition, &Vec2::x>(TweenType::MoveAnchoredX),
        AxisProperty<&RectTransform::anchoredPosition, &Vec2::y>(TweenType::MoveAnchoredY),
        AxisProperty<&RectTransform::anchorMin, &Vec2::x>(TweenType::MoveAnchorMinX),
        AxisProperty<&RectTransform::anchorMax, &Vec2::x>(TweenType::MoveAnchorMaxX),
        AxisProperty<&RectTransform::anchorMin, &Vec2::y>(TweenType::MoveAnchorMinY),
        AxisProperty<&RectTransform::anchorMax, &Vec2::y>(TweenType::MoveAnchorMaxY),
        AxisProperty<&RectTransform::pivot, &Vec2::x>(TweenType::PivotX),
        AxisProperty<&RectTransform::pivot, &Vec2::y>(TweenType::PivotY),

        WholeProperty<&CanvasGroup::alpha>(TweenType::CanvasGroupAlpha),
        WholeProperty<&Image::fillAmount>(TweenType::FillAmountTo),
        WholeProperty<&Slider::value>(TweenType::SliderPercent),
        WholeProperty<&RoundedCornersImage::AngleSize>(TweenType::RoundedCornerRadius),
        AxisProperty<&ColorMultiplier::hsv, &Vec3::z>(TweenType::BrightnessTo),
        {TweenType::NumberToText, ReadLabelNumber, WriteLabelNumber},
    };
    auto* property = std::ranges::find(properties, type, &NumberProperty::type);
    const bool isMissing = property == std::end(properties) || (property->needsRect && !node.Rect());
    return isMissing ? nullptr : property;
}

// At the end, returns exactly `end`, without a rounding error.
template <class T>
T LerpExactly(const T& begin, const T& end, float part) {
    return part == 1 ? end : Lerp(begin, end, part);
}

// A node without a rectangle counts as large as the screen.
Vec2 SizeOf(Transform* place) {
    auto* rect = place ? place->AsRect() : nullptr;
    // Null is treated in the same way, which covers a node without a parent.
    return rect ? rect->Size() : Canvas::MinSize;
}

// The order matters: exchanging a and b reverses the result, and with it the side to which
// ParabolaMove() bends.
Vec3 CrossProduct(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}

// `set` may use this tweener and its node, which outlive the step. Other components may be removed earlier,
// so it needs a Weak for them.
template <class T, class Set>
Tweener& Tweener::Move(T begin, T end, Set set) {
    // This only stores the step. `begin` is fixed when the tween is set up, so a change made to
    // the property before the first step is overwritten.
    _steps.push_back([begin, end, set](float percentage) { set(LerpExactly(begin, end, percentage)); });
    return *this;
}

Tweener& Tweener::To(TweenType property, float value) {
    auto* number = FindNumberProperty(property, *node);
    // An unknown property adds no step, and the chain of calls goes on.
    if (!number) return *this;
    return Move(number->get(*node), value, [node = node, set = number->set](float now) { set(*node, now); });
}

Tweener& Tweener::From(TweenType property, float value) {
    auto* number = FindNumberProperty(property, *node);
    if (!number) return *this;
    // The original must be read before the jump, and To() must come after it, because To() begins
    // at the present value. With x at 10, From(TweenType::MoveToX, 0) puts the node at 0 at once
    // and tweens it back to 10.
    const float original = number->get(*node);
    number->set(*node, value);
    return To(property, original);
}

// ---- Colours ----

Tweener& Tweener::ColorTo(Color color) {
    auto& multiplier = node->GetOrAdd<ColorMultiplier>();
    return Move(*multiplier.color, color, [multiplier = Weak(&multiplier)](Color now) {
        if (multiplier) multiplier->color = now;
    });
}

Tweener& Tweener::ColorFrom(Color color) {
    auto& multiplier = node->GetOrAdd<ColorMultiplier>();
    Color original = multiplier.color;
    // Must happen before ColorTo(), which begins at the present colour.
    multiplier.color = color;
    return ColorTo(original);
}

Tweener& Tweener::ImageColorTo(Color color) {
    auto* graphic = node->Get<Graphic>();
    // Unlike ColorTo(), this doesn't add a missing component.
    if (!graphic) return *this;
    return Move(*graphic->color, color, [graphic = Weak(graphic)](Color now) {
        if (graphic) graphic->color = now;
    });
}

// ---- Places ----

Tweener& Tweener::StartToEnd(Vec3 start, Vec3 end) {
    // Leaves the node alone and puts the moving value into `_value`.
    return Move(start, end, [this](Vec3 now) { _value = now; });
}

Tweener& Tweener::TransformTo(const Transform& other) {
    // The scale along z isn't tweened.
    return MoveTo(other.position).RotateTo(other.rotation).ScaleToX(other.scale->x).ScaleToY(other.scale->y);
}

Tweener& Tweener::ParabolaMove(const ParabolaMovementData& movement) {
    Vec3 begin = Place()->WorldPosition();
    Vec3 end = movement.GetFinalPosition();
    Vec3 distance = begin - end;
    float length = distance.Length();
    // Without this test a way of no length would lead to a division by 0. The zero vector also
    // makes the bend 0.
    Vec3 direction = length > 0.00001f ? distance / length : Vec3();
    // The factor 4 is there because p - p * p is 1/4 in the middle of the way.
    Vec3 bend = CrossProduct(direction, movement.Rotation) * 4;
    _steps.push_back([place = Place(), begin, end, bend](float p) {
        // At 0.5 the node is off the straight line by the whole cross product, since 4 * 0.25 = 1;
        // at 0 and 1 it is on the line. Equations that leave the range from 0 to 1 don't carry the
        // straight part beyond its ends, but they reverse the bend: 1.1 gives 1.1 − 1.21 = −0.11.
        place->SetWorldPosition(LerpExactly(begin, end, std::clamp(p, 0.f, 1.f)) + bend * (p - p * p));
    });
    return *this;
}

// ---- Tweens from screen files ----

void Tweener::SetTweenType(const TweenTypeValue& entry) {
    // A lambda, so that the number is read only in the cases that use it.
    auto number = [&] { return entry.GetNumberValue(); };
    auto parentSize = [&] { return SizeOf(node->Parent() ? &node->Parent()->Place() : nullptr); };
    auto withTransform = [&](auto call) {
        if (auto* other = entry.GetTransformValue()) call(*other);
    };
    // Takes effect during the setup and adds no step. Without a ScrollRect nothing happens.
    auto switchScrolling = [&](Property<bool> ScrollRect::* axis) {
        auto* scroll = node->Get<ScrollRect>();
        if (!scroll) return;
        scroll->*axis = entry.GetBoolValue();
        scroll->Stop();
    };
    switch (entry.type) {
        // The From types jump to their number now and tween back to where the node was.
        case TweenType::MoveFromX: From(TweenType::MoveToX, number()); break;
        case TweenType::MoveFromY: From(TweenType::MoveToY, number()); break;
        case TweenType::ScaleFrom: From(TweenType::ScaleTo, number()); break;
        case TweenType::ScaleFromY: From(TweenType::ScaleToY, number()); break;

        // The number is added to the size: a root that is 1000 wide and a number of −40 give 960.
        // The size is read once, here, and not followed later.
        case TweenType::RootWidth: ScaleSizeWidth(SizeOf(&Place()->Root()).x + number()); break;
        case TweenType::RootHeight: ScaleSizeHeight(SizeOf(&Place()->Root()).y + number()); break;
        case TweenType::ParentWidth: ScaleSizeWidth(parentSize().x + number()); break;
        case TweenType::ParentHeight: ScaleSizeHeight(parentSize().y + number()); break;

        case TweenType::ColorTo: ColorTo(entry.GetColorValue()); break;
        case TweenType::ColorFrom: ColorFrom(entry.GetColorValue()); break;
        case TweenType::ImageColorTo: ImageColorTo(entry.GetColorValue()); break;
        case TweenType::MaterialColorTo:
            // Both the renderer and its material can be missing, and then no step is added.
            if (auto* renderer = node->Get<Renderer>(); renderer && *renderer->material) {
                auto& material = *renderer->material;
                // The step has its own copy of the handle, so it goes on with this material even
                // if the renderer gets another one.
                Move(material->MainColor(), entry.GetColorValue(),
                    [material](Color now) { material->SetMainColor(now); });
            }
            break;

        case TweenType::TransformTo: withTransform([&](auto& other) { TransformTo(other); }); break;
        case TweenType::MoveToTransform: withTransform([&](auto& other) { MoveToTransform(other); }); break;
        case TweenType::MoveToWorldTransform:
            withTransform([&](auto& other) { MoveToWorld(other.WorldPosition()); });
            break;
        case TweenType::ParabolaMovement: ParabolaMove(entry.GetParabolaValue()); break;

        case TweenType::ScrollRectVertical: switchScrolling(&ScrollRect::vertical); break;
        case TweenType::ScrollRectHorizontal: switchScrolling(&ScrollRect::horizontal); break;
        case TweenType::CanvasGroupInteractive:
            if (auto* group = node->Get<CanvasGroup>()) {
                // Both change together and at once, without a step.
                group->interactable = group->blocksRaycasts = entry.GetBoolValue();
            }
            break;
        // Applies to the first component in the node's list, whatever its type.
        case TweenType::BehaviourEnabled: node->Components().front()->enabled = entry.GetBoolValue(); break;

        case TweenType::NumberToNumberStringFormat:
            if (auto* display = node->Get<IShowsNumber>()) {
                Move(display->ShownNumber(), number(),
                    [node = node](float now) { node->Get<IShowsNumber>()->ShowNumber(now); });
            } else {
                // A missing ScrollRect or CanvasGroup is passed over in silence, but this case is
                // logged.
                Log::Warn("A tween has no number to show", {{"game_object", node->Path()}});
            }
            break;

        // Serves the types in the table of FindNumberProperty(), such as MoveToX. To() ignores a
        // type that it doesn't find there.
        default: To(entry.type, number());
    }
}

Tweener::Steps Tweener::CreateSteps(const TweenTypeValue& entry) {
    // SetTweenType() appends to `_steps`, so the list is emptied for the call and put back
    // afterwards. The caller gets only the new steps, and none for entries that act at once, such
    // as ScrollRectVertical.
    Steps previousSteps = std::exchange(_steps, {});
    SetTweenType(entry);
    return std::exchange(_steps, std::move(previousSteps));
}

}
