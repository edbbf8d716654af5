/*
 * Turns the scene trees into sorted commands and rasterizes the areas that differ from the last
 * frame. A Painter serves one camera: it walks the nodes, and the components' OnDraw changes
 * `state`, adds commands or offers hits. The static Draw runs a Painter for each camera, sorts its
 * commands and compares their marks with the pieces of the last frame. HitsAt makes the same walk
 * for a touched point and reads the offers instead. Commands find their corners by index in
 * _corners, so sorting leaves the corners where they are.
 */
#include "engine/painter.h"

#include "engine/canvas.h"
#include "engine/scene.h"

namespace Engine {

Painter::Painter(Camera& camera, Raster::Area screen, std::optional<Vec2> touched)
    : camera(camera), _screen(screen), _touched(touched) {
    Rect part = camera.PixelRect();
    float bottom = float(screen.bottom);
    // Camera rectangles count y from the bottom, raster areas from the top. On a screen 1080 high,
    // a part from y = 0 to 540 becomes the rows 540 to 1080.
    state.clip = screen &
        Raster::Area{int(std::lround(part.x)), int(std::lround(bottom - part.Max().y)),
            int(std::lround(part.Max().x)), int(std::lround(bottom - part.y))};
}

// ---- The pass over the tree ----

void Painter::VisitScenes() {
    for (auto& scene : Scene::All()) {
        // The size is read again at each step, so the loop stays within the list if OnDraw adds or
        // removes roots.
        for (size_t i = 0; i < scene->Roots().size(); ++i) VisitNode(*scene->Roots()[i]);
    }
}

// Draws the components with _drawsFirst, then the others, then the children. The state is saved
// first and put back at the end, so a clip, mask or group that a component sets holds for the rest
// of this node and all below it, but not for its siblings.
void Painter::VisitNode(Node& node) {
    if (!node.ActiveInHierarchy()) return;
    State before = state;
    // A group below 0 means that no canvas is open. Within one, isSeen is inherited from the node
    // that opened it.
    if (state.group < 0) state.isSeen = camera.Sees(node);
    for (bool drawsFirst : {true, false}) {
        for (size_t i = 0; i < node.Components().size(); ++i) {
            auto& component = *node.Components()[i];
            if (component._drawsFirst != drawsFirst || !component.IsActiveAndEnabled()) continue;
            try {
                // An exception ends this component's drawing only. What it has already added or
                // set in `state` stays.
                component.OnDraw(*this);
            } catch (...) {
                MainThread::Report(Concat(node.Path(), ": OnDraw"));
            }
        }
    }
    // Outside canvases, each node's own layer decides whether it is seen, so a node below may be seen even if
    // this one isn't.
    const bool isOutsideCanvases = state.group < 0;
    // The group is read after the components have drawn, so a canvas opened on this very node
    // counts already. Clip and ClipToPicture can only narrow the clip, so within a canvas an empty
    // one ends the branch.
    if (isOutsideCanvases || (state.isSeen && !state.clip.Empty())) {
        for (size_t i = 0; i < node.ChildCount(); ++i) VisitNode(node.Child(i));
    }
    state = std::move(before);
}

// Sorts from the bottom to the top: by layer, by order, by distance with the farthest first, and then by
// the order of the tree.
template <class T>
void Painter::Sort(std::vector<T>& items) const {
    auto key = [&](const T& item) {
        auto& g = _groups[size_t(item.group)];
        // The depth is negated to put the farthest first: depths of 5 and 2 give −5 and −2. Groups
        // are numbered in the order of the walk, which settles ties.
        return std::tuple(g.layer, g.order, -g.depth, item.group);
    };
    // It has to be stable, because items of one group have equal keys and must stay in the order
    // in which they were added.
    std::ranges::stable_sort(items, {}, key);
}

// Covers shapes with a texture, in the resolution that fits the first shape best.
static void ApplyTexture(
    Raster::Fill& fill, const Texture& texture, const Rect& uv, std::span<Raster::Corner> corners) {
    float shrink = Raster::ShrinkFactor(corners[0], corners[1], corners[2]);
    // Adding 0.42 moves the steps between levels to factors of about 1.5, 3 and 6: log2(1.5) +
    // 0.42 is just above 1, and a factor of 4 gives level 2. Extreme factors, and those that
    // aren't numbers, fail the test and get level 0.
    auto& pixels = texture.Level(shrink > 1.5f && shrink < 1e4f ? int(std::log2(shrink) + 0.42f) : 0);
    const Vec2 size{float(pixels.width), float(pixels.height)};
    const Vec2 smaller{size.x / texture.Size().x, size.y / texture.Size().y};
    // The corners hold texels of the full size and are scaled in place to the chosen level. So
    // this may run only once for the same corners.
    if (smaller != Vec2{1, 1}) {
        for (auto& corner : corners) {
            corner.u *= smaller.x;
            corner.v *= smaller.y;
        }
    }
    fill.pixels = &pixels;
    fill.repeat = texture.wrap == Texture::Wrap::Repeat;
    const Vec2 from = uv.Min() * size;
    const Vec2 to = uv.Max() * size;
    constexpr float tolerance = 0.01f;
    // Rounds outwards, but forgives small errors: an edge at 15.999 begins at texel 16, and one at
    // 32.001 ends at 32, so no neighbouring texels get in. Y is turned over, because uv counts
    // from the bottom.
    fill.texels = {int(from.x + tolerance), int(size.y - to.y + tolerance), int(std::ceil(to.x - tolerance)),
        int(std::ceil(size.y - from.y - tolerance))};
    fill.texels = fill.texels & Raster::Area{0, 0, pixels.width, pixels.height};
    // A uv rect without any size ends here, and the whole level is used.
    if (fill.texels.Empty()) fill.texels = {0, 0, pixels.width, pixels.height};
}

// A quad that covers the area. A texture on it has its own size and begins at the screen's upper left corner.
static std::array<Raster::Corner, 4> QuadOver(const Raster::Area& area, Color32 color) {
    const auto left = float(area.left);
    const auto top = float(area.top);
    const auto right = float(area.right);
    const auto bottom = float(area.bottom);
    return {{{left, top, left, top, color}, {right, top, right, top, color},
        {right, bottom, right, bottom, color}, {left, bottom, left, bottom, color}}};
}

// Needs at least one area. Painter::Draw returns before this if nothing has changed.
static Raster::Area BoundsOf(std::span<const Raster::Area> areas) {
    Raster::Area bounds = areas[0];
    for (auto& area : areas) {
        bounds = {std::min(bounds.left, area.left), std::min(bounds.top, area.top),
            std::max(bounds.right, area.right), std::max(bounds.bottom, area.bottom)};
    }
    return bounds;
}

Raster::Shapes Painter::ShapesOf(const Command& command, const Raster::Area& changed) {
    // A command outside the changed area still gets an entry, though an empty one, because the
    // shapes must have the same indices as the pieces.
    if ((command.piece.area & changed).Empty()) return {};
    // The shape points into _corners and to the command's mask and effect, so the Painter must
    // stay unchanged until the shapes have been drawn.
    std::span corners(&_corners[command.first], command.count);
    Raster::Fill fill{.texels = {},
        .clip = command.piece.area,
        .mask = command.mask.get(),
        .effect = command.effect ? &*command.effect : nullptr,
        .replace = command.replace};
    if (auto* texture = command.texture.Get()) ApplyTexture(fill, *texture, command.uv, corners);
    return {fill, corners, command.quads};
}

// Decides whether it pays to keep a picture of the lowest pieces, and draws it if there is none yet. `shapes`
// has an entry for each piece. Those before `lowestSeen` are hidden, and the first `sameCount` are the same
// as in the last frame.
static void UpdateKept(Shown& shown, std::span<const Raster::Shapes> shapes, size_t lowestSeen,
    size_t sameCount, const Raster::Area& whole, std::span<const Raster::Area> changed) {
    int64_t changedPixels = 0;
    for (auto& part : changed) changedPixels += part.Pixels();
    const bool hasAllChanged = changedPixels == whole.Pixels();
    const size_t count = shown.keptCount > 0 ? shown.keptCount : sameCount;
    const bool areSeveralSeen = count >= lowestSeen + 2;  // a single one is drawn as fast as `kept`
    if (!hasAllChanged || !areSeveralSeen) {
        shown.keptCount = 0;
        shown.kept = {};
    } else if (shown.keptCount == 0) {
        if (shown.kept.pixels.empty()) shown.kept = Bitmap(whole.right, whole.bottom);
        Raster::Draw(shown.kept, shapes.first(count).subspan(lowestSeen), changed);
        shown.keptCount = count;
    }
}

std::vector<Raster::Area> Painter::Draw(
    std::span<Camera* const> cameras, Color32 ground, Bitmap& into, Shown& shown) {
    const Raster::Area whole{0, 0, into.width, into.height};
    std::deque<Painter> painters;
    // The ground is piece 0, with its colour as the mark. Shapes begin with it too, which keeps
    // both lists in step.
    std::vector<Piece> pieces{{std::bit_cast<uint32_t>(ground), whole}};
    for (Camera* camera : cameras) {
        auto& painter = painters.emplace_back(Painter(*camera, whole, {}));
        // The background has to come before the walk, because AddBackground counts on empty lists.
        if (*camera->clear == Camera::Clear::Color) {
            painter.AddBackground(painter.Shade(*camera->background, nullptr));
        }
        painter.VisitScenes();
        // Sorted before the pieces are taken, so that they are compared and drawn in the same
        // order, from the bottom up.
        painter.Sort(painter._commands);
        for (auto& command : painter._commands) pieces.push_back(command.piece);
    }
    auto changed = ChangedAreas(shown.pieces, pieces, into.width, into.height);
    // Comparing marks is enough, because each command's area is part of its mark. If the old marks
    // are A B C and the new ones A B D C, sameCount is 2.
    auto firstChange = std::ranges::mismatch(shown.pieces, pieces, {}, &Piece::mark, &Piece::mark).in2;
    const auto sameCount = size_t(firstChange - pieces.begin());
    if (sameCount < shown.keptCount) shown.keptCount = 0;  // `kept` shows something that has changed
    shown.pieces = std::move(pieces);
    // `into` already shows this frame, and BoundsOf couldn't deal with an empty list.
    if (changed.empty()) return changed;

    const Raster::Area changedBounds = BoundsOf(changed);
    const auto groundQuad = QuadOver(whole, ground);
    const Raster::Fill groundFill{.texels = {}, .clip = whole, .replace = true};
    std::vector<Raster::Shapes> shapes;  // one entry for each piece
    shapes.reserve(shown.pieces.size());
    shapes.push_back({groundFill, groundQuad, /*quads=*/true});
    for (auto& painter : painters) {
        for (auto& command : painter._commands) shapes.push_back(painter.ShapesOf(command, changedBounds));
    }
    // What lies below something that hides the whole area needn't be drawn.
    size_t lowestSeen = shapes.size() - 1;
    while (lowestSeen > 0 && !Raster::Hides(shapes[lowestSeen], changedBounds)) --lowestSeen;

    UpdateKept(shown, shapes, lowestSeen, sameCount, whole, changed);
    const auto keptQuad = QuadOver(whole, Color32());
    if (shown.keptCount > 0) {
        // The kept picture takes the entry of the last piece that it stands for: with a keptCount
        // of 5 that is entry 4, and drawing goes on with piece 5. UpdateKept leaves keptCount at 0
        // or at least 2 above lowestSeen, so this can't go back below it.
        lowestSeen = shown.keptCount - 1;
        // It replaces what `into` shows, because a camera's background may be translucent.
        const Raster::Fill keptFill{.pixels = &shown.kept, .texels = whole, .clip = whole, .replace = true};
        shapes[lowestSeen] = {keptFill, keptQuad, /*quads=*/true};
    }
    Raster::Draw(into, std::span(shapes).subspan(lowestSeen), changed);
    return changed;
}

// Goes through the cameras from the last to the first and through the sorted offers from the top
// down, so the topmost component of the last camera comes first. A component can be in the list
// several times, once for each offer.
std::vector<Hit> Painter::HitsAt(Vec2 screen) {
    std::vector<Hit> hits;
    for (Camera* camera : Camera::All() | std::views::reverse) {
        if (*camera->target || !camera->PixelRect().Contains(screen)) continue;
        Vec2 size = camera->ScreenSize();
        // This Painter rasterizes nothing. Commands that the walk adds are thrown away with it.
        Painter painter(*camera, {0, 0, int(size.x), int(size.y)}, screen);
        painter.VisitScenes();
        painter.Sort(painter._offeredHits);
        for (auto& offered : painter._offeredHits | std::views::reverse) {
            hits.push_back({offered.component, camera});
        }
    }
    return hits;
}

// ---- What components set ----

Painter::Projection Painter::Project(const Transform& place) const {
    Matrix view = camera.Place()->World().Inverse() * place.World();
    Rect part = camera.PixelRect();
    // `size` is half the height that the camera shows: a part 1080 pixels high and a size of 5
    // give 1080 / 2 / 5 = 108 pixels per unit.
    float pixelsPerUnit = part.height / 2 / camera.size;
    // Depth is dropped, so distance doesn't change the size on the screen. Y is negated because
    // rows count downwards.
    auto flip = [&](Vec3 v) { return Vec2{v.x * pixelsPerUnit, -v.y * pixelsPerUnit}; };
    return {flip(view.right), flip(view.up), flip(view.ahead),
        flip(view.offset) + Vec2{part.Center().x, float(_screen.bottom) - part.Center().y}};
}

// Without corners, left stays above right, so the result is empty. DrawPixels relies on this when
// it gets no quads. Corners from x = 10.2 to 20.5 give 9 to 22.
static Raster::Area BoundsOf(std::span<const Raster::Corner> corners) {
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (auto& c : corners) {
        left = std::min(left, c.x);
        right = std::max(right, c.x);
        top = std::min(top, c.y);
        bottom = std::max(bottom, c.y);
    }
    // Limits the value first, because converting a float that doesn't fit into an int is
    // undefined.
    auto whole = [](float v) { return int(std::clamp(v, -1e6f, 1e6f)); };
    // Smooth edges reach one pixel farther.
    return {whole(std::floor(left)) - 1, whole(std::floor(top)) - 1, whole(std::ceil(right)) + 1,
        whole(std::ceil(bottom)) + 1};
}

// Takes the upright bounds of the four projected corners, so a rotated rect clips to the box
// around it and not to its slanted sides. The result is cut with the present clip and can't widen
// it.
void Painter::Clip(const Transform& place, const Rect& local) {
    auto project = Project(place);
    const Vec2 a = project(local.Min());
    const Vec2 b = project(Vec2{local.x, local.Max().y});
    const Vec2 c = project(local.Max());
    const Vec2 d = project(Vec2{local.Max().x, local.y});
    auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
    auto [top, bottom] = std::minmax({a.y, b.y, c.y, d.y});
    auto whole = [](float v) { return int(std::lround(std::clamp(v, -1e6f, 1e6f))); };
    state.clip = state.clip & Raster::Area{whole(left), whole(top), whole(right), whole(bottom)};
}

// Calls `add` with each vertex and with its corner on the screen.
static void ForEachCorner(
    const VertexBuffer& mesh, const Painter::Projection& project, const Texture* texture, auto&& add) {
    Vec2 size = texture ? texture->Size() : Vec2();
    for (auto& v : mesh.vertices) {
        Vec2 at = project(v.position);
        // Turns uv into texels, with v counted from the top: in a texture of 256 × 128, (0.5,
        // 0.25) becomes (128, 96). Without a texture, both are 0.
        add(v, Raster::Corner{at.x, at.y, v.uv0.x * size.x, (1 - v.uv0.y) * size.y, v.color});
    }
}

// A hash of the values' bytes. Equal marks mean that nothing has changed.
template <class T>
static uint64_t MarkOf(const T* first, size_t count) {
    // T mustn't have gaps between its members, since their bytes may differ between equal values
    // and would then cause needless drawing.
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(first), count * sizeof(T)});
}

