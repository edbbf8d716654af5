// Components that fit rectangles to the screen, its safe area or other rectangles.
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "engine/scroll_rect.h"
#include "framework/binders/register.h"
#include "framework/binders/screen_follower.h"
#include "framework/binders/screen_resize.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// ---- The screen ----

// Extends its node from the edges of the safe area to the edges of the screen.
class RectTransformSafeAreaScreenResize final : public ScreenFollower {
public:
    enum class StretchType : int32_t {
        VERTICAL = 0,
        HORIZONTAL = 1,
        FULL = 2,
        BOTTOM = 3,
        TOP = 4,
        LEFT = 5,
        RIGHT = 6,
        VERTICAL_REVERSE = 7
    };

    static void Describe(PartFields& f);

private:
    // The offsets are overwritten rather than added to, so repeated calls don't add up. An edge
    // that the chosen type doesn't name keeps the offset it has.
    void OnResize(const IDisplayService& display) override {
        using enum StretchType;
        auto safe = display.SafeArea();
        auto isOneOf = [this](std::initializer_list<StretchType> types) {
            return std::ranges::find(types, _strechType) != types.end();
        };
        // VERTICAL_REVERSE moves the edges in instead of out.
        const float direction = _strechType == VERTICAL_REVERSE ? -1 : 1;
        // With a top margin of 40, TOP sets offsetMax.y to 40 and puts the upper edge 40 units
        // above its anchor. VERTICAL_REVERSE sets it to -40, which is as far below.
        if (isOneOf({VERTICAL, FULL, TOP, VERTICAL_REVERSE})) {
            SetAxis(Rect()->offsetMax, &Vec2::y, safe.TopMargin * direction);
        }
        if (isOneOf({VERTICAL, FULL, BOTTOM, VERTICAL_REVERSE})) {
            // offsetMin belongs to the lower left corner, where outwards is negative. That is why
            // the sign is the opposite of the one for the upper edge.
            SetAxis(Rect()->offsetMin, &Vec2::y, -safe.BottomMargin * direction);
        }
        // No direction is needed from here on, because VERTICAL_REVERSE changes nothing on the
        // horizontal axis.
        if (isOneOf({HORIZONTAL, FULL, LEFT})) SetAxis(Rect()->offsetMin, &Vec2::x, -safe.LeftMargin);
        if (isOneOf({HORIZONTAL, FULL, RIGHT})) SetAxis(Rect()->offsetMax, &Vec2::x, safe.RightMargin);
    }
    StretchType _strechType = StretchType::VERTICAL;
};
ENUM_NAMES(RectTransformSafeAreaScreenResize::StretchType, VERTICAL, HORIZONTAL, FULL, BOTTOM, TOP, LEFT,
    RIGHT, VERTICAL_REVERSE)
void RectTransformSafeAreaScreenResize::Describe(PartFields& f) {
    PART_FIELDS(f, RectTransformSafeAreaScreenResize, _strechType);
}

// ---- Other rectangles ----

// Scales its node so that it fits into the parent.
class UIModifyScaleToFitParent final : public Component {
public:
    enum class AspectRatioType : int32_t {
        Unconstraint = 0,
        MinimumSize = 1,
        MaximumSize = 2,
        YConstraintToX = 3,
        XConstraintToY = 4
    };

