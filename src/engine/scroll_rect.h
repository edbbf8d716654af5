// Moves its content under a finger, the wheel or by itself.
#pragma once
#include "engine/pointer.h"

namespace Engine {

class ScrollRect : public Component, public IDrag, public IWheel {
public:
    enum class Movement : uint8_t { Unrestricted, Elastic, Clamped };

    Weak<RectTransform> content;
    Weak<RectTransform> viewport;  // none: the own rectangle
    Property<bool> horizontal{this, true};
    Property<bool> vertical{this, true};
    Movement movement = Movement::Elastic;
    float elasticity = 0.1f;         // seconds that an over-pulled content takes back, about
    float decelerationRate = 0.135f; // what is left of the velocity after a second
    float sensitivity = 160;         // units for a line of the wheel
    // what shows one item at a time: the wheel leads to the next one (1) or back (-1), once a stroke
    Function<void(int by)> turn;

    // 0: left or bottom, 1: right or top; beyond when over-pulled. Without anything to scroll 0 or 1.
    float NormalizedX() const { return Normalized(0); }
    float NormalizedY() const { return Normalized(1); }
    void SetNormalizedX(float part) { SetNormalized(0, part); }
    void SetNormalizedY(float part) { SetNormalized(1, part); }

    Vec2 velocity;  // of the content, in units a second
    void Stop() { velocity = {}; }
    bool Dragging() const { return _dragging; }
    RectTransform& View() const { return viewport ? *viewport : *Rect(); }

    Signal<Vec2> changed;  // the normalised position, once a frame

    static void Describe(PartFields& f);
    void OnDragPossible(PointerEvent& event) override;
    // a mouse has its wheel, and old hands tremble
    float Slack(const PointerEvent& event) override { return event.pointer == Input::Mouse ? 2.5f : 1; }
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
    struct Span {
        float low, high;
        float Size() const { return high - low; }
    };
    Span ViewSpan(int axis) const;
    Span ContentSpan(int axis) const;  // in the viewport's coordinates
    float Overhang(int axis, float shift = 0) const;  // what must be added to come back within the bounds
    bool Scrolls(int axis) const { return axis == 0 ? *horizontal : *vertical; }
    float Normalized(int axis) const;
    void SetNormalized(int axis, float part);
    void Move(int axis, float by);

    bool _dragging = false;
    Vec2 _pressed, _from;      // the pointer in the viewport, and the content's place, when the drag began
    Vec2 _last;                // the content's place in the last frame
    double _wheeled = -1;      // when the wheel was heard last: a stroke on a touchpad is many turns of it
    Vec2 _told{-1, -1};
};
ENUM_NAMES(ScrollRect::Movement, Unrestricted, Elastic, Clamped)

}