// Draws the mask for some triangles. `outer` is the mask that holds already, or null.
static std::shared_ptr<const Raster::Mask> PaintMask(std::span<Raster::Corner> triangles,
    const Texture* texture, const Raster::Area& area, const Raster::Mask* outer, uint64_t mark) {
    auto mask = std::make_shared<Raster::Mask>(
        area.left, area.top, area.right - area.left, area.bottom - area.top, std::vector<uint8_t>(), mark);
    Bitmap shape(mask->width, mask->height);
    // Moves the corners from the screen into the mask's own bitmap. This changes the caller's
    // array, so ClipToPicture takes its mark before.
    for (auto& corner : triangles) {
        corner.x -= float(area.left);
        corner.y -= float(area.top);
    }
    Raster::Fill fill;
    fill.clip = {0, 0, shape.width, shape.height};
    if (texture) ApplyTexture(fill, *texture, {0, 0, 1, 1}, triangles);
    Raster::Draw(shape, std::array{Raster::Shapes{fill, triangles, /*quads=*/false}}, std::array{fill.clip});
    mask->alpha.reserve(shape.pixels.size());
    for (auto& pixel : shape.pixels) mask->alpha.push_back(pixel.a);
    for (int y = 0; outer && y < mask->height; ++y) {
        for (int x = 0; x < mask->width; ++x) {
            // Leads from a pixel of this mask over the screen to the same pixel of the outer one.
            const int i = x + mask->x - outer->x;
            const int j = y + mask->y - outer->y;
            bool within = i >= 0 && j >= 0 && i < outer->width && j < outer->height;
            auto& alpha = mask->alpha[size_t(y) * mask->width + x];
            // Nested masks multiply: 128 within 128 gives 128 · 128 / 255 = 64. Outside the outer
            // mask nothing is visible.
            alpha = within ? uint8_t(alpha * outer->alpha[size_t(j) * outer->width + i] / 255) : 0;
        }
    }
    return mask;
}

