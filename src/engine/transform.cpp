/*
 * Works out where nodes and their rectangles are. World matrices are calculated when they are
 * asked for, and kept until the node or one above it moves. When a property of a rectangle is set,
 * OnPropertyChanged brings the others into line silently, so that they don't call it again. Then
 * UpdateRect calculates the rectangle and goes down to the children, which depend on it.
 */
#include "engine/app.h"
#include "engine/graphic.h"
#include "engine/layout.h"
#include "engine/node.h"

namespace Engine {

const Matrix& Transform::World() const {
    if (_isWorldStale) {
        _world = Matrix::Of(position, rotation, scale);
        // This also brings the matrices of all parents up to date. So a node that is up to date
        // never has a stale one above it, and MarkMoved relies on that.
        if (auto* parent = node.Parent()) _world = parent->Place().World() * _world;
        _isWorldStale = false;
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
    // The parent's turn is taken back from the wanted one. Its position and scale are left out,
    // because they would disturb the angles.
    Matrix outer = Matrix::Of({}, parent->Place().WorldRotation(), {1, 1, 1});
    rotation = (outer.Inverse() * Matrix::Of({}, degrees, {1, 1, 1})).RotationDegrees();
}

Transform& Transform::Root() {
    Node* top = &node;
    while (top->Parent()) top = top->Parent();
    return top->Place();
}

void Transform::MarkMoved() {
    App::RequestRedraw();
    // All nodes below are stale already, so the walk can end here. Moving a node many times before
    // it is drawn costs little.
    if (_isWorldStale) return;
    _isWorldStale = true;
    for (auto& child : node._children) child->Place().MarkMoved();
}

void Transform::OnPropertyChanged(const void*) {
    MarkMoved();
}

// ---- RectTransform ----

Vec2 RectTransform::ParentSize() const {
    auto* parent = node.Parent();
    auto* rect = parent ? parent->Rect() : nullptr;
    return rect ? rect->Size() : Vec2();
}

Vec2 RectTransform::AnchorReference() const {
    auto* parent = node.Parent();
    auto* rect = parent ? parent->Rect() : nullptr;
    if (!rect) return {};
    // Counts from the parent's pivot, like the positions of its children. In a parent 200 wide
    // with its pivot in the middle, anchors at 0 and 1 and a pivot of 0.5 give −100 + 0 + 100 = 0.
    return rect->_rect.Min() + *anchorMin * rect->Size() + (*anchorMax - *anchorMin) * *pivot * rect->Size();
}

void RectTransform::OnPropertyChanged(const void* property) {
    if (property == &rotation || property == &scale) return MarkMoved();
    if (property == &position) {
        anchoredPosition.SetSilently(position->Flat() - AnchorReference());
    } else if (property == &offsetMin || property == &offsetMax) {
        // The size comes first, because the next line needs it. Offsets of −50 and 150 with a
        // pivot of 0.5 give a size of 200 and an anchored position of −50 + 100 = 50.
        sizeDelta.SetSilently(*offsetMax - *offsetMin);
        anchoredPosition.SetSilently(*offsetMin + *sizeDelta * *pivot);
    }
    // By now sizeDelta and anchoredPosition are right, whichever property was set, and the offsets
    // follow from them.
    offsetMin.SetSilently(*anchoredPosition - *sizeDelta * *pivot);
    offsetMax.SetSilently(*offsetMin + *sizeDelta);
    MarkMoved();
    UpdateRect();
}

// Compares with a tolerance. When edges are calculated in another way, they can differ by rounding errors.
// If these counted as a change, a page could be arranged again in every frame.
static bool AreAlike(Vec2 a, Vec2 b) {
    constexpr float tolerance = 1e-3f;
    return std::abs(a.x - b.x) < tolerance && std::abs(a.y - b.y) < tolerance;
}

void RectTransform::UpdateRect() {
    Vec2 size = (*anchorMax - *anchorMin) * ParentSize() + *sizeDelta;
    Rect rect{-pivot->x * size.x, -pivot->y * size.y, size.x, size.y};
    Vec3 place(AnchorReference() + *anchoredPosition, position->z);
    // Set silently, because OnPropertyChanged would call this method again. The depth z is kept,
    // since anchors say nothing about it.
    if (place != *position) {
        position.SetSilently(place);
        MarkMoved();
    }
    const bool resized = !AreAlike(rect.Size(), _rect.Size());
    // The children's rectangles depend on this one but not on its position, so they needn't be
    // visited after a mere move.
    if (!resized && AreAlike(rect.Min(), _rect.Min())) return;
    // Must be stored before the loop, as the children read it through ParentSize and
    // AnchorReference.
    _rect = rect;
    App::RequestRedraw();
    for (auto& child : node._children) {
        if (auto* below = child->Rect()) below->UpdateRect();
    }
    if (!resized) {
        // Only the pivot has moved. Meshes count from the pivot, so they must be built again.
        for (auto* graphic : node.GetAll<Graphic>()) graphic->MarkDirty();
        return;
    }
    Layout::MarkResized(node);
    node.NotifyRectChanged();
}

void RectTransform::SetRootSize(Vec2 size) {
    // With both anchors in one point, the span between them is 0 and sizeDelta is the whole size.
    anchorMin.SetSilently({});
    anchorMax.SetSilently({});
    sizeDelta.SetSilently(size);
    UpdateRect();
}

void RectTransform::SetSizeKeepingAnchors(int axis, float size) {
    Vec2 delta = *sizeDelta;
    Vec2 span = (*anchorMax - *anchorMin) * ParentSize();
    if (axis == 0) {
        delta.x = size - span.x;
    } else {
        delta.y = size - span.y;
    }
    // A span of 300 and a wanted size of 200 give −100. The other axis keeps its value.
    sizeDelta = delta;
}

void RectTransform::SetSize(Vec2 size) {
    sizeDelta = size - (*anchorMax - *anchorMin) * ParentSize();
}

void RectTransform::SetEdges(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newOffsetMin, Vec2 newOffsetMax) {
    anchorMin.SetSilently(newAnchorMin);
    anchorMax.SetSilently(newAnchorMax);
    offsetMin.SetSilently(newOffsetMin);
    offsetMax.SetSilently(newOffsetMax);
    // The four values were set silently, so the rectangle is calculated only once. Naming an
    // offset makes the offsets count, and sizeDelta and anchoredPosition follow them.
    OnPropertyChanged(&offsetMin);
}
void RectTransform::SetSpan(int axis, float low, float size) {
    Vec2 parent = ParentSize();
    Vec2 min = offsetMin;
    Vec2 max = offsetMax;
    if (axis == 0) {
        // In a parent 400 wide with both anchors at 0.5, low = 100 and size = 50 give offsets of
        // −100 and −50.
        min.x = low - anchorMin->x * parent.x;
        max.x = low + size - anchorMax->x * parent.x;
    } else {
        min.y = low - anchorMin->y * parent.y;
        max.y = low + size - anchorMax->y * parent.y;
    }
    if (min != *offsetMin || max != *offsetMax) SetEdges(anchorMin, anchorMax, min, max);
}
void RectTransform::FillParent() {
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
    // In a turned rectangle, any corner can be the outermost one, so all are compared.
    for (auto& c : corners) {
        min = {std::min(min.x, c.x), std::min(min.y, c.y)};
        max = {std::max(max.x, c.x), std::max(max.y, c.y)};
    }
    return Rect::Between(min, max);
}

}
