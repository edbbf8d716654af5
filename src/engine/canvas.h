// The user interface's roots and the components that act on everything below them.
#pragma once
#include "engine/camera.h"
#include "engine/sorting.h"

namespace Engine {

namespace Raster {
struct Mask;
}

// A canvas that is not below another fits a reference size of 732 × 1300 units into the screen, whatever its size: one
// of the sides is exact, the other may be longer. One within another is drawn in its place unless it has an order of its
// own.
class Canvas : public Component {
public:
    static void Describe(PartFields& f);

    static constexpr Vec2 Reference{732, 1300};

    Canvas() { _drawsFirst = true; }

    Property<bool> overrideSorting{this, false};
    Property<int> sortingOrder{this, 0};
    Property<SortingLayer> sortingLayer{this, SortingLayer::Default};
    // who draws it and all below; none: the interface's own camera
    Property<Weak<Engine::Camera>> camera{this};
    // keeps its own place and size in the scene; seen by every camera
    Property<bool> inWorld{this, false};

    bool IsRoot() const;
    Canvas& Root();
    Engine::Camera& DrawnBy() const;
    float UnitInPixels() const;
    static void FitAll();  // after a change of the screen or of a camera

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    void Fit();
};

class CanvasGroup : public Component {
public:
    static void Describe(PartFields& f);

    CanvasGroup() { _drawsFirst = true; }

    Property<float> alpha{this, 1};
    Property<bool> interactable{this, true};
    Property<bool> blocksRaycasts{this, true};
    Property<bool> ignoreParentGroups{this, false};

    static bool Interactable(const Node& node);  // as all groups above say

protected:
    void OnDraw(Painter& painter) override;
};

// Cuts off what lies outside the node's rectangle: seen and touched.
class RectMask : public Component {
public:
    static void Describe(PartFields& f);

    Property<Edges> padding{this};

protected:
    void OnDraw(Painter& painter) override;
};

// Shows its children only where the picture of the node's own graphic is.
class Mask : public Component {
public:
    static void Describe(PartFields& f);

    Property<bool> showMaskGraphic{this, true};

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

private:
    std::shared_ptr<const Raster::Mask> _painted;
};

}