// Narrows the clip to the mesh and sets a mask from its shape. `last` belongs to the caller and
// carries the mask from frame to frame. It is painted again only if the mark differs.
void Painter::ClipToPicture(const VertexBuffer& mesh, const Transform& place, const Texture* texture,
    std::shared_ptr<const Raster::Mask>& last) {
    std::vector<Raster::Corner> corners, triangles;
    ForEachCorner(mesh, Project(place), texture, [&](auto&, Raster::Corner corner) {
        // Vertex colours are dropped, so they affect neither the mask nor its mark.
        corner.color = {};
        corners.push_back(corner);
    });
    state.clip = BoundsOf(corners) & state.clip;
    const auto area = state.clip;
    // No mask is needed here, because Draw, DrawPixels and OfferHit all give up on an empty clip.
    if (area.Empty()) return;
    for (auto i : mesh.triangles) triangles.push_back(corners[i]);
    // Everything that the mask depends on. There are no gaps between the members, because their bytes are
    // hashed.
    const struct {
        // `outer` is the mark of the surrounding mask. PaintMask multiplies that one in, so a
        // change there has to repaint this mask as well.
        uint64_t triangles, texture, outer;
        Raster::Area area;
    } appearance{.triangles = MarkOf(triangles.data(), triangles.size()),
        .texture = texture ? texture->Version() : 0,
        .outer = state.mask ? state.mask->mark : 0,
        .area = area};
    const uint64_t mark = MarkOf(&appearance, 1);
    if (!last || last->mark != mark) last = PaintMask(triangles, texture, area, state.mask.get(), mark);
    state.mask = last;
}

