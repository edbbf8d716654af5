#include "engine/app.h"
#include "engine/graphic.h"
#include "engine/layout.h"
#include "engine/node.h"

namespace Engine {

const Matrix& Transform::World() const {
    if (_stale) {
        _world = Matrix::Of(position, rotation, scale);
        if (auto* parent = node.Parent()) _world = parent->Place().World() * _world;
        _stale = false;
    }
    return _world;
}

void Transform::SetWorldPosition(Vec3 world) {
    auto* parent = node.Parent();
    position = parent ? parent->Place().ToLocal(world) : world;
}

void Transform::SetWorldRotation(Vec3 degrees) {
    auto* parent = node.Parent();
    if (!parent) {
        rotation = degrees;
        return;
    }
    Matrix outer = Matrix::Of({}, parent->Place().WorldRotation(), {1, 1, 1});
    rotation = (outer.Inverse() * Matrix::Of({}, degrees, {1, 1, 1})).Degrees();
}

Transform& Transform::Root() {
    Node* top = &node;
    while (top->Parent()) top = top->Parent();
    return top->Place();
}

void Transform::Moved() {
    App::PictureChanged();
    if (_stale) return;
    _stale = true;
    for (auto& child : node._children) child->Place().Moved();
}

void Transform::OnPropertyChanged(const void*) {
    Moved();
}

// ---- RectTransform ----

Vec2 RectTransform::ParentSize() const {
    auto* parent = node.Parent();
    auto* rect = parent ? parent->Rect() : nullptr;
    return rect ? rect->Size() : Vec2();
}

Vec2 RectTransform::Reference() const {
    auto* parent = node.Parent();
    auto* rect = parent ? parent->Rect() : nullptr;
    if (!rect) return {};
    return rect->_rect.Min() + *anchorMin * rect->Size() + (*anchorMax - *anchorMin) * *pivot * rect->Size();
}

void RectTransform::OnPropertyChanged(const void* property) {
    if (property == &rotation || property == &scale) return Moved();
    if (property == &position) {
        anchoredPosition.Store(position->Flat() - Reference());
    } else if (property == &offsetMin || property == &offsetMax) {
        sizeDelta.Store(*offsetMax - *offsetMin);
        anchoredPosition.Store(*offsetMin + *sizeDelta * *pivot);
    }
    offsetMin.Store(*anchoredPosition - *sizeDelta * *pivot);
    offsetMax.Store(*offsetMin + *sizeDelta);
    Moved();
    Follow();
}

// Compares with a tolerance. When edges are calculated in another way, they can differ by rounding errors.
// If these counted as a change, a page could be arranged again in every frame.
static bool AreAlike(Vec2 a, Vec2 b) {
    constexpr float hair = 1e-3f;
    return std::abs(a.x - b.x) < hair && std::abs(a.y - b.y) < hair;
}

void RectTransform::Follow() {
    Vec2 size = (*anchorMax - *anchorMin) * ParentSize() + *sizeDelta;
    Rect rect{-pivot->x * size.x, -pivot->y * size.y, size.x, size.y};
    Vec3 place(Reference() + *anchoredPosition, position->z);
    if (place != *position) {
        position.Store(place);
        Moved();
    }
    const bool resized = !AreAlike(rect.Size(), _rect.Size());
    if (!resized && AreAlike(rect.Min(), _rect.Min())) return;
    _rect = rect;
    App::PictureChanged();
    for (auto& child : node._children) {
        if (auto* below = child->Rect()) below->Follow();
    }
    if (!resized) {
        // Only the pivot has moved. Meshes count from the pivot, so they must be built again.
        for (auto* graphic : node.GetAll<Graphic>()) graphic->MarkDirty();
        return;
    }
    Layout::Resized(node);
    node.RectChanged();
}

void RectTransform::SetFrame(Vec2 size) {
    anchorMin.Store({});
    anchorMax.Store({});
    sizeDelta.Store(size);
    Follow();
}

void RectTransform::SetSizeKeepingAnchors(int axis, float size) {
    Vec2 delta = *sizeDelta;
    Vec2 span = (*anchorMax - *anchorMin) * ParentSize();
    if (axis == 0) {
        delta.x = size - span.x;
    } else {
        delta.y = size - span.y;
    }
    sizeDelta = delta;
}

void RectTransform::SetSize(Vec2 size) {
    sizeDelta = size - (*anchorMax - *anchorMin) * ParentSize();
}

void RectTransform::SetEdges(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newOffsetMin, Vec2 newOffsetMax) {
    anchorMin.Store(newAnchorMin);
    anchorMax.Store(newAnchorMax);
    offsetMin.Store(newOffsetMin);
    offsetMax.Store(newOffsetMax);
    OnPropertyChanged(&offsetMin);
}
void RectTransform::SetSpan(int axis, float low, float size) {
    Vec2 parent = ParentSize();
    Vec2 min = offsetMin;
    Vec2 max = offsetMax;
    if (axis == 0) {
        min.x = low - anchorMin->x * parent.x;
        max.x = low + size - anchorMax->x * parent.x;
    } else {
        min.y = low - anchorMin->y * parent.y;
        max.y = low + size - anchorMax->y * parent.y;
    }
    if (min != *offsetMin || max != *offsetMax) SetEdges(anchorMin, anchorMax, min, max);
}
void RectTransform::Fill() {
    SetEdges({}, {1, 1}, {}, {});
}

std::array<Vec3, 4> RectTransform::Corners() const {
    Vec2 min = _rect.Min();
    Vec2 max = _rect.Max();
    return {ToWorld(min), ToWorld({min.x, max.y}), ToWorld(max), ToWorld({max.x, min.y})};
}

Rect RectTransform::WorldRect() const {
    auto corners = Corners();
    Vec2 min = corners[0].Flat();
    Vec2 max = min;
    for (auto& c : corners) {
        min = {std::min(min.x, c.x), std::min(min.y, c.y)};
        max = {std::max(max.x, c.x), std::max(max.y, c.y)};
    }
    return Rect::Between(min, max);
}

}
