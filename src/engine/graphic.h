// The base class of components that draw triangles in their node's rectangle, such as pictures and texts.
#pragma once
#include "engine/camera.h"
#include "engine/material.h"
#include "engine/sorting.h"
#include "engine/vertex_buffer.h"

namespace Engine {

class Graphic : public Component {
public:
    static void Describe(PartFields& f);

    Property<Color> color{this};
    Property<Ref<Material>> material{this};
    Property<bool> raycastTarget{this, true};  // whether pointers can hit it
    // The order in which graphics outside canvases lie above each other.
    Property<int> sortingOrder{this, 0};
    Property<SortingLayer> sortingLayer{this, SortingLayer::Default};

    void MarkDirty();  // the mesh will be built again before the next picture is drawn
    const VertexBuffer& Mesh();
    Engine::Rect PixelRect() const;  // on the screen, from its lower left corner

    // The texture on the mesh, and the part of it that may be seen.
    virtual Ref<Texture> MainTexture() const { return {}; }
    virtual Engine::Rect TextureArea() const { return {0, 0, 1, 1}; }

    // Whether a point of the screen lies on the graphic. Unless a class overrides this, the rectangle counts.
    virtual bool HitTest(Vec2 screen, const Engine::Camera& camera) const;

protected:
    // Adds the graphic's triangles to the mesh, which is empty before.
    virtual void BuildMesh(VertexBuffer& mesh);
    VertexBuffer& BuiltMesh() {
        Mesh();
        return _mesh;
    }

    void OnRectChanged() override { MarkDirty(); }
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    friend class Mask;
    VertexBuffer _mesh;
    bool _dirty = true;
    bool _isMaskOnly = false;  // the graphic only gives a Mask its shape and isn't shown
};

// Changes the mesh of the graphic on the same node each time that it has been built.
class MeshModifier : public Component {
public:
    virtual void Modify(VertexBuffer& mesh) = 0;

protected:
    void OnEnabled() override { RebuildMesh(); }
    void OnDisabled() override { RebuildMesh(); }
    void OnPropertyChanged(const void* property) override;

private:
    void RebuildMesh() const;
};

}