// There is no call to close a group: VisitNode puts the old state back when it leaves the node.
// The entry in _groups stays, because commands and offers refer to it by index.
void Painter::OpenGroup(SortingLayer layer, int order, const Transform& place) {
    _groups.push_back({layer, order, place.WorldPosition().z});
    state.group = int(_groups.size()) - 1;
}

// Within a canvas, items share its group, unless `sorted` is set and the layer or order isn't the
// default. Outside, each item gets a group of its own and is therefore sorted by its own depth. A
// new group doesn't become state.group, so it holds for this item alone.
int Painter::FindOrAddGroup(SortingLayer layer, int order, bool sorted, const Transform& place) {
    const bool hasOwnOrder = sorted && (layer != SortingLayer::Default || order != 0);
    if (state.group >= 0 && !hasOwnOrder) return state.group;
    _groups.push_back({layer, order, place.WorldPosition().z});
    return int(_groups.size()) - 1;
}

// ---- What components show ----

Color32 Painter::Shade(Color32 color, const Material* material) const {
    Color shaded = Color{color.r / 255.f, color.g / 255.f, color.b / 255.f, color.a / 255.f} * state.tint;
    if (material) shaded = shaded * material->MainColor();
    // The colour is multiplied by its alpha here: white at half opacity becomes 0.5 in all four
    // channels.
    return Color{shaded.r * shaded.a, shaded.g * shaded.a, shaded.b * shaded.a, shaded.a};
}

