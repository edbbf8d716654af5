/*
 * Places rectangles relative to their parents and measures what nodes cover. Anchor and the pivot
 * functions turn a side into a place from 0 to 1 on its axis. GetBounds goes down the tree and
 * unites the area of each node, converted straight into the caller's space, so no level has to
 * convert its children's results again. GetWidth and GetHeight build on it.
 */
#include "framework/mvvm/geometry.h"

#include "engine/renderer.h"

namespace Harbix {

// The place of a side or of the middle on its axis, from 0 to 1.
template <class E>
static float PlaceOf(E value, E low, E high) {
    // Callers name both ends because the numbers of the enumerations don't follow the axis: TOP is
    // 1 and BOTTOM is 3, yet BOTTOM must give 0.
    if (value == low) return 0;
    return value == high ? 1 : 0.5f;
}

void Anchor(RectTransform& rect, XAnchorArgs x, YAnchorArgs y) {
    // `at` is the anchor's place on the axis. Without it, the rectangle is stretched.
    auto anchor = [&](float Vec2::* axis, float size, std::optional<float> at) {
        SetAxis(rect.sizeDelta, axis, at ? size : 0);
        SetAxis(rect.anchorMin, axis, at.value_or(0));
        SetAxis(rect.anchorMax, axis, at.value_or(1));
    };
    // Taken before any anchor moves, because the size of a stretched rectangle depends on its
    // anchors.
    Vec2 size = rect.Size();
    if (x == XAnchorArgs::STRETCH) {
        anchor(&Vec2::x, 0, {});
    } else if (x != XAnchorArgs::NA) {
        anchor(&Vec2::x, size.x, PlaceOf(x, XAnchorArgs::LEFT, XAnchorArgs::RIGHT));
    }
    if (y == YAnchorArgs::STRETCH) {
        anchor(&Vec2::y, 0, {});
    } else if (y != YAnchorArgs::NA) {
        anchor(&Vec2::y, size.y, PlaceOf(y, YAnchorArgs::BOTTOM, YAnchorArgs::TOP));
    }
}

void PivotX(RectTransform& rect, XPivotArgs x) {
    SetAxis(rect.pivot, &Vec2::x, PlaceOf(x, XPivotArgs::LEFT, XPivotArgs::RIGHT));
}
void PivotY(RectTransform& rect, YPivotArgs y) {
    SetAxis(rect.pivot, &Vec2::y, PlaceOf(y, YPivotArgs::BOTTOM, YPivotArgs::TOP));
}

Rect ToWorldRect(const RectTransform& rect, Vec2 extraSpace) {
    const Vec2 size = rect.Size() + extraSpace;
    const Vec2 place = rect.WorldPosition().Flat();
    // With x = 100, width 40 and pivot 0.25, the left side is at 90. An extra 20 makes the width
    // 60 and moves that side to 85.
    return {place.x - size.x * rect.pivot->x, place.y - size.y * rect.pivot->y, size.x, size.y};
}

// ---- Bounds ----

namespace {

// Converts a rectangle to another space, where it may be rotated. Returns the smallest upright rectangle that
// contains it.
template <class F>
Rect BoundsAround(const Rect& rect, F convert) {
    Vec2 min = convert(rect.Min()).Flat();
    Vec2 max = min;
    // After a rotation any corner can be the outermost, so two opposite ones aren't enough.
    for (Vec2 corner : {rect.Max(), Vec2{rect.x, rect.Max().y}, Vec2{rect.Max().x, rect.y}}) {
        Vec2 p = convert(corner).Flat();
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    return Rect::Between(min, max);
}

Rect OwnBounds(Transform& place, Transform& space) {
    auto toSpace = [&](Vec2 p) { return space.ToLocal(place.ToWorld(p)); };
    if (auto* rect = place.AsRect()) return BoundsAround(rect->LocalRect(), toSpace);
    if (auto* renderer = place.node.Get<SpriteRenderer>(); renderer && *renderer->sprite) {
        auto& sprite = **renderer->sprite;
        Vec2 size = sprite.Size();
        // The pivot is a fraction of the size: a width of 10 with pivot 0.5 begins at -5.
        return BoundsAround({-sprite.pivot.x * size.x, -sprite.pivot.y * size.y, size.x, size.y}, toSpace);
    }
    // These bounds are already in world coordinates, so ToWorld is left out.
    auto* renderer = place.node.Get<Renderer>();
    return renderer ? BoundsAround(renderer->Bounds(), [&](Vec2 p) { return space.ToLocal(p); }) : Rect();
}

}

Rect GetBounds(Transform& place, Transform& space) {
    Rect bounds;
    auto include = [&](const Rect& part) {
        // An empty part would otherwise pull the bounds towards its own position, often the
        // origin.
        if (part.width <= 0 || part.height <= 0) return;
        // No width means that nothing is included yet, since empty parts never get here.
        if (bounds.width <= 0) {
            bounds = part;
            return;
        }
        const Vec2 allMin = bounds.Min();
        const Vec2 allMax = bounds.Max();
        const Vec2 min = part.Min();
        const Vec2 max = part.Max();
        bounds = Rect::Between({std::min(allMin.x, min.x), std::min(allMin.y, min.y)},
            {std::max(allMax.x, max.x), std::max(allMax.y, max.y)});
    };
    include(OwnBounds(place, space));
    for (auto* child : place.node.Children()) {
        if (child->ActiveSelf()) include(GetBounds(child->Place(), space));
    }
    return bounds;
}

float GetWidth(Transform& place) {
    // Bounds in the node's own space leave out its own scale: a width of 50 with scale 2 gives
    // 100.
    return GetBounds(place, place).width * place.scale->x;
}
float GetHeight(Transform& place) {
    return GetBounds(place, place).height * place.scale->y;
}

void SetLayerRecursively(Node& node, int layer) {
    node.Walk([layer](Node& n) {
        n.layer = layer;
        return true;
    });
}

}
