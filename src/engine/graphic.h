// Whatever shows triangles in its node's rectangle: pictures, texts, and what screens draw themselves.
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
    Property<bool> raycastTarget{this, true};  // pointers meet it
    Property<int> sortingOrder{this, 0};       // outside canvases
    Property<SortingLayer> sortingLayer{this, SortingLayer::Default};

    void MarkDirty();  // the mesh is built anew before the next drawing
    const VertexBuffer& Mesh();
    Engine::Rect PixelRect() const;  // on the screen, from its lower left corner

    // What its mesh is covered with, and the part of that which may be seen.
    virtual Ref<Texture> MainTexture() const { return {}; }
    virtual Engine::Rect TextureArea() const { return {0, 0, 1, 1}; }

    // Is the point of the screen on it? The rectangle, unless a class knows better.
    virtual bool HitTest(Vec2 screen, const Engine::Camera& camera) const;

protected:
    virtual void BuildMesh(VertexBuffer& mesh);  // of this graphic alone; starts empty
    VertexBuffer& BuiltMesh() { return Mesh(), _mesh; }
    virtual void UpdateMaterial() {}             // before the first drawing with another material

    void OnRectChanged() override { MarkDirty(); }
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    friend class Mask;
    VertexBuffer _mesh;
    bool _dirty = true, _materialDirty = true;
    bool _maskOnly = false;  // gives a mask its shape and is not shown itself
};

// Changes the mesh of the graphic on the same node after it is built.
class MeshModifier : public Component {
public:
    virtual void Modify(VertexBuffer& mesh) = 0;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPropertyChanged(const void* property) override;
};

}
