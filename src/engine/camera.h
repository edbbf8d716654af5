// A camera looks at the world along the z axis, and draws what it sees onto the screen or into a texture. If
// there are several cameras, those with a lower depth draw first.
//
// Points on the screen are in pixels, from its lower left corner. Points in the viewport go from 0 to 1.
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
    Property<Engine::Rect> viewport{this, {0, 0, 1, 1}};  // the part of the screen that the camera fills
    Property<Clear> clear{this, Clear::Nothing};
    Property<Color> background{this, {0, 0, 0, 0}};
    Property<Ref<Texture>> target{this};  // replaces the screen

    // Returns the first camera that is tagged "MainCamera", or else the first camera. If there are none,
    // returns Interface().
    static Camera& Main();
    // Returns the camera for all canvases that name no other. One unit of its world is one unit of the
    // canvas.
    static Camera& Interface();
    // Returns the camera that draws the node's canvas, or else the first one that sees the node.
    static Camera& Of(const Node& node);
    static std::vector<Camera*> All();  // enabled cameras, in the order in which they draw

    Vec2 ScreenSize() const;  // the size of the target, if there is one
    Engine::Rect PixelRect() const;  // the part of the screen that the viewport stands for
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec3 screen) const;  // z: the distance from the camera
    Vec3 ViewportToWorld(Vec3 viewport) const;
    // The point of the node's plane that is seen at this point of the screen, in the node's coordinates.
    Vec2 ScreenToLocal(Vec2 screen, const Transform& place) const;
    bool Sees(const Node& node) const;  // whether the mask contains the node's layer

    // Draws a picture now, into a new texture of this size.
    Ref<Texture> Render(int width, int height);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}
