// Binders for the position and the size of rectangles.
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/random.h"
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/rect_layout_manager.h"
#include "framework/binders/rect_transform_layout.h"
#include "framework/binders/register.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// Holds two pairs of anchors and writes one of them to the node's own rectangle, depending on the
// state.
class AnchorsStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(
            f, AnchorsStateBinder, _minActive, _maxActive, _minInactive, _maxInactive, _ignoreInactive);
    }

private:
    void OnBind(bool state) override {
        // With _ignoreInactive set, the off state changes nothing: anchors written by an earlier
        // on state stay, and _minInactive and _maxInactive are not used.
        if (!state && _ignoreInactive) return;
        Rect()->anchorMin = state ? _minActive : _minInactive;
        Rect()->anchorMax = state ? _maxActive : _maxInactive;
    }
    Vec2 _minActive, _maxActive, _minInactive, _maxInactive;
    bool _ignoreInactive = false;
};

// Width and height have separate observers, so a new value for one axis leaves the other as it is.
class RectTransformSizeBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, RectTransformSizeBinder, _width, _multipyWidthBy, _height, _multipyHeightBy);
    }

private:
    void OnStarted() override {
        // The observed number is scaled before it is written: a width of 50 with _multipyWidthBy
        // at 2 puts 100 into sizeDelta.x. The default factor of 1 passes it on unchanged.
        _width.Bind<float>(
            [this](float width) { SetAxis(Rect()->sizeDelta, &Vec2::x, width * _multipyWidthBy); });
        _height.Bind<float>(
            [this](float height) { SetAxis(Rect()->sizeDelta, &Vec2::y, height * _multipyHeightBy); });
    }
    ObserverOf<float> _width, _height;
    float _multipyWidthBy = 1, _multipyHeightBy = 1;
};

// Writes one number to every property whose flag is set.
class MultipleRectTransformValuesBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MultipleRectTransformValuesBinder, _dataSource);
        // The flags are described from the same table that OnStarted walks, so one row is enough
        // to make a property both configurable and writable.
        for (auto& [name, flag, set] : Properties) f.Field(name, flag);
    }

private:
    void OnStarted() override {
        _dataSource.Bind<float>([this](float value) {
            // Rows are applied in table order. If two flagged properties affect the same part of
            // the rectangle, the later row has the last word.
            for (auto& [name, flag, set] : Properties) {
                // The flag is read again for each value, so a flag changed at run time counts from
                // the next value on.
                if (this->*flag) set(*Rect(), value);
            }
        });
    }
    ObserverOf<float> _dataSource;
    // A flag works only through its row in Properties. Without one it is neither described nor
    // looked at when a value arrives.
    bool _anchoredPositionX = false, _anchoredPositionY = false, _scaleX = false, _scaleY = false;
    bool _leftMargin = false, _rightMargin = false, _topMargin = false, _bottomMargin = false, _width = false,
         _height = false;
    bool _rotationX = false, _rotationY = false, _rotationZ = false;
    bool _anchorMinX = false, _anchorMaxX = false, _anchorMinY = false, _anchorMaxY = false;

    using Self = MultipleRectTransformValuesBinder;
    // Ties a flag to the function that writes its property. The setter is a plain function
    // pointer, so a lambda with captures does not fit. Inside this class the name Property means
    // this row, not the engine's template of that name.
    struct Property {
        std::string_view name;  // of the flag, in screen files
        bool Self::* flag;
        void (*set)(RectTransform&, float);
    };
    // The range loops above need a known bound, and the definition below takes its size from here.
    // Change the number together with the rows: one row too many does not compile, and one too few
    // leaves an element with null pointers that the loops would use.
    static const Property Properties[17];
};