// The material's changes to colours, or nothing. The matrix turns the hue about the grey axis and
// multiplies saturation and brightness.
static std::optional<Raster::Effect> EffectOf(const Material* material, Vec3 hsv) {
    if (!material) return {};
    Raster::Effect effect;
    effect.additive = material->shader.View().find(Material::Additive) != std::string_view::npos;
    // Without one of these properties, state.hsv has no effect on the material.
    effect.recolor = material->Has("_Hue") || material->Has("_Sat") || material->Has("_Val");
    if (!effect.additive && !effect.recolor) return {};
    if (effect.recolor) {
        float hueRadians = (material->GetFloat("_Hue", 0) + hsv.x) * 3.14159265f / 180;
        const float saturation = material->GetFloat("_Sat", 1) * hsv.y;
        const float value = material->GetFloat("_Val", 1) * hsv.z;
        constexpr std::array grey{0.213f, 0.715f, 0.072f};
        constexpr std::array<float, 9> across{
            -0.213f, -0.715f, 0.928f, 0.143f, 0.140f, -0.283f, -0.787f, 0.715f, 0.072f};
        const float c = std::cos(hueRadians) * saturation;
        const float s = std::sin(hueRadians) * saturation;
        for (size_t i = 0; i < 9; ++i) {
            float same = i % 4 == 0 ? 1.f : 0.f;
            // Nine numbers, row by row; i % 4 == 0 finds the diagonal. With hue 0, saturation 1
            // and value 1, c is 1 and s is 0, so the grey parts cancel out and colours stay the
            // same. With saturation 0, each row is the grey weights, which makes the picture grey.
            effect.colors[i] = value * (grey[i % 3] + c * (same - grey[i % 3]) + s * across[i]);
        }
    }
    return effect;
}

