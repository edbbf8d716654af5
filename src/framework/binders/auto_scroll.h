// Scrolls a scroll view to one of its items, as far as the content allows. The destination is computed
// again in each frame, so the item may move meanwhile.
//
//   Start(AutoScrollHelper{scroll, item}.AutoScroll(0.4f));
#pragma once
#include "engine/scroll_rect.h"
#include "framework/binders/tween_equation.h"

namespace Harbix {

// The point of the item that is brought to the same point of the view. START is the left or upper edge.
enum class AutoScrollAnchorPoint : int32_t { START = 0, MIDDLE = 1, END = 2 };
ENUM_NAMES(AutoScrollAnchorPoint, START, MIDDLE, END)

struct AutoScrollHelper {
    Weak<ScrollRect> scroll;
    Weak<RectTransform> item;
    AutoScrollAnchorPoint anchorPoint = AutoScrollAnchorPoint::MIDDLE;
    EquationEnum easingType = EquationEnum::Linear;
    Vec2 offset{};  // added to the content's final position

    Vec2 GetFinalPosition() const;  // the content's anchoredPosition at the end

    // With `disableInput`, the player can't scroll until the routine has ended or was stopped.
    // `done` is called only when the item has been reached.
    Routine AutoScroll(float duration, bool disableInput = true, Function<void()> done = nullptr) const;
};

}