// Left and bottom margins go to offsetMin, right and top ones to offsetMax. Numbers are written
// without a change of sign, so 10 for _rightMargin sets offsetMax.x to 10.
const MultipleRectTransformValuesBinder::Property MultipleRectTransformValuesBinder::Properties[] = {
    {"_anchoredPositionX", &Self::_anchoredPositionX, Axis<&RectTransform::anchoredPosition, &Vec2::x>},
    {"_anchoredPositionY", &Self::_anchoredPositionY, Axis<&RectTransform::anchoredPosition, &Vec2::y>},
    {"_scaleX", &Self::_scaleX, Axis<&Transform::scale, &Vec3::x>},
    {"_scaleY", &Self::_scaleY, Axis<&Transform::scale, &Vec3::y>},
    {"_leftMargin", &Self::_leftMargin, Axis<&RectTransform::offsetMin, &Vec2::x>},
    {"_rightMargin", &Self::_rightMargin, Axis<&RectTransform::offsetMax, &Vec2::x>},
    {"_topMargin", &Self::_topMargin, Axis<&RectTransform::offsetMax, &Vec2::y>},
    {"_bottomMargin", &Self::_bottomMargin, Axis<&RectTransform::offsetMin, &Vec2::y>},
    {"_width", &Self::_width, Axis<&RectTransform::sizeDelta, &Vec2::x>},
    {"_height", &Self::_height, Axis<&RectTransform::sizeDelta, &Vec2::y>},
    {"_rotationX", &Self::_rotationX, Axis<&Transform::rotation, &Vec3::x>},
    {"_rotationY", &Self::_rotationY, Axis<&Transform::rotation, &Vec3::y>},
    {"_rotationZ", &Self::_rotationZ, Axis<&Transform::rotation, &Vec3::z>},
    {"_anchorMinX", &Self::_anchorMinX, Axis<&RectTransform::anchorMin, &Vec2::x>},
    {"_anchorMaxX", &Self::_anchorMaxX, Axis<&RectTransform::anchorMax, &Vec2::x>},
    {"_anchorMinY", &Self::_anchorMinY, Axis<&RectTransform::anchorMin, &Vec2::y>},
    {"_anchorMaxY", &Self::_anchorMaxY, Axis<&RectTransform::anchorMax, &Vec2::y>}};

// Places its target on a circle. The observed number goes from 0 at the top to 1 after a full turn.
class PositionOnCircleBinder final : public WithTarget<Component, RectTransform> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, PositionOnCircleBinder, _normalizedRange, _radius, _rangeShift, _clockwise, _staticX,
            _staticY);
    }

private:
    void OnStarted() override {
        // This override replaces the one in WithTarget, so the base has to be called explicitly.
        // It comes before the binding because the callback uses _target.
        WithTarget::OnStarted();
        _normalizedRange.Bind<float>([this](float value) {
            if (!_target) return;
            // With no shift, 0.25 gives π/2, where the sine is 1 and the cosine 0: x becomes
            // _radius if _clockwise is set, otherwise −_radius, and y becomes 0. Numbers outside 0
            // to 1 simply go on around, so 1.25 lands where 0.25 does. A _rangeShift of 0.5 makes
            // 0 the bottom.
            float angle = (value + _rangeShift) * 2 * std::numbers::pi_v<float>;
            if (!_staticX) {
                // Only x needs the sign: the cosine is the same for both directions, so turning
                // the other way is a mirror image about the vertical axis.
                SetAxis(
                    _target->anchoredPosition, &Vec2::x, _radius * std::sin(angle) * (_clockwise ? 1 : -1));
            }
            // With _staticX set, this line alone moves the target, up and down between −_radius
            // and _radius.
            if (!_staticY) SetAxis(_target->anchoredPosition, &Vec2::y, _radius * std::cos(angle));
        });
    }
    ObserverOf<float> _normalizedRange;
    float _radius = 1;
    float _rangeShift = 0;  // added to the observed number
    bool _clockwise = false;
    bool _staticX = false, _staticY = false;  // leave this coordinate alone
};

// A new entry also needs its name in ENUM_NAMES and a case in Randomize; without the case, a
// number is drawn but written nowhere.
enum class TransformType : int32_t { X = 0, Y = 1, Scale = 2, ScaleX = 3, ScaleY = 4, RotationZ = 5 };
ENUM_NAMES(TransformType, X, Y, Scale, ScaleX, ScaleY, RotationZ)

class TransformRandomizer final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TransformRandomizer, transformType, min, max, randomizeOnEnable);
        // With randomizeOnEnable off, this named method is the only way the class offers to start
        // Randomize.
        f.Method("Randomize", &TransformRandomizer::Randomize);
    }

private:
    // Runs at every enabling, so a node that is switched off and on again gets a new number.
    void OnEnabled() override {
        if (randomizeOnEnable) Randomize();
    }
    void Randomize() {
        // The number replaces the old value and is not added to it: X with −10 and 10 puts the
        // node between these positions wherever it was before.
        float value = Random::Range(min, max);
        switch (transformType) {
            case TransformType::X: return SetAxis(Place()->position, &Vec3::x, value);
            case TransformType::Y: return SetAxis(Place()->position, &Vec3::y, value);
            // One number serves all three axes, which gives a uniform scale; 0.5 makes each of
            // them 0.5.
            case TransformType::Scale: Place()->scale = Vec3(value, value, value); return;
            case TransformType::ScaleX: return SetAxis(Place()->scale, &Vec3::x, value);
            case TransformType::ScaleY: return SetAxis(Place()->scale, &Vec3::y, value);
            case TransformType::RotationZ: return SetAxis(Place()->rotation, &Vec3::z, value);
        }
    }
    TransformType transformType = TransformType::X;
    float min = 0, max = 1;
    bool randomizeOnEnable = true;
};

