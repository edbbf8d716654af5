#include "engine/scroll_rect.h"

#include "engine/app.h"
#include "engine/camera.h"
#include "engine/parts.h"

namespace Engine {

static float& OnAxis(Vec2& v, int axis) {
    return axis == 0 ? v.x : v.y;
}
static float OnAxis(const Vec2& v, int axis) {
    return axis == 0 ? v.x : v.y;
}

// Returns the next place on the way to a target. The movement slows down before the target, like a damped
// spring. The whole way takes about `time` seconds.
static float SpringTowards(float from, float to, float& velocity, float time, float delta) {
    float omega = 2 / std::max(time, 1e-4f);
    float x = omega * delta;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float change = from - to;
    float temp = (velocity + omega * change) * delta;
    velocity = (velocity - omega * temp) * decay;
    float at = to + (change + temp) * decay;
    const bool isBeyondTarget = (to > from) == (at > to);
    if (isBeyondTarget) {
        at = to;
        velocity = 0;
    }
    return at;
}

// ---- Where the content is ----

ScrollRect::Span ScrollRect::ViewSpan(int axis) const {
    auto& rect = View().LocalRect();
    return axis == 0 ? Span{rect.x, rect.Max().x} : Span{rect.y, rect.Max().y};
}

ScrollRect::Span ScrollRect::ContentSpan(int axis) const {
    auto& rect = content->LocalRect();
    float low, high;
    if (content->node.Parent() == &View().node) {
        float at = axis == 0 ? content->position->x : content->position->y;
        float scale = axis == 0 ? content->scale->x : content->scale->y;
        low = at + OnAxis(rect.Min(), axis) * scale;
        high = at + OnAxis(rect.Max(), axis) * scale;
    } else {
        Matrix toViewport = View().World().Inverse();
        low = OnAxis(toViewport.TransformPoint(content->ToWorld(rect.Min())).Flat(), axis);
        high = OnAxis(toViewport.TransformPoint(content->ToWorld(rect.Max())).Flat(), axis);
    }
    return {low, high};
}

float ScrollRect::Overhang(int axis, float shift) const {
    if (movement == Movement::Unrestricted || !CanScroll(axis)) return 0;
    Span view = ViewSpan(axis);
    Span inner = ContentSpan(axis);
    inner.low += shift;
    inner.high += shift;
    // Content that is smaller than the view stays at its left or upper edge.
    if (inner.Size() <= view.Size()) return axis == 0 ? view.low - inner.low : view.high - inner.high;
    if (inner.low > view.low) return view.low - inner.low;
    if (inner.high < view.high) return view.high - inner.high;
    return 0;
}

float ScrollRect::Normalized(int axis) const {
    if (!content) return 0;
    Span view = ViewSpan(axis);
    Span inner = ContentSpan(axis);
    float hidden = inner.Size() - view.Size();
    if (hidden > 0.01f) return (view.low - inner.low) / hidden;
    return view.low > inner.low ? 1 : 0;
}

void ScrollRect::SetNormalized(int axis, float part) {
    if (!content) return;
    Span view = ViewSpan(axis);
    Span inner = ContentSpan(axis);
    float by = view.low - part * (inner.Size() - view.Size()) - inner.low;
    MoveContent(axis, by);
    // A drag goes on from the new place.
    if (_dragging) {
        OnAxis(_dragStartContent, axis) += by;
        OnAxis(_lastContentPosition, axis) += by;
    }
}

void ScrollRect::MoveContent(int axis, float by) {
    Vec2 place = content->anchoredPosition;
    OnAxis(place, axis) += by;
    content->anchoredPosition = place;
}

// ---- The player's input ----

// A press on a moving list only stops it. The player can't mean the button that is just passing.
void ScrollRect::OnDragPossible(PointerEvent& event) {
    constexpr float minSpeed = 100;  // in units per second; below it, buttons are easy to hit
    if (velocity.Length() > minSpeed) event.dragging = true;
    Stop();
}

// A drag along an axis that doesn't scroll is left to the components above.
bool ScrollRect::WantsDrag(const PointerEvent& event) {
    Vec2 dragOffset = event.position - event.pressPosition;
    return content && CanScroll(std::abs(dragOffset.x) > std::abs(dragOffset.y) ? 0 : 1);
}

void ScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!event.camera || !content) return;
    _dragging = true;
    _dragStartPointer = event.camera->ScreenToLocal(event.position, View());
    _dragStartContent = _lastContentPosition = content->anchoredPosition;
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!_dragging || !content) return;
    Vec2 dragOffset = Camera::Of(*node).ScreenToLocal(event.position, View()) - _dragStartPointer;
    for (int axis : {0, 1}) {
        if (!CanScroll(axis)) continue;
        float shift = OnAxis(_dragStartContent, axis) + OnAxis(dragOffset, axis) -
            OnAxis(*content->anchoredPosition, axis);
        if (float overhang = Overhang(axis, shift); overhang != 0) {
            float view = std::max(ViewSpan(axis).Size(), 1.f);
            float excess = std::abs(overhang);
            shift += overhang;
            // The farther the content is pulled, the less it follows.
            if (movement == Movement::Elastic) {
                shift -= std::copysign((1 - 1 / (excess * 0.55f / view + 1)) * view, overhang);
            }
        }
        MoveContent(axis, shift);
    }
}

