// What is seen of scene nodes without a rectangle: pictures, meshes, trails.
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

    Material& OwnMaterial();  // a copy for this renderer, made at the first call
    virtual Engine::Rect Bounds() const { return {}; }  // in the world

private:
    bool _own = false;
};

class SpriteRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    enum class DrawMode : uint8_t { Simple, Sliced, Tiled };

    Property<Ref<Sprite>> sprite{this};
    Property<Color> color{this};
    Property<DrawMode> drawMode{this, DrawMode::Simple};
    Property<Vec2> size{this, {1, 1}};  // sliced and tiled
    Property<bool> flipX{this, false};
    Property<bool> flipY{this, false};

    Engine::Rect Bounds() const override;

protected:
    void OnDraw(Painter& painter) override;

private:
    Engine::Rect Local() const;
};
ENUM_NAMES(SpriteRenderer::DrawMode, Simple, Sliced, Tiled)

class MeshFilter : public Component {
public:
    static void Describe(PartFields& f);
    VertexBuffer mesh;  // App::PictureChanged() after changes
};

class MeshRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    Engine::Rect Bounds() const override;

protected:
    void OnDraw(Painter& painter) override;
};

// A band along the way that the node took lately.
class TrailRenderer : public Renderer {
public:
    static void Describe(PartFields& f);

    Property<float> time{this, 0.5f};  // how long a point stays
    Property<float> width{this, 10};
    Property<Curve> widthCurve{this};  // along the trail, 0 at the node; none: constant
    Property<Gradient> gradient{this};
    Property<bool> emitting{this, true};

    void Clear() { _points.clear(); }

protected:
    struct Point {
        Vec3 place;
        double born;
    };
    void Show(std::span<const Point> points, double now);  // newest first
    void OnEnabled() override { Clear(); }
    void OnLateTick() override;
    void OnDraw(Painter& painter) override;

private:
    std::deque<Point> _points;  // newest first
    double _now = 0;            // by the clock that the points go by
};

}
