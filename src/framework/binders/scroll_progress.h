// How far a scroll view has gone along its axis: 0 at the left or top, 1 at the other end.
#pragma once
#include "engine/scroll_rect.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

inline float GetProgress(const ScrollRect& scroll) {
    return *scroll.horizontal ? scroll.NormalizedX() : 1 - scroll.NormalizedY();
}
inline void SetProgress(ScrollRect& scroll, float progress) {
    scroll.Stop();  // also what springs back
    if (*scroll.horizontal) {
        scroll.SetNormalizedX(progress);
    } else {
        scroll.SetNormalizedY(1 - progress);
    }
}

// What the content is longer than the view: so many units lie between 0 and 1.
inline float GetHidden(const ScrollRect& scroll) {
    Vec2 hidden = scroll.content->Size() - scroll.View().Size();
    return std::max(*scroll.horizontal ? hidden.x : hidden.y, 0.f);
}

// Where it has gone when this part of the content lies at the view's start.
inline float ProgressAt(const ScrollRect& scroll, float part) {
    Vec2 size = scroll.content->Size();
    float hidden = GetHidden(scroll);
    return hidden > 0 ? std::clamp(part * (*scroll.horizontal ? size.x : size.y) / hidden, 0.f, 1.f) : 0;
}

}