// Keeps its node out of the layout of the parent.
class RectTransformLayoutIgnore final : public Component {
private:
    // The parent is looked up only once, at creation. A node without a parent, or whose parent has
    // no RectTransformLayout, is left alone, and a later move to another parent does not register
    // it there.
    void OnCreated() override {
        auto* layout = node->Parent() ? node->Parent()->Get<RectTransformLayout>() : nullptr;
        if (layout) layout->AddToIgnoreList(node);
    }
};

// Keeps its target out of the layout of this node while the state is on.
class RectLayoutIgnoreStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, RectLayoutIgnoreStateBinder, _target);
    }

private:
    void OnBind(bool state) override {
        // The layout is looked up at each change of state and must be on this binder's own node,
        // not on the target's parent. If it or the target is missing, the change has no effect.
        auto* layout = node->Get<RectTransformLayout>();
        if (!_target || !layout) return;
        if (state) {
            layout->AddToIgnoreList(_target.Get());
        } else {
            // There is no check whether this binder added the target itself.
            layout->RemoveFromIgnoreList(_target.Get());
        }
    }
    Weak<Node> _target;
};

}

void RegisterRectBinders() {
    REGISTER_PARTS(AnchorsStateBinder, RectTransformSizeBinder, MultipleRectTransformValuesBinder,
        PositionOnCircleBinder, TransformRandomizer, RectTransformLayoutIgnore, RectLayoutIgnoreStateBinder);
    // This binder and the ones below have no class of their own: a name and a setter describe
    // them. The setter's parameters say which component it works on and what type of value it
    // takes.
    Chooses("RectTransformPivotStateBinder", {"_target", "_active", "_inactive", "_ignoreInactive"},
        [](RectTransform& rect, Vec2 pivot) { rect.pivot = pivot; });
    Chooses("LayoutChildAlignmentStateBinder", {"_target", "_active", "_inactive", "_ignoreInactive"},
        [](LayoutGroup& group, Align alignment) { group.childAlignment = alignment; });
    // The margins use the same offsets as the Properties table above, so keep the two in step.
    // SiblingIndex belongs to the node and not to the rectangle, hence the way through rect.node.
    Selects("MultipleRectTransformStatesBinder", "_target",
        Sets{"AnchoredPositionX", Axis<&RectTransform::anchoredPosition, &Vec2::x>},
        Sets{"AnchoredPositionY", Axis<&RectTransform::anchoredPosition, &Vec2::y>},
        Sets{"RotationZ", Axis<&Transform::rotation, &Vec3::z>},
        Sets{"ScaleX", Axis<&Transform::scale, &Vec3::x>}, Sets{"ScaleY", Axis<&Transform::scale, &Vec3::y>},
        Sets{"ScaleZ", Axis<&Transform::scale, &Vec3::z>},
        Sets{"PivotX", [](RectTransform& rect, XPivotArgs x) { PivotX(rect, x); }},
        Sets{"PivotY", [](RectTransform& rect, YPivotArgs y) { PivotY(rect, y); }},
        Sets{"AnchorMinX", Axis<&RectTransform::anchorMin, &Vec2::x>},
        Sets{"AnchorMinY", Axis<&RectTransform::anchorMin, &Vec2::y>},
        Sets{"AnchorMaxX", Axis<&RectTransform::anchorMax, &Vec2::x>},
        Sets{"AnchorMaxY", Axis<&RectTransform::anchorMax, &Vec2::y>},
        Sets{"Width", Axis<&RectTransform::sizeDelta, &Vec2::x>},
        Sets{"Height", Axis<&RectTransform::sizeDelta, &Vec2::y>},
        Sets{"LeftMargin", Axis<&RectTransform::offsetMin, &Vec2::x>},
        Sets{"RightMargin", Axis<&RectTransform::offsetMax, &Vec2::x>},
        Sets{"TopMargin", Axis<&RectTransform::offsetMax, &Vec2::y>},
        Sets{"BottomMargin", Axis<&RectTransform::offsetMin, &Vec2::y>},
        Sets{"SiblingIndex", [](RectTransform& rect, int index) { rect.node.SetSiblingIndex(index); }});
    // Registered apart from the previous one because these setters work on a RectTransformLayout
    // instead of a RectTransform.
    Selects("MultiRectTransformLayoutStatesBinder", "_target",
        Sets{"SpacingHorizontal",
            [](RectTransformLayout& layout, float space) { layout.SpacingHorizontal = space; }},
        Sets{"SpacingVertical",
            [](RectTransformLayout& layout, float space) { layout.SpacingVertical = space; }},
        Sets{"ExtraPaddingStart",
            [](RectTransformLayout& layout, float space) { layout.ExtraPaddingStart = space; }},
        Sets{"ExtraPaddingEnd",
            [](RectTransformLayout& layout, float space) { layout.ExtraPaddingEnd = space; }});
}

}