// Everything that decides how a command looks. There are no gaps between the members, because their bytes
// are hashed.
struct Appearance {
    uint64_t corners, texture, mask;
    Rect uv;
    Raster::Area area;
    std::array<float, 9> colors;
    bool quads, repeat, recolor, additive;
};
// The sum is 96 bytes, a multiple of 8, so there is no gap at the end either. A new member must be
// added here and keep it so.
static_assert(sizeof(Appearance) == 3 * 8 + 4 * 4 + 4 * 4 + 9 * 4 + 4);

// Adds a command with all corners in _corners from `first` on.
void Painter::AddCommand(
    const Surface& surface, const Transform& place, size_t first, bool quads, const Raster::Area& area) {
    // Mustn't be 0, because the address of the first corner is taken below. Draw and DrawPixels
    // return early if they have nothing to add.
    size_t count = _corners.size() - first;
    auto effect = EffectOf(surface.material, state.hsv);
    auto* texture = surface.texture.Get();
    // The texture counts by its Version and not by its pixels, so new pixels are drawn only if
    // that number changes too.
    Appearance appearance{.corners = MarkOf(&_corners[first], count),
        .texture = texture ? texture->Version() : 0,
        .mask = state.mask ? state.mask->mark : 0,
        .uv = surface.uv,
        .area = area,
        .colors = effect ? effect->colors : std::array<float, 9>(),
        .quads = quads,
        .repeat = texture && texture->wrap == Texture::Wrap::Repeat,
        .recolor = effect && effect->recolor,
        .additive = effect && effect->additive};
    int group = FindOrAddGroup(surface.layer, surface.order, surface.sortsInCanvas, place);
    _commands.push_back({.texture = surface.texture,
        .uv = surface.uv,
        .mask = state.mask,
        .effect = effect,
        .group = group,
        .first = first,
        .count = count,
        .quads = quads,
        .piece = {MarkOf(&appearance, 1), area}});
}

