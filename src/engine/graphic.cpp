/*
 * Builds a component's mesh, draws it and tells whether a pointer hits it. Changes only set a flag
 * and ask for a redraw; the next Mesh() call rebuilds the triangles and then lets the node's
 * active modifiers change them in turn. OnDraw serves two passes: it offers a hit while the
 * painter is picking, and draws otherwise.
 */
#include "engine/graphic.h"

#include "engine/app.h"
#include "engine/node.h"
#include "engine/painter.h"

namespace Engine {

void Graphic::MarkDirty() {
    _dirty = true;
    App::RequestRedraw();
}

void Graphic::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    // Properties are told apart by address. OnDraw reads these three afresh, so the mesh doesn't
    // depend on them; a change of another property causes a rebuild.
    const bool changesMesh =
        property != &raycastTarget && property != &sortingOrder && property != &sortingLayer;
    if (changesMesh) MarkDirty();
}

const VertexBuffer& Graphic::Mesh() {
    // The flag is cleared before building, so a MarkDirty during the build isn't lost but leads to
    // another one.
    if (std::exchange(_dirty, false)) {
        _mesh.Clear();
        BuildMesh(_mesh);
        for (auto* modifier : node->GetAll<MeshModifier>()) {
            if (modifier->IsActiveAndEnabled()) modifier->Modify(_mesh);
        }
    }
    return _mesh;
}

void Graphic::BuildMesh(VertexBuffer& mesh) {
    mesh.AddQuad(Rect()->LocalRect(), {0, 0, 1, 1}, *color);
}

Rect Graphic::PixelRect() const {
    auto& by = Camera::Of(*node);
    // The bounds start inside out, so the first corner replaces both.
    Vec2 min{1e9f, 1e9f};
    Vec2 max = -min;
    for (Vec3 corner : Rect()->Corners()) {
        Vec3 at = by.WorldToScreen(corner);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    return Rect::Between(min, max);
}

bool Graphic::HitTest(Vec2 screen, const Engine::Camera& camera) const {
    return Rect()->LocalRect().Contains(camera.ScreenToLocal(screen, *Place()));
}

void Graphic::OnDraw(Painter& painter) {
    // Picking comes before the visibility test, so a fully transparent graphic can still be hit.
    if (painter.IsPicking()) {
        if (*raycastTarget && HitTest(painter.TouchedPoint(), painter.camera)) {
            painter.OfferHit(*this, *Place(), sortingLayer, sortingOrder);
        }
        return;
    }
    if (!painter.state.isSeen || painter.state.tint.a <= 0 || _isMaskOnly) return;
    auto& mesh = Mesh();
    painter.Draw(mesh, *Place(), {MainTexture(), TextureArea(), material->Get(), sortingLayer, sortingOrder});
}

void MeshModifier::RebuildMesh() const {
    if (auto* graphic = node->Get<Graphic>()) graphic->MarkDirty();
}
void MeshModifier::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) RebuildMesh();
}

}