    static void Describe(PartFields& f);

private:
    void OnEnabled() override { UpdateRect(); }
    void OnRectChanged() override { UpdateRect(); }
    // Compares sizes in each frame, so that a change of the parent is noticed even if the node's
    // own rectangle stays the same.
    void OnLateTick() override {
        if (ParentSize() != _lastParentSize) UpdateRect();
    }
    // Gives a zero size if there is no parent or the parent has no rectangle. With a _padding of 0
    // or more, UpdateRect then ends up at _defaultScale.
    Vec2 ParentSize() const {
        auto* parent = node->Parent() ? node->Parent()->Rect() : nullptr;
        return parent ? parent->Size() : Vec2();
    }
    // Works out a scale for each axis, fills in missing ones, applies the aspect rule and last the
    // upper limit. For a parent of 400 x 300, a node of 200 x 100 and no padding, the axes start
    // at 2 and 3. MinimumSize makes both 2 and MaximumSize makes both 3, but while
    // _scaleWhenLarger is set with a _defaultScale of 1, either result is cut to 1.
    void UpdateRect() {
        _lastParentSize = ParentSize();
        // _padding is the total for both sides of an axis: (400 - 20) / 200 gives 1.9. The result
        // 0 means that there is no usable scale, and it also avoids a division by zero.
        auto scaleToFit = [this](float space, float size) {
            return size > 0 && space > _padding ? (space - _padding) / size : 0;
        };
        float x = scaleToFit(_lastParentSize.x, Rect()->Size().x);
        float y = scaleToFit(_lastParentSize.y, Rect()->Size().y);
        // An axis without a size takes the scale of the other one.
        constexpr float minScale = 0.00001f;
        if (x <= minScale) x = y;
        if (y <= minScale) y = x;
        // This holds only if neither axis had a usable scale, since the two lines above have
        // already copied a usable one to the other axis.
        if (x <= minScale) x = y = _defaultScale;
        switch (_keepAspectRatio) {
            case AspectRatioType::MinimumSize: x = y = std::min(x, y); break;
            case AspectRatioType::MaximumSize: x = y = std::max(x, y); break;
            case AspectRatioType::XConstraintToY: x = y; break;
            case AspectRatioType::YConstraintToX: y = x; break;
            default: break;
        }
        // The smaller scale decides, so both axes must reach _defaultScale. With a default of 1,
        // the scales 2 and 3 become 1 and 1, while 0.5 and 3 stay as they are.
        if (_scaleWhenLarger && std::min(x, y) >= _defaultScale) x = y = _defaultScale;
        // The size read above doesn't include the scale, so running this again with the same
        // rectangles gives the same result.
        Place()->scale = Vec3(x, y, 1);
    }
    AspectRatioType _keepAspectRatio = AspectRatioType::Unconstraint;
    bool _scaleWhenLarger = true;  // don't enlarge the node beyond _defaultScale
    float _defaultScale = 1, _padding = 0;
    Vec2 _lastParentSize;
};
ENUM_NAMES(UIModifyScaleToFitParent::AspectRatioType, Unconstraint, MinimumSize, MaximumSize, YConstraintToX,
    XConstraintToY)
void UIModifyScaleToFitParent::Describe(PartFields& f) {
    PART_FIELDS(f, UIModifyScaleToFitParent, _keepAspectRatio, _scaleWhenLarger, _defaultScale, _padding);
}

// Gives another rectangle the size of its own node. An example is a speech bubble around a text.
class RectTransMatchSize final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, RectTransMatchSize, _rectTransformToChange, _ignoreScale, _affectWidth, _clampWidth,
            _extraWidth, _affectHeight, _clampHeight, _extraHeight, _clampBefore, _nonNegativeSelf,
            _onlyIncrease, _forceTargetReactivation);
    }