// Marks the edges of quads that lie at an angle as smooth, except where two quads meet.
static void SmoothOuterEdges(std::span<Raster::Corner> quads) {
    constexpr size_t maxCorners = 256;  // if there are more corners, the quads are too small to matter
    auto apart = [](const Raster::Corner& a, const Raster::Corner& b) {
        return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) > 0.01f;
    };
    // The loops below compare all pairs of sides, which is 32,640 pairs for 256 corners.
    if (quads.size() > maxCorners) return;
    // Looks at the first side of the first quad only and takes the others to lie at the same
    // angle.
    const bool isUpright =
        std::min(std::abs(quads[0].x - quads[1].x), std::abs(quads[0].y - quads[1].y)) < 0.01f;
    if (isUpright) return;
    // The next corner of the same quad: 5 leads to 6, and 7 back to 4. `smooth` on a corner is
    // meant for the side from it to the next one.
    auto next = [&](size_t i) -> auto& { return quads[i % 4 == 3 ? i - 3 : i + 1]; };
    for (size_t i = 0; i < quads.size(); ++i) {
        quads[i].smooth = 1;
        for (size_t j = 0; j < i; ++j) {
            // Neighbouring quads with the same winding run along their common side in opposite
            // directions, so the start of one is compared with the end of the other. Both sides
            // lose their mark, or a seam would show.
            if (!apart(quads[i], next(j)) && !apart(next(i), quads[j])) quads[i].smooth = quads[j].smooth = 0;
        }
    }
}

