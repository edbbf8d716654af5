/*
 * Walks the children once, adding up their sizes along one axis and turning each running distance
 * into an anchored position. GetPosition and ArrangeChildren share that walk, so a child that
 * moves by itself is told the same place the layout would give it. The children's own order
 * decides the order of the places.
 */
#include "framework/binders/rect_layout_manager.h"

#include "engine/parts.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

Vec2 RectLayoutManager::PositionAt(float distance) const {
    switch (_direction) {
        case LayoutDirections::VERTICAL_GOINGDOWN: return {0, -distance};
        case LayoutDirections::VERTICAL_GOINGUP: return {0, distance};
        case LayoutDirections::HORIZONTAL_GOINGLEFT: return {-distance, 0};
        default: return {distance, 0};
    }
}

template <class F>
float RectLayoutManager::VisitPositions(F visit) const {
    // The loop adds a space behind each child, and the return takes the last one off again: sizes
    // 10 and 20 with an item space of 5 give 10 + 5 + 20 + 5 - 5 = 30.
    float distance = _startSpace;
    for (auto* child : node->Children()) {
        const bool isIgnored = std::ranges::find(_ignored, child) != _ignored.end();
        if (!child->Rect() || !child->ActiveSelf() || isIgnored) continue;
        visit(*child->Rect(), PositionAt(distance));
        distance += (IsVertical() ? child->Rect()->Size().y : child->Rect()->Size().x) + _itemSpace;
    }
    return distance - _itemSpace + _endSpace;
}

Vec2 RectLayoutManager::GetPosition(const Node& target) const {
    Vec2 position;
    VisitPositions([&](RectTransform& child, Vec2 place) {
        if (&child.node == &target) position = place;
    });
    return position;
}

void RectLayoutManager::ArrangeChildren() {
    float length = VisitPositions([&](RectTransform& child, Vec2 place) {
        if (!_setChildPosition) return;
        // Only the coordinate along the direction is written; the other one stays as the screen
        // set it.
        if (IsVertical()) {
            SetAxis(child.anchoredPosition, &Vec2::y, place.y);
        } else {
            SetAxis(child.anchoredPosition, &Vec2::x, place.x);
        }
    });
    auto* parent = node->Parent() ? node->Parent()->Rect() : nullptr;
    if (_direction == LayoutDirections::HORIZONTAL_CENTERING && parent) {
        // A pivot of 0.5 puts the node's middle at its anchor. If the children don't fit, a pivot
        // of 0 puts the left edge there, so that the first child stays at the start.
        SetAxis(Rect()->pivot, &Vec2::x, length < parent->Size().x ? 0.5f : 0);
    }
    if (_setContainerSize) Rect()->SetSizeKeepingAnchors(IsVertical() ? 1 : 0, length);
}

void RectLayoutManager::Describe(PartFields& f) {
    PART_FIELDS(f, RectLayoutManager, _setContainerSize, _setChildPosition, _startSpace, _endSpace,
        _itemSpace, _ignored, _direction);
}

}