void ScrollRect::OnEndDrag(PointerEvent&) {
    _dragging = false;
}

// If the content doesn't scroll in the wheel's direction, or has nothing hidden there, the wheel is left to
// the ScrollRect around this one.
bool ScrollRect::WantsWheel(const PointerEvent& event) {
    int axis = std::abs(event.wheel.x) > std::abs(event.wheel.y) ? 0 : 1;
    return content && CanScroll(axis) && ContentSpan(axis).Size() > ViewSpan(axis).Size() + 0.5f;
}

void ScrollRect::OnWheel(PointerEvent& event) {
    if (!content) return;
    Stop();
    Vec2 lines = event.wheel;
    // A wheel with one axis also scrolls sideways: up leads to the start.
    if (*horizontal && !*vertical && lines.x == 0) lines.x = -lines.y;
    if (showNeighbor) {
        const float direction = *horizontal ? lines.x : -lines.y;
        const bool isSameStroke = _lastWheelTime >= 0 && Time::Unscaled() - _lastWheelTime < 0.2;
        _lastWheelTime = Time::Unscaled();
        if (direction != 0 && !isSameStroke) showNeighbor(direction > 0 ? 1 : -1);
        return;
    }
    for (int axis : {0, 1}) {
        if (!CanScroll(axis)) continue;
        float by = -sensitivity * OnAxis(lines, axis);
        MoveContent(axis, by + Overhang(axis, by));
    }
}

// ---- Movement without input ----

void ScrollRect::OnLateTick() {
    if (!content) return;
    float delta = Time::UnscaledDelta();
    for (int axis : {0, 1}) {
        float& speed = OnAxis(velocity, axis);
        float at = OnAxis(*content->anchoredPosition, axis);
        if (_dragging) {
            if (delta > 0) {
                speed =
                    Lerp(speed, (at - OnAxis(_lastContentPosition, axis)) / delta, std::min(1.f, delta * 10));
            }
            continue;
        }
        float overhang = Overhang(axis);
        if (std::abs(overhang) < 0.01f) overhang = 0;
        if (overhang != 0 && movement == Movement::Elastic) {
            float nextPosition = SpringTowards(at, at + overhang, speed, elasticity, delta);
            if (std::abs(at + overhang - nextPosition) < 0.1f) {
                nextPosition = at + overhang;
                speed = 0;
            }
            MoveContent(axis, nextPosition - at);
        } else {
            speed *= std::pow(decelerationRate, delta);
            if (std::abs(speed) < 1 || !CanScroll(axis)) speed = 0;
            float by = speed * delta;
            if (movement == Movement::Clamped) {
                by += Overhang(axis, by);
                const bool isHeldByEdge = std::abs(by) < 1e-4f;
                if (overhang != 0 || isHeldByEdge) speed = 0;
            }
            if (by != 0) MoveContent(axis, by);
        }
    }
    _lastContentPosition = content->anchoredPosition;
    Vec2 position{NormalizedX(), NormalizedY()};
    const Vec2 lastPosition = std::exchange(_lastReportedPosition, position);
    if (lastPosition != position) changed.Raise(position);
}

void ScrollRect::OnDisabled() {
    _dragging = false;
    Stop();
}

void ScrollRect::Describe(PartFields& f) {
    PART_FIELDS(f, ScrollRect, content, viewport, horizontal, vertical, movement, elasticity,
        decelerationRate, sensitivity);
}

}
