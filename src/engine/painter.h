// One camera's pass over the tree: each running component says what it shows, or what can be touched. What it sets here
// holds for its node and everything below.
#pragma once
#include "engine/camera.h"
#include "engine/material.h"
#include "engine/raster.h"
#include "engine/redraw.h"
#include "engine/sorting.h"
#include "engine/vertex_buffer.h"

namespace Engine {

// What a pointer meets: the component that offered itself, seen by that camera.
struct Hit {
    Component* component;
    Engine::Camera* camera;
};

class Painter {
public:
    // Everything under a point of the screen, topmost first: graphics that take touches, and hit boxes.
    static std::vector<Hit> At(Vec2 screen);
    // Draws what the cameras see of all scenes, each above the one before. `into` is their whole screen or target, and shows
    // what is `shown`: only where that has changed is drawn. Says where.
    static std::vector<Raster::Area> Draw(
        std::span<Camera* const> cameras, Color32 ground, Bitmap& into, std::vector<Piece>& shown);

    Engine::Camera& camera;

    // ---- For everything below the node under way ----
    struct State {
        Color tint;  // multiplies every colour
        Vec3 hsv{0, 1, 1};  // likewise hue, saturation and value of what has a material with these
        bool seen = false;  // by this camera
        bool touchable = true;  // not behind a group that lets touches through
        int group = -1;  // what is drawn together, in the tree's order; -1: each component on its own
        Raster::Area clip;
        std::shared_ptr<const Raster::Mask> mask;
    } state;
    void Clip(const Transform& place, const Rect& local);
    void Unclip() { state.clip = _screen, state.mask = nullptr; }
    // `last` is what came of it before: it serves again while nothing has changed.
    void ClipToPicture(const VertexBuffer& mesh, const Transform& place, const Texture* texture,
        std::shared_ptr<const Raster::Mask>& last);
    void OpenGroup(SortingLayer layer, int order, const Transform& place);

    // ---- What the component shows ----
    struct Surface {
        Ref<Texture> texture;  // none: the vertices' colours alone
        // the part of it that may be seen: neighbours in an atlas never shine through
        Rect uv{0, 0, 1, 1};
        const Material* material = nullptr;
        SortingLayer layer{};  // where it lies among others, outside canvases
        int order = 0;
        bool sorted = false;  // also within one, unless both are 0
    };
    void Draw(const VertexBuffer& mesh, const Transform& place, const Surface& surface);

    // Texts place their letters on whole pixels: they ask where a point comes to lie, and draw there.
    struct Projection {
        Vec2 right, up, ahead, offset;
        Vec2 operator()(Vec3 p) const { return right * p.x + up * p.y + ahead * p.z + offset; }
    };
    Projection Project(const Transform& place) const;  // from its coordinates to pixels, y downwards
    // four corners each
    void DrawPixels(std::span<const Raster::Corner> quads, const Transform& place, const Surface& surface);
    // as it is drawn here: faded and premultiplied
    Color32 Shade(Color32 color, const Material* material) const;

    // ---- What can be touched ----
    bool Picking() const { return _touched.has_value(); }
    Vec2 Touched() const { return *_touched; }  // on the screen
    // The component lies under the pointer; it counts unless it is cut off here.
    void Offer(Component& component, const Transform& place, SortingLayer layer = {}, int order = 0);

private:
    struct Group {
        SortingLayer layer;
        int order;
        float depth;
    };
    struct Command {
        Ref<Texture> texture;
        Rect uv;
        std::shared_ptr<const Raster::Mask> mask;
        std::optional<Raster::Effect> effect;
        int group;
        size_t first, count;  // in _corners: four for a quad
        bool quads;
        Piece piece;
        bool replace = false;
    };
    struct Offered {
        int group;
        Component* component;
    };

    Painter(Camera& camera, Raster::Area screen, std::optional<Vec2> touched);
    void Walk(Node& node);
    void WalkAll();
    int GroupFor(SortingLayer layer, int order, bool sorted, const Transform& place);
    void Add(
        const Surface& surface, const Transform& place, size_t first, bool quads, const Raster::Area& area);
    void Clear(Color32 color);
    template <class T>
    void Sort(std::vector<T>& items) const;

    Raster::Area _screen;
    std::optional<Vec2> _touched;
    std::vector<Group> _groups;
    std::vector<Command> _commands;
    std::vector<Raster::Corner> _corners, _projected;
    std::vector<Offered> _offered;
};

}
