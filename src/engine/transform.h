// Where a node is. Every node has a Transform; those of the user interface a RectTransform.
#pragma once
#include "base/object.h"
#include "engine/math.h"
#include "engine/property.h"

namespace Engine {

class Node;
class RectTransform;

class Transform : public Base::Tracked, public PropertyOwner {
public:
    explicit Transform(Node& node) : node(node) {}
    virtual ~Transform() = default;

    Node& node;

    // Relative to the parent.
    Property<Vec3> position{this};
    Property<Vec3> rotation{this};  // degrees about x, y and z
    Property<Vec3> scale{this, {1, 1, 1}};

    Vec3 WorldPosition() const { return World().offset; }
    void SetWorldPosition(Vec3 world);
    Vec3 WorldRotation() const { return World().Degrees(); }
    void SetWorldRotation(Vec3 degrees);

    const Matrix& World() const;  // from here to the world
    Vec3 ToWorld(Vec3 local) const { return World().Point(local); }
    Vec3 ToLocal(Vec3 world) const { return World().Inverse().Point(world); }
    Transform& Root();

    virtual RectTransform* AsRect() { return nullptr; }
    void OnPropertyChanged(const void* property) override;

protected:
    friend Node;
    void Moved();  // the world matrices from here down are stale

private:
    mutable Matrix _world;
    mutable bool _stale = true;  // then everything below is stale, too
};

// A rectangle in its parent's. anchorMin and anchorMax are points in the parent (0 to 1); the rectangle's edges lie
// offsetMin and offsetMax away from them. What is set last holds; the others follow:
//   sizeDelta = offsetMax − offsetMin       anchoredPosition = offsetMin + sizeDelta · pivot
//   size of rect = anchor span + sizeDelta
class RectTransform final : public Transform {
public:
    using Transform::Transform;

    Property<Vec2> anchorMin{this, {0.5f, 0.5f}};
    Property<Vec2> anchorMax{this, {0.5f, 0.5f}};
    Property<Vec2> pivot{this, {0.5f, 0.5f}};
    Property<Vec2> anchoredPosition{this};  // of the pivot, from the anchors' reference point
    Property<Vec2> sizeDelta{this, {100, 100}};
    Property<Vec2> offsetMin{this, {-50, -50}};
    Property<Vec2> offsetMax{this, {50, 50}};

    const Rect& LocalRect() const { return _rect; }  // about the pivot
    Vec2 Size() const { return _rect.Size(); }
    Rect WorldRect() const;  // upright box around the four corners
    std::array<Vec3, 4> Corners() const;  // in the world: lower left, upper left, upper right, lower right
    void SetSizeKeepingAnchors(int axis, float size);  // 0 width, 1 height
    void SetSize(Vec2 size);
    void SetEdges(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newOffsetMin, Vec2 newOffsetMax);
    // `low` from the parent's lower or left edge, whatever the anchors
    void SetSpan(int axis, float low, float size);
    void Fill();  // spans the whole parent

    // The canvas tells a root's rectangle its size; all others follow their parents.
    void SetFrame(Vec2 size);

    RectTransform* AsRect() override { return this; }
    void OnPropertyChanged(const void* property) override;

private:
    friend Node;
    void Follow();  // anew from anchors and parent: rect, position; then the children
    Vec2 ParentSize() const;
    Vec2 Reference() const;
    Rect _rect{-50, -50, 100, 100};
};

}
