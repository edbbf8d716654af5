// Goes through the tree of nodes for one camera. Each running component tells what it shows, or whether a
// pointer hits it. The state that it sets holds for its node and everything below.
#pragma once
#include "engine/camera.h"
#include "engine/material.h"
#include "engine/raster.h"
#include "engine/redraw.h"
#include "engine/sorting.h"
#include "engine/vertex_buffer.h"

namespace Engine {

// A component that a pointer hits, and the camera that shows it.
struct Hit {
    Component* component;
    Engine::Camera* camera;
};

// What a bitmap shows already, so that only changes are drawn.
struct Shown {
    std::vector<Piece> pieces;
    // While a popup opens, the whole picture changes, but not the page below. So `kept` shows the lowest
    // pieces, which needn't be drawn again. It takes as much memory as the bitmap, until only a part changes.
    Bitmap kept;
    size_t keptCount = 0;  // how many pieces these are; 0 if `kept` is out of date
};

class Painter {
public:
    // Everything that a pointer hits at a point of the screen, topmost first: graphics and hit boxes.
    static std::vector<Hit> HitsAt(Vec2 screen);
    // Draws what the cameras see of all scenes, each camera above the one before it. `into` is their whole
    // screen or target. Only what differs from `shown` is drawn. Returns the changed areas.
    static std::vector<Raster::Area> Draw(
        std::span<Camera* const> cameras, Color32 ground, Bitmap& into, Shown& shown);

    Engine::Camera& camera;

    // ---- What holds for the current node and everything below ----
    struct State {
        Color tint;  // multiplies every colour
        Vec3 hsv{0, 1, 1};  // changes hue (by degrees), saturation and value of materials that have them
        bool isSeen = false;  // whether this camera sees it
        bool isTouchable = true;  // false below a CanvasGroup that lets pointers through
        // What has the same group is drawn in the order of the tree. Without one (−1), outside canvases,
        // each component is sorted on its own.
        int group = -1;
        Raster::Area clip;
        std::shared_ptr<const Raster::Mask> mask;
    } state;
    void Clip(const Transform& place, const Rect& local);
    void Unclip() {
        state.clip = _screen;
        state.mask = nullptr;
    }
    // Hides what lies outside a picture. `last` keeps the mask, which is used again until something changes.
    void ClipToPicture(const VertexBuffer& mesh, const Transform& place, const Texture* texture,
        std::shared_ptr<const Raster::Mask>& last);
    void OpenGroup(SortingLayer layer, int order, const Transform& place);

    // ---- What the component shows ----
    struct Surface {
        Ref<Texture> texture;  // if none, only the vertices' colours are drawn
        // The part of the texture that may be seen, so that its neighbours in an atlas never shine through.
        Rect uv{0, 0, 1, 1};
        const Material* material = nullptr;
        // The order among other things outside canvases.
        SortingLayer layer{};
        int order = 0;
        bool sortsInCanvas =
            false;  // true: the order also counts within canvases, unless layer and order are 0
    };
    void Draw(const VertexBuffer& mesh, const Transform& place, const Surface& surface);

    // Texts place their letters on whole pixels. Project tells them where a point lies, and DrawPixels
    // draws there.
    struct Projection {
        Vec2 right, up, ahead, offset;
        Vec2 operator()(Vec3 p) const { return right * p.x + up * p.y + ahead * p.z + offset; }
    };
    Projection Project(const Transform& place) const;  // from its coordinates to pixels, y downwards
    // Draws quads, with four corners each.
    void DrawPixels(std::span<const Raster::Corner> quads, const Transform& place, const Surface& surface);
    // The colour as it is drawn here: changed by tint and material, and premultiplied.
    Color32 Shade(Color32 color, const Material* material) const;

    // ---- What can be touched ----
    bool IsPicking() const { return _touched.has_value(); }
    Vec2 TouchedPoint() const { return *_touched; }  // on the screen
    // Called by components that the pointer is over. They only count if they aren't clipped or masked there.
    void OfferHit(Component& component, const Transform& place, SortingLayer layer = {}, int order = 0);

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
        size_t first, count;  // its corners in _corners: four for a quad, three for a triangle
        bool quads;
        Piece piece;
        bool replace = false;
    };
    struct OfferedHit {
        int group;
        Component* component;
    };

    Painter(Camera& camera, Raster::Area screen, std::optional<Vec2> touched);
    void VisitNode(Node& node);
    void VisitScenes();
    int FindOrAddGroup(SortingLayer layer, int order, bool sorted, const Transform& place);
    void AddCommand(
        const Surface& surface, const Transform& place, size_t first, bool quads, const Raster::Area& area);
    void AddBackground(Color32 color);  // must come before everything else that this painter draws
    // What must be drawn for a command: nothing if it lies outside the changed area.
    Raster::Shapes ShapesOf(const Command& command, const Raster::Area& changed);
    template <class T>
    void Sort(std::vector<T>& items) const;

    Raster::Area _screen;
    std::optional<Vec2> _touched;
    std::vector<Group> _groups;
    std::vector<Command> _commands;
    std::vector<Raster::Corner> _corners, _projectedCorners;
    std::vector<OfferedHit> _offeredHits;
};

}
