/*
 * Works out the bounds of what is drawn in the world and turns it into triangles for the painter.
 * Sprites, meshes and trails are given as vertices in the node's own coordinates to DrawMesh(),
 * which adds material and order and passes on the node's transform. Nothing is drawn while the
 * painter is picking. A trail keeps state between frames: OnLateTick() or SetPoints() updates its
 * points and time, and OnDraw() only reads them.
 */
#include "engine/renderer.h"

#include "engine/app.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/sprite_mesh.h"

namespace Engine {

Material& Renderer::OwnMaterial() {
    // The flag lets only the first call replace the material, so references returned earlier still
    // lead to the one in use.
    if (!std::exchange(_hasOwnMaterial, true)) material = *material ? (*material)->Copy() : Make<Material>();
    return **material;
}

// Returns the smallest upright rectangle around some points of a node, in world coordinates.
static Rect BoundsAround(const Transform& transform, std::span<const Vec3> points) {
    if (points.empty()) return {transform.WorldPosition().x, transform.WorldPosition().y, 0, 0};
    Vec2 min{1e9f, 1e9f};
    // The limits start the wrong way round, so that the first point sets both of them.
    Vec2 max = -min;
    for (Vec3 point : points) {
        Vec3 world = transform.ToWorld(point);
        min = {std::min(min.x, world.x), std::min(min.y, world.y)};
        max = {std::max(max.x, world.x), std::max(max.y, world.y)};
    }
    return Rect::Between(min, max);
}

// Draws triangles with the renderer's material and in its order. They show the sprite, or else the
// material's texture.
static void DrawMesh(
    Painter& painter, const Renderer& renderer, const VertexBuffer& mesh, const Sprite* sprite = nullptr) {
    Painter::Surface surface;
    surface.material = renderer.material->Get();
    surface.layer = renderer.sortingLayer;
    surface.order = renderer.sortingOrder;
    surface.sortsInCanvas = true;
    if (sprite) {
        surface.texture = sprite->texture;
        surface.uv = sprite->OuterUv();
    } else if (surface.material) {
        surface.texture = surface.material->MainTexture();
    }
    painter.Draw(mesh, *renderer.Place(), surface);
}

// ---- Sprites ----

Rect SpriteRenderer::LocalBounds() const {
    if (!*sprite) return {};
    Vec2 extent = *drawMode == DrawMode::Simple ? (*sprite)->Size() : *size;
    Vec2 pivot = (*sprite)->pivot;
    // The node's origin lies at the pivot: a size of 100 × 40 with the pivot {0.5, 0} gives x from
    // −50 to 50 and y from 0 to 40.
    return {-pivot.x * extent.x, -pivot.y * extent.y, extent.x, extent.y};
}

Rect SpriteRenderer::Bounds() const {
    Engine::Rect r = LocalBounds();
    return BoundsAround(
        *Place(), std::array<Vec3, 4>{r.Min(), Vec2{r.x, r.Max().y}, r.Max(), Vec2{r.Max().x, r.y}});
}

void SpriteRenderer::OnDraw(Painter& painter) {
    if (painter.IsPicking() || !painter.state.isSeen || !*sprite) return;
    auto& picture = **sprite;
    VertexBuffer mesh;
    switch (*drawMode) {
        case DrawMode::Simple: SpriteMesh::AddSimple(mesh, picture, LocalBounds(), *color); break;
        case DrawMode::Sliced:
            SpriteMesh::AddSliced(mesh, picture, LocalBounds(), *color, picture.pixelsPerUnit);
            break;
        case DrawMode::Tiled:
            SpriteMesh::AddTiled(mesh, picture, LocalBounds(), *color, picture.pixelsPerUnit);
            break;
    }
    // Mirrors at the node's origin, which is the pivot: a picture from −25 to 75 then reaches from
    // −75 to 25.
    for (auto& v : mesh.vertices) {
        if (*flipX) v.position.x = -v.position.x;
        if (*flipY) v.position.y = -v.position.y;
    }
    DrawMesh(painter, *this, mesh, &picture);
}

// ---- Meshes ----

Rect MeshRenderer::Bounds() const {
    std::vector<Vec3> points;
    if (auto* filter = node->Get<MeshFilter>()) {
        for (auto& v : filter->mesh.vertices) points.push_back(v.position);
    }
    return BoundsAround(*Place(), points);
}

void MeshRenderer::OnDraw(Painter& painter) {
    auto* filter = node->Get<MeshFilter>();
    if (painter.IsPicking() || !filter) return;
    DrawMesh(painter, *this, filter->mesh);
}

// ---- Trails ----

void TrailRenderer::SetPoints(std::span<const Point> points, double now) {
    if (points.empty() && _points.empty()) return;
    _points.assign(points.begin(), points.end());
    _now = now;
    App::RequestRedraw();
}

void TrailRenderer::OnLateTick() {
    const double now = Time::Now();
    _now = now;
    // Read before old points are removed: when the last one goes, one more redraw is needed to
    // wipe the trail away.
    const bool hadPoints = !_points.empty();
    while (!_points.empty() && now - _points.back().creationTime > time) _points.pop_back();
    Vec3 place = Place()->WorldPosition();
    // With a width of 10, the node must be more than 2.5 away from the newest point before another
    // is added.
    const bool hasMoved = _points.empty() || (place - _points.front().place).Length() > *width / 4;
    if (*emitting && hasMoved) _points.push_front({place, now});
    if (!_points.empty() || hadPoints) App::RequestRedraw();
}

void TrailRenderer::OnDraw(Painter& painter) {
    if (painter.IsPicking() || _points.size() < 2) return;
    VertexBuffer mesh;
    for (size_t i = 0; i < _points.size(); ++i) {
        float along = float((_now - _points[i].creationTime) / std::max<float>(time, 1e-3f));
        // The band's direction at a point runs between its neighbours on both sides. The first and
        // the last point stand in for the neighbour they lack.
        Vec3 from = _points[i ? i - 1 : 0].place;
        Vec3 to = _points[std::min(i + 1, _points.size() - 1)].place;
        Vec3 direction = to - from;
        float length = std::max(direction.Length(), 1e-4f);
        float halfWidth = width / 2 * (widthCurve->keys.empty() ? 1 : widthCurve->Evaluate(along));
        Vec3 side = Vec3(-direction.y, direction.x) * (halfWidth / length);
        Color32 color = gradient->Evaluate(along);
        for (float v : {1.f, 0.f}) {
            // Points are kept in world coordinates, but the painter applies the node's transform.
            // Converting them back leaves the trail in place while the node moves on.
            mesh.AddVertex({.position = Place()->ToLocal(_points[i].place + side * (v * 2 - 1)),
                .color = color,
                .uv0 = {along, v},
                .uv1 = {}});
        }
        if (i == 0) continue;
        const auto n = uint32_t(mesh.VertexCount());
        // With two points, n is 4: vertices 0 and 1 are the edges at the newer point, 2 and 3
        // those at the older one. The triangles 0 1 3 and 3 2 0 fill the band between them.
        mesh.AddTriangle(n - 4, n - 3, n - 1);
        mesh.AddTriangle(n - 1, n - 2, n - 4);
    }
    DrawMesh(painter, *this, mesh);
}

}
