// Looks at the world, straight along z. Several draw at once, the lower depth first; each onto the screen or a texture.
// Points on the screen count pixels from its lower left corner; those in a viewport go from 0 to 1.
#pragma once
#include "engine/component.h"
#include "engine/sprite.h"

namespace Engine {

class Camera : public Component {
public:
    static void Describe(PartFields& f);

    enum class Clear : uint8_t { Nothing, Color };

    Property<float> size{this, 650};  // half the height of what it sees, in units of the world
    Property<float> depth{this, 0};
    Property<int> mask{this, -1};  // bit n: sees nodes of layer n
    Property<Engine::Rect> viewport{this, {0, 0, 1, 1}};  // its part of the screen
    Property<Clear> clear{this, Clear::Nothing};
    Property<Color> background{this, {0, 0, 0, 0}};
    Property<Ref<Texture>> target{this};  // draws there instead of onto the screen

    // the first one tagged "MainCamera", or else the first; without any the interface's
    static Camera& Main();
    // draws canvases that name no other; one unit of its world is one of the canvas
    static Camera& Interface();
    static Camera& Of(const Node& node);  // the one that draws its canvas, or the first that sees it
    static std::vector<Camera*> All();  // enabled, in the order in which they draw

    Vec2 ScreenSize() const;  // or of its target
    Engine::Rect PixelRect() const;  // its part of that
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec3 screen) const;  // z: the distance from the camera
    Vec3 ViewportToWorld(Vec3 viewport) const;
    Vec3 ScreenToViewport(Vec3 screen) const;
    Vec3 ViewportToScreen(Vec3 viewport) const;
    // The point of the node's plane that is seen at this point of the screen, in the node's coordinates.
    Vec2 ScreenToLocal(Vec2 screen, const Transform& place) const;
    bool Sees(const Node& node) const;  // its layer

    // Draws now, into a new texture of that size.
    Ref<Texture> Render(int width, int height);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}
