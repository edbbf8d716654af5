// Places and rectangles of nodes, beyond what the engine offers.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// One axis of a property; the others stay: SetAxis(place.position, &Vec3::x, 5), SetAxis(rect.sizeDelta, &Vec2::y, 40)
template <class V>
void SetAxis(Property<V>& property, float V::* axis, float value) {
    V changed = *property;
    changed.*axis = value;
    property = changed;
}
// The same for a table: Axis<&RectTransform::sizeDelta, &Vec2::y>(rect, 40)
template <auto property, auto axis>
constexpr auto Axis = [](RectTransform& rect, float value) { SetAxis(rect.*property, axis, value); };

// An axis given NA stays as it is; others but STRETCH keep their size.
enum class XAnchorArgs : int32_t { NA = 0, LEFT = 1, MIDDLE = 2, RIGHT = 3, STRETCH = 4 };
enum class YAnchorArgs : int32_t { NA = 0, TOP = 1, MIDDLE = 2, BOTTOM = 3, STRETCH = 4 };
ENUM_NAMES(XAnchorArgs, NA, LEFT, MIDDLE, RIGHT, STRETCH)
ENUM_NAMES(YAnchorArgs, NA, TOP, MIDDLE, BOTTOM, STRETCH)
void Anchor(RectTransform& rect, XAnchorArgs x, YAnchorArgs y);

enum class XPivotArgs : int32_t { LEFT = 0, MIDDLE = 1, RIGHT = 2 };
enum class YPivotArgs : int32_t { TOP = 0, MIDDLE = 1, BOTTOM = 2 };
ENUM_NAMES(XPivotArgs, LEFT, MIDDLE, RIGHT)
ENUM_NAMES(YPivotArgs, TOP, MIDDLE, BOTTOM)
void PivotX(RectTransform& rect, XPivotArgs x);
void PivotY(RectTransform& rect, YPivotArgs y);

// At its place in the world and in its own size, whatever its scale. Extra space grows it away from the pivot.
Rect ToWorldRect(const RectTransform& rect, Vec2 extraSpace = {});

// What the node and all that is active below it cover: rectangles, sprites, meshes.
Rect GetBounds(Transform& place, Transform& space);
float GetWidth(Transform& place);  // in units of its parent
float GetHeight(Transform& place);

void SetLayerRecursively(Node& node, int layer);

}