private:
    void OnEnabled() override { UpdateRect(); }
    void OnRectChanged() override { UpdateRect(); }
    // Also runs in each frame, because a new scale or a change made to the target from elsewhere
    // has to be noticed too. UpdateRect returns early if the size is already right.
    void OnLateTick() override { UpdateRect(); }

    void UpdateRect() {
        auto* target = _rectTransformToChange.Get();
        if (!target) return;
        // Starts from the target's present size, so an axis that isn't affected keeps its value.
        Vec2 size = target->sizeDelta;
        if (_affectWidth) {
            // Has to come before ScaledSize(), which reads the scale that is set here. A width of
            // -30 then counts as 0 if the scale isn't ignored.
            HideIfNegative(Rect()->Size().x, &Vec3::x, _collapsedWidth);
            size.x = TargetSize(ScaledSize().x, _clampWidth, _extraWidth, size.x);
        }
        if (_affectHeight) {
            HideIfNegative(Rect()->Size().y, &Vec3::y, _collapsedHeight);
            size.y = TargetSize(ScaledSize().y, _clampHeight, _extraHeight, size.y);
        }
        // Without this check the target would be written in every late tick and, with
        // _forceTargetReactivation, also switched off and on each time.
        if ((size - *target->sizeDelta).Length() < 1e-5f) return;
        target->sizeDelta = size;
        // A target that is switched off stays off, as the restart below would otherwise switch it
        // on.
        if (!_forceTargetReactivation || !target->node.ActiveSelf()) return;
        target->node.SetActive(false);
        target->node.SetActive(true);
    }
    // Sets the scale of an axis to 0 when the size becomes negative, and to 1 when it is no longer
    // negative. It writes only at these changes, so a scale set by others in between is kept. The
    // return is to 1 and not to the scale the axis had before.
    void HideIfNegative(float size, float Vec3::* axis, bool& isCollapsed) {
        if (_ignoreScale || !_nonNegativeSelf) return;
        const bool wasCollapsed = std::exchange(isCollapsed, size < 0);
        if (wasCollapsed != isCollapsed) SetAxis(Place()->scale, axis, isCollapsed ? 0 : 1);
    }
    Vec2 ScaledSize() const {
        const Vec2 size = Rect()->Size();
        return _ignoreScale ? size : size * Place()->scale->Flat();
    }
    // Without _clampBefore the extra size is part of what gets limited, and with it the extra is
    // added to a size that already respects the limits. For a size of 30, a minimum of 50 and an
    // extra of 20, the results are 50 and 70. The maximum holds for the sum in both cases.
    float TargetSize(float size, Vec2 limits, float extra, float currentSize) const {
        if (_clampBefore) size = Clamp(size, limits, currentSize);
        return Clamp(size + extra, limits, currentSize);
    }
    // The minimum is applied after the maximum and wins if the two contradict each other.
    // _onlyIncrease comes last, so a target that is already 300 wide stays so even with a maximum
    // of 200.
    float Clamp(float size, Vec2 limits, float currentSize) const {
        if (limits.y > 0) size = std::min(size, limits.y);
        size = std::max(size, limits.x);
        return _onlyIncrease ? std::max(size, currentSize) : size;
    }
    Weak<RectTransform> _rectTransformToChange;
    bool _ignoreScale = false;
    bool _affectWidth = false, _affectHeight = false;
    Vec2 _clampWidth, _clampHeight;  // x: the minimum, y: the maximum, or 0 for no limit
    float _extraWidth = 0, _extraHeight = 0;
    bool _clampBefore = false, _nonNegativeSelf = false, _onlyIncrease = false;
    bool _collapsedWidth = false, _collapsedHeight = false;
    bool _forceTargetReactivation = false;  // restart the target's components after each change
};

// Gives its node a part of the size of another one, such as the scroll view or the parent.
class FlexibleLayoutElement final : public Component {
public:
    enum class FlexibleTarget : int32_t {
        SCROLL_VIEWPORT = 0,
        SCROLL_CONTENT = 1,
        SCROLL_ROOT = 2,
        PARENT = 3,
        CANVAS = 4,
        SCREEN = 5
    };

