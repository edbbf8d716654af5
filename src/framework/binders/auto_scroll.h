// Scrolls until an item is where it should be, as near as the content allows. The way is found anew in each frame: an item
// that moves meanwhile is reached, too.
//
//   Start(AutoScrollHelper{scroll, item}.AutoScroll(0.4f));
#pragma once
#include "engine/scroll_rect.h"
#include "framework/binders/tween_equation.h"

namespace Harbix {

enum class AutoScrollAnchorPoint : int32_t { START = 0, MIDDLE = 1, END = 2 };
ENUM_NAMES(AutoScrollAnchorPoint, START, MIDDLE, END)

struct AutoScrollHelper {
    Weak<ScrollRect> scroll;
    Weak<RectTransform> item;
    AutoScrollAnchorPoint anchorPoint = AutoScrollAnchorPoint::MIDDLE;  // of the view
    EquationEnum easingType = EquationEnum::Linear;
    Vec2 offset{};  // added to the content's place

    Vec2 GetFinalPosition() const;  // of the content, anchored

    // A person can't scroll meanwhile, if so asked; also a routine that is stopped gives that back. `done` is called at the
    // end alone.
    Routine AutoScroll(float duration, bool disableInput = true, Function<void()> done = nullptr) const;
};

}
