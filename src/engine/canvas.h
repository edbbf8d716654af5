// Canvases, which show the user interface, and components that affect their node and everything below it.
#pragma once
#include "engine/camera.h"
#include "engine/sorting.h"

namespace Engine {

namespace Raster {
struct Mask;
}

// A root canvas is scaled so that at least 732 × 1300 of its units fit into the screen; see CanvasSize. A
// canvas below another one is drawn at its place in the tree, unless overrideSorting gives it a layer and
// an order of its own.
class Canvas : public Component {
public:
    static void Describe(PartFields& f);

    static constexpr Vec2 MinSize{732, 1300};

    Canvas() { _drawsFirst = true; }

    Property<bool> overrideSorting{this, false};
    Property<int> sortingOrder{this, 0};
    Property<SortingLayer> sortingLayer{this, SortingLayer::Default};
    // The camera that draws a root canvas and everything below it. If none is set, Camera::Interface()
    // does, or Camera::Main() for a canvas in the world.
    Property<Weak<Engine::Camera>> camera{this};
    // true: the canvas keeps its own place and size in the scene, and every camera that sees its layer
    // draws it.
    Property<bool> inWorld{this, false};

    bool IsRoot() const;
    Canvas& Root();
    Engine::Camera& DrawingCamera() const;
    float PixelsPerUnit() const;
    // Fits all root canvases again, after a change of the screen or of a camera.
    static void FitAll();

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    void Fit();
};

// Sets the opacity of its node and everything below, and whether the player can touch and use them.
class CanvasGroup : public Component {
public:
    static void Describe(PartFields& f);

    CanvasGroup() { _drawsFirst = true; }

    Property<float> alpha{this, 1};
    Property<bool> interactable{this, true};
    Property<bool> blocksRaycasts{this, true};  // false: pointers reach what lies behind
    Property<bool> ignoreParentGroups{this, false};

    // False if a group on the node or above it is not interactable.
    static bool IsInteractable(const Node& node);
    // False if a group on the node or above it lets pointers through.
    static bool IsTouchable(const Node& node);

protected:
    void OnDraw(Painter& painter) override;
};

// Cuts off what lies outside the node's rectangle. Pointers can't touch it there, either.
class RectMask : public Component {
public:
    static void Describe(PartFields& f);

    Property<Edges> padding{this};

protected:
    void OnDraw(Painter& painter) override;
};

// Shows what is below its node only within the shape of the graphic on the same node.
class Mask : public Component {
public:
    static void Describe(PartFields& f);

    Property<bool> showMaskGraphic{this, true};

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

private:
    std::shared_ptr<const Raster::Mask> _lastMask;  // the last shape, used again until it changes
};

}