void Painter::Draw(const VertexBuffer& mesh, const Transform& place, const Surface& surface) {
    if (!state.isSeen || state.tint.a <= 0 || state.clip.Empty() || mesh.triangles.empty()) return;
    _projectedCorners.clear();
    // Transparent black needs no call of Shade, because it stays 0 in all channels. After that,
    // Shade runs only where the colour differs from the vertex before.
    Color32 lastColor{0, 0, 0, 0};
    Color32 shaded = lastColor;
    ForEachCorner(mesh, Project(place), surface.texture.Get(), [&](const Vertex& v, Raster::Corner corner) {
        if (v.color != lastColor) {
            lastColor = v.color;
            shaded = Shade(lastColor, surface.material);
        }
        corner.color = shaded;
        _projectedCorners.push_back(corner);
    });
    auto area = BoundsOf(_projectedCorners) & state.clip;
    if (area.Empty()) return;

    // Two triangles that share a side, as AddQuad makes them, are drawn as a quad.
    auto& triangles = mesh.triangles;
    // The pattern is 0 1 2, 2 3 0: the third index equals the fourth, and the first equals the
    // sixth. If a single group of six differs, the whole mesh is drawn as triangles.
    bool quads = triangles.size() % 6 == 0;
    for (size_t i = 0; quads && i < triangles.size(); i += 6) {
        quads = triangles[i + 2] == triangles[i + 3] && triangles[i] == triangles[i + 5];
    }
    size_t first = _corners.size();
    for (size_t i = 0; i < triangles.size(); ++i) {
        // The second triangle of a quad repeats two corners of the first.
        const bool isRepeated = quads && (i % 6 == 3 || i % 6 == 5);
        // For 0 1 2, 2 3 0 this keeps 0 1 2 3. An index beyond the vertices throws, and corners
        // pushed until then belong to no command.
        if (!isRepeated) _corners.push_back(_projectedCorners.at(triangles[i]));
    }
    if (quads) SmoothOuterEdges(std::span(_corners).subspan(first));
    AddCommand(surface, place, first, quads, area);
}

// Takes corners that are already in screen pixels, with their final colours: neither Project nor
// Shade is applied, so the tint has no effect. `place` only supplies the depth for sorting.
void Painter::DrawPixels(
    std::span<const Raster::Corner> quads, const Transform& place, const Surface& surface) {
    auto area = BoundsOf(quads) & state.clip;
    if (!state.isSeen || quads.empty() || area.Empty()) return;
    size_t first = _corners.size();
    _corners.insert(_corners.end(), quads.begin(), quads.end());
    AddCommand(surface, place, first, true, area);
}

// Uses group 0 and corners 0 to 3 by fixed numbers, so it may only be called on a Painter to which
// nothing has been added. It fills the camera's part of the screen and replaces what is there
// instead of blending.
void Painter::AddBackground(Color32 color) {
    _groups.push_back({SortingLayer::Default, std::numeric_limits<int>::min(), 0});  // below everything
    auto corners = QuadOver(state.clip, color);
    _corners.insert(_corners.end(), corners.begin(), corners.end());
    _commands.push_back({.texture = {},
        .uv = {},
        .mask = {},
        .effect = {},
        .group = 0,
        .first = 0,
        .count = 4,
        .quads = true,
        .piece = {MarkOf(corners.data(), 4), state.clip},
        .replace = true});
}

// Needs a Painter with a touched point, since _touched is read without a test. The offer counts
// only where the clip and the mask let the component show.
void Painter::OfferHit(Component& component, const Transform& place, SortingLayer layer, int order) {
    const int x = int(_touched->x);
    // The touched point counts y from the bottom: on a screen 1080 high, y = 0 is row 1079.
    const int y = _screen.bottom - 1 - int(_touched->y);
    if (!state.isSeen || !state.isTouchable || !state.clip.Contains(x, y)) return;
    if (auto& m = state.mask) {
        const Raster::Area maskArea{m->x, m->y, m->x + m->width, m->y + m->height};
        constexpr uint8_t halfVisible = 128;
        if (!maskArea.Contains(x, y)) return;
        if (m->alpha[size_t(y - m->y) * m->width + (x - m->x)] < halfVisible) return;
    }
    // `sorted` is false, so within a canvas the offer joins the canvas's group, and `layer` and
    // `order` matter only outside.
    _offeredHits.push_back({FindOrAddGroup(layer, order, false, place), &component});
}

}
