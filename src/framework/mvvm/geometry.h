// Helpers for the positions and rectangles of nodes.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Changes one axis of a property: SetAxis(rect.sizeDelta, &Vec2::y, 40)
template <class V>
void SetAxis(Property<V>& property, float V::* axis, float value) {
    V changed = *property;
    changed.*axis = value;
    property = changed;
}
// SetAxis as a function object, for tables: Axis<&RectTransform::sizeDelta, &Vec2::y>(rect, 40)
template <auto property, auto axis>
constexpr auto Axis = [](RectTransform& rect, float value) { SetAxis(rect.*property, axis, value); };

enum class XAnchorArgs : int32_t { NA = 0, LEFT = 1, MIDDLE = 2, RIGHT = 3, STRETCH = 4 };
enum class YAnchorArgs : int32_t { NA = 0, TOP = 1, MIDDLE = 2, BOTTOM = 3, STRETCH = 4 };
ENUM_NAMES(XAnchorArgs, NA, LEFT, MIDDLE, RIGHT, STRETCH)
ENUM_NAMES(YAnchorArgs, NA, TOP, MIDDLE, BOTTOM, STRETCH)
// Sets the anchors. NA leaves an axis as it is, and STRETCH gives it the size of the parent. With the other
// values, the size stays the same.
void Anchor(RectTransform& rect, XAnchorArgs x, YAnchorArgs y);

enum class XPivotArgs : int32_t { LEFT = 0, MIDDLE = 1, RIGHT = 2 };
enum class YPivotArgs : int32_t { TOP = 0, MIDDLE = 1, BOTTOM = 2 };
ENUM_NAMES(XPivotArgs, LEFT, MIDDLE, RIGHT)
ENUM_NAMES(YPivotArgs, TOP, MIDDLE, BOTTOM)
void PivotX(RectTransform& rect, XPivotArgs x);
void PivotY(RectTransform& rect, YPivotArgs y);

// The rectangle at its position in the world, but in its own size, without its scale. The extra space is
// added to the size, so the rectangle grows away from its pivot.
Rect ToWorldRect(const RectTransform& rect, Vec2 extraSpace = {});

// The area that the node and the active nodes below it cover with rectangles, sprites and meshes, in the
// coordinates of `space`.
Rect GetBounds(Transform& place, Transform& space);
float GetWidth(Transform& place);  // the width of these bounds, in units of the parent
float GetHeight(Transform& place);

void SetLayerRecursively(Node& node, int layer);

}