    static void Describe(PartFields& f);

private:
    // The reference is looked up only here, so a node that is moved to another parent later still
    // follows the old one. If a rectangle is missing, _reference stays empty and OnLateTick does
    // nothing.
    void OnCreated() override {
        if (!node->Rect()) return Log::Warn("FlexableLayoutElement::Arrange - No rect transform on self.");
        _reference = GetTarget();
        if (!_reference) return Log::Warn("FlexableLayoutElement::Arrange - No rect transform on parent.");
        Arrange();
    }
    void OnLateTick() override {
        if (_reference && _reference->Size() != _lastReferenceSize) Arrange();
    }
    RectTransform* GetTarget() const {
        auto* scroll = node->GetInParents<ScrollRect>();
        auto rectOf = [](Component* part) { return part ? part->node->Rect() : nullptr; };
        switch (_target) {
            case FlexibleTarget::SCROLL_VIEWPORT: return scroll ? &scroll->View() : nullptr;
            case FlexibleTarget::SCROLL_CONTENT: return scroll ? scroll->content.Get() : nullptr;
            case FlexibleTarget::SCROLL_ROOT: return rectOf(scroll);
            case FlexibleTarget::CANVAS: return rectOf(node->GetInParents<Canvas>());
            case FlexibleTarget::SCREEN: return rectOf(node->GetInParents<RectTransformScreenResize>());
            // Handles PARENT.
            default: return node->Parent() ? node->Parent()->Rect() : nullptr;
        }
    }
    // Needs a valid _reference, which both callers check. With a reference of 800 x 600 and a
    // _width of 0.5, the node becomes 400 wide.
    void Arrange() {
        // Stored before the node is resized. If the resizing changes the reference in turn, the
        // next late tick sees the difference and arranges again.
        _lastReferenceSize = _reference->Size();
        const float width = _lastReferenceSize.x * _width;
        const float height = _lastReferenceSize.y * _height;
        if (_isWidth) Rect()->SetSizeKeepingAnchors(0, width);
        if (_isHeight) Rect()->SetSizeKeepingAnchors(1, height);
        // The layout element gets the same numbers, so that a layout which goes by preferred sizes
        // arrives at the size set above.
        if (_layoutElement && _isWidth) _layoutElement->preferredWidth = width;
        if (_layoutElement && _isHeight) _layoutElement->preferredHeight = height;
    }
    bool _isWidth = false, _isHeight = false;
    float _width = 1, _height = 1;  // in parts of the other node's size
    FlexibleTarget _target = FlexibleTarget::SCROLL_VIEWPORT;
    Weak<LayoutElement> _layoutElement;
    Weak<RectTransform> _reference;
    Vec2 _lastReferenceSize;
};
ENUM_NAMES(FlexibleLayoutElement::FlexibleTarget, SCROLL_VIEWPORT, SCROLL_CONTENT, SCROLL_ROOT, PARENT,
    CANVAS, SCREEN)
void FlexibleLayoutElement::Describe(PartFields& f) {
    PART_FIELDS(f, FlexibleLayoutElement, _isWidth, _width, _isHeight, _height, _target, _layoutElement);
}

// Scales its node so that the node's sprite fills the rectangle.
class SpriteRendererRectTransform final : public Component {
public:
    static void Describe(PartFields&) {}

private:
    void OnEnabled() override { UpdateScale(); }
    void OnRectChanged() override { UpdateScale(); }
    // Each axis is scaled on its own, so the proportions of the sprite aren't kept: a sprite of 2
    // x 4 in a rectangle of 100 x 100 gets the scale 50 and 25. A sprite that is exchanged later
    // counts from the next enabling or change of the rectangle.
    void UpdateScale() {
        auto* renderer = node->Get<SpriteRenderer>();
        if (!renderer || !*renderer->sprite) return;
        const Vec2 sprite = (*renderer->sprite)->Size();
        const Vec2 size = Rect()->Size();
        // A sprite without a width or height leaves the scale as it was, since it would cause a
        // division by zero.
        if (sprite.x > 0 && sprite.y > 0) Place()->scale = Vec3(size.x / sprite.x, size.y / sprite.y, 1);
    }
};

}

void RegisterSizeFollowers() {
    REGISTER_PARTS(RectTransformSafeAreaScreenResize, UIModifyScaleToFitParent, RectTransMatchSize,
        FlexibleLayoutElement, SpriteRendererRectTransform);
}

}
