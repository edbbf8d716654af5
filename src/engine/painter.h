// One camera's pass over the tree: each running component says what it shows, or what can be touched. What it sets here
// holds for its node and everything below.
#pragma once
#include "engine/camera.h"
#include "engine/material.h"
#include "engine/vertex_buffer.h"

namespace Engine {

namespace Raster {
struct Mask;
struct Command;
}

// What a pointer meets: the component that offered itself, seen by that camera.
struct Hit {
    Component* component;
    Engine::Camera* camera;
};

class Painter {
public:
    explicit Painter(Engine::Camera& camera, std::optional<Vec2> touched = {});
    ~Painter();

    Engine::Camera& camera;

    // ---- For everything below the node under way ----
    struct State {
        float alpha = 1;
        bool seen = true;      // by this camera
        bool touchable = true;
        int group = -1;        // what is drawn together with its canvas; -1: each on its own
        Rect clip;             // pixels, y downwards
        std::shared_ptr<const Raster::Mask> mask;
    } state;
    void Clip(const Transform& place, const Rect& local);                       // to the rectangle
    void Mask(const VertexBuffer& mesh, const Transform& place, const Texture& texture);  // to the picture
    void OpenGroup(int layer, int order, const Transform& place);               // a canvas: its graphics in the tree's order

    // ---- What the component shows ----
    struct Surface {
        const Texture* texture = nullptr;  // null: plain colours
        const Material* material = nullptr;
        int layer = 0, order = 0;  // used outside canvases
    };
    void Draw(const VertexBuffer& mesh, const Transform& place, const Surface& surface);
    Vec2 ToPixel(Vec3 world) const;  // y downwards

    // ---- What can be touched ----
    bool Picking() const { return _touched.has_value(); }
    Vec2 Touched() const { return *_touched; }  // on the screen
    void Offer(Component& component, int layer = 0, int order = 0);  // it is under the pointer

private:
    friend class Picture;
    struct Work;
    std::unique_ptr<Work> _work;
    std::optional<Vec2> _touched;
};

class Picture {
public:
    // Everything under a point of the screen, topmost first: graphics that take touches, and hit boxes.
    static std::vector<Hit> At(Vec2 screen);
    // Draws what the camera sees of all scenes.
    static void Draw(Camera& camera, Bitmap& into);
};

}
