// The places of nodes. Every node has a Transform. In the user interface, it is a RectTransform.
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
    Property<Vec3> rotation{this};  // in degrees about the axes x, y and z
    Property<Vec3> scale{this, {1, 1, 1}};

    Vec3 WorldPosition() const { return World().offset; }
    void SetWorldPosition(Vec3 world);
    Vec3 WorldRotation() const { return World().RotationDegrees(); }
    void SetWorldRotation(Vec3 degrees);

    const Matrix& World() const;  // leads from the node's coordinates to the world's
    Vec3 ToWorld(Vec3 local) const { return World().TransformPoint(local); }
    Vec3 ToLocal(Vec3 world) const { return World().Inverse().TransformPoint(world); }
    Transform& Root();

    virtual RectTransform* AsRect() { return nullptr; }
    void OnPropertyChanged(const void* property) override;

protected:
    friend Node;
    void MarkMoved();  // marks the world matrices of this node and all nodes below as out of date

private:
    mutable Matrix _world;
    mutable bool _isWorldStale = true;  // true if _world is out of date, and then in all nodes below, too
};

// A rectangle in the rectangle of its parent. anchorMin and anchorMax are points in the parent, from 0 to 1.
// The lower left corner lies offsetMin away from anchorMin, and the upper right corner offsetMax away from
// anchorMax. sizeDelta and anchoredPosition are another way to say this. When one of these properties is
// set, the others follow:
//   sizeDelta = offsetMax − offsetMin       anchoredPosition = offsetMin + sizeDelta · pivot
//   size of the rectangle = distance between the anchors + sizeDelta
class RectTransform final : public Transform {
public:
    using Transform::Transform;

    Property<Vec2> anchorMin{this, {0.5f, 0.5f}};
    Property<Vec2> anchorMax{this, {0.5f, 0.5f}};
    Property<Vec2> pivot{this, {0.5f, 0.5f}};
    Property<Vec2> anchoredPosition{this};  // of the pivot, from the same place between the anchors
    Property<Vec2> sizeDelta{this, {100, 100}};
    Property<Vec2> offsetMin{this, {-50, -50}};
    Property<Vec2> offsetMax{this, {50, 50}};

    const Rect& LocalRect() const { return _rect; }  // relative to the pivot
    Vec2 Size() const { return _rect.Size(); }
    // The smallest upright rectangle around the four corners, in world coordinates.
    Rect WorldRect() const;
    std::array<Vec3, 4> Corners() const;  // in the world: lower left, upper left, upper right, lower right
    void SetSizeKeepingAnchors(int axis, float size);  // axis 0: the width, 1: the height
    void SetSize(Vec2 size);
    void SetEdges(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newOffsetMin, Vec2 newOffsetMax);
    // Places the rectangle on one axis, at the distance `low` from the parent's left or lower edge.
    void SetSpan(int axis, float low, float size);
    void FillParent();  // covers the whole parent

    // Sets the size of a root, which has no parent to follow. Its canvas calls this.
    void SetRootSize(Vec2 size);

    RectTransform* AsRect() override { return this; }
    void OnPropertyChanged(const void* property) override;

private:
    friend Node;
    // Calculates _rect and position from the anchors and the parent, then those of all nodes below.
    void UpdateRect();
    Vec2 ParentSize() const;
    Vec2 AnchorReference() const;  // the point in the parent from which anchoredPosition counts
    Rect _rect{-50, -50, 100, 100};
};

}
