// The progress of a scroll view along its axis: 0 at the left or top, 1 at the other end.
#pragma once
#include "engine/scroll_rect.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

inline float GetProgress(const ScrollRect& scroll) {
    return *scroll.horizontal ? scroll.NormalizedX() : 1 - scroll.NormalizedY();
}
inline void SetProgress(ScrollRect& scroll, float progress) {
    scroll.Stop();  // also ends an elastic movement back into the bounds
    if (*scroll.horizontal) {
        scroll.SetNormalizedX(progress);
    } else {
        scroll.SetNormalizedY(1 - progress);
    }
}

// How much longer the content is than the view. This is the distance between the progress 0 and 1.
inline float GetHiddenLength(const ScrollRect& scroll) {
    Vec2 hidden = scroll.content->Size() - scroll.View().Size();
    return std::max(*scroll.horizontal ? hidden.x : hidden.y, 0.f);
}

// The progress at which a point of the content lies at the start of the view. `part` gives the point as a
// fraction of the content's length.
inline float ProgressAt(const ScrollRect& scroll, float part) {
    Vec2 size = scroll.content->Size();
    float hidden = GetHiddenLength(scroll);
    const float length = *scroll.horizontal ? size.x : size.y;
    return hidden > 0 ? std::clamp(part * length / hidden, 0.f, 1.f) : 0;
}

}
