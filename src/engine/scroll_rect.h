// Scrolls content that is larger than its viewport: the player drags it or turns the wheel. After a drag,
// the content goes on moving and slows down.
#pragma once
#include "engine/pointer.h"

namespace Engine {

class ScrollRect : public Component, public IDrag, public IWheel {
public:
    enum class Movement : uint8_t { Unrestricted, Elastic, Clamped };

    Weak<RectTransform> content;
    Weak<RectTransform> viewport;  // if none, the node's own rectangle
    Property<bool> horizontal{this, true};
    Property<bool> vertical{this, true};
    Movement movement = Movement::Elastic;
    float elasticity = 0.1f;          // about how many seconds the content takes to spring back
    float decelerationRate = 0.135f;  // the share of the velocity that is left after a second
    float sensitivity = 160;          // units per line of the wheel
    // If this is set, the wheel doesn't scroll but shows the next item (1) or the one before (-1). A
    // long stroke on a touchpad counts once.
    Function<void(int by)> showNeighbor;

    // The position of the content: 0 at the left or bottom end, 1 at the right or top end. It is below 0
    // or above 1 while the content is pulled too far. If there is nothing to scroll, it is 0 or 1.
    float NormalizedX() const { return Normalized(0); }
    float NormalizedY() const { return Normalized(1); }
    void SetNormalizedX(float part) { SetNormalized(0, part); }
    void SetNormalizedY(float part) { SetNormalized(1, part); }

    Vec2 velocity;  // of the content, in units per second
    void Stop() { velocity = {}; }
    bool IsDragging() const { return _dragging; }
    RectTransform& View() const { return viewport ? *viewport : *Rect(); }

    Signal<Vec2> changed;  // passes the normalized position, at most once a frame

    static void Describe(PartFields& f);
    void OnDragPossible(PointerEvent& event) override;
    // A mouse must be moved farther than a finger before it drags. Some players' hands tremble, and
    // they have the wheel.
    float DragSlack(const PointerEvent& event) override { return event.pointer == Input::Mouse ? 2.5f : 1; }
    bool WantsDrag(const PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool WantsWheel(const PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

protected:
    void OnLateTick() override;
    void OnDisabled() override;

private:
    // The lower and the upper end of a rectangle on one axis.
    struct Span {
        float low, high;
        float Size() const { return high - low; }
    };
    Span ViewSpan(int axis) const;
    Span ContentSpan(int axis) const;  // in the viewport's coordinates
    // How far the content must move to be within its bounds again, after a move by `shift`.
    float Overhang(int axis, float shift = 0) const;
    bool CanScroll(int axis) const { return axis == 0 ? *horizontal : *vertical; }
    float Normalized(int axis) const;
    void SetNormalized(int axis, float part);
    void MoveContent(int axis, float by);

    bool _dragging = false;
    Vec2 _dragStartPointer;         // the pointer's place in the viewport when the drag began
    Vec2 _dragStartContent;            // the content's place when the drag began
    Vec2 _lastContentPosition;            // the content's place in the last frame
    double _lastWheelTime = -1;  // tells the strokes on a touchpad apart; −1: none yet
    Vec2 _lastReportedPosition{-1, -1};    // what `changed` has passed last
};
ENUM_NAMES(ScrollRect::Movement, Unrestricted, Elastic, Clamped)

}
