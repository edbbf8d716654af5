// Components that draw nodes in the world, which have no rectangle: pictures, meshes and trails.
#pragma once
#include "engine/gradient.h"
#include "engine/graphic.h"

namespace Engine {

class Renderer : public Component {
public:
    static void Describe(PartFields& f);

    Property<Ref<Material>> material{this};
    Property<int> sortingOrder{this, 0};
    Property<SortingLayer> sortingLayer{this, SortingLayer::Default};

    Material& OwnMaterial();  // a copy of the material for this component alone, made by the first call
    virtual Engine::Rect Bounds() const { return {}; }  // in world coordinates

private:
    bool _hasOwnMaterial = false;
};

class SpriteRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    enum class DrawMode : uint8_t { Simple, Sliced, Tiled };

    Property<Ref<Sprite>> sprite{this};
    Property<Color> color{this};
    Property<DrawMode> drawMode{this, DrawMode::Simple};
    Property<Vec2> size{this, {1, 1}};  // used unless drawMode is Simple
    Property<bool> flipX{this, false};
    Property<bool> flipY{this, false};

    Engine::Rect Bounds() const override;

protected:
    void OnDraw(Painter& painter) override;

private:
    Engine::Rect LocalBounds() const;
};
ENUM_NAMES(SpriteRenderer::DrawMode, Simple, Sliced, Tiled)

// Holds the mesh that a MeshRenderer on the same node draws.
class MeshFilter : public Component {
public:
    static void Describe(PartFields& f);
    VertexBuffer mesh;  // call App::RequestRedraw() after a change
};

class MeshRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    Engine::Rect Bounds() const override;

protected:
    void OnDraw(Painter& painter) override;
};

// Draws a band behind its node, along the way that the node has taken in the last `time` seconds.
class TrailRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    Property<float> time{this, 0.5f};
    Property<float> width{this, 10};
    // A factor for the width. 0 is at the node, 1 at the end of the trail.
    Property<Curve> widthCurve{this};
    Property<Gradient> gradient{this};
    Property<bool> emitting{this, true};

    void Clear() { _points.clear(); }

protected:
    struct Point {
        Vec3 place;
        double creationTime;
    };
    // Replaces the trail's points, the newest first. `now` is on the same clock as the times of the points.
    void SetPoints(std::span<const Point> points, double now);
    void OnEnabled() override { Clear(); }
    void OnLateTick() override;
    void OnDraw(Painter& painter) override;

private:
    std::deque<Point> _points;  // newest first
    double _now = 0;  // the time on the clock that the points use
};

}
