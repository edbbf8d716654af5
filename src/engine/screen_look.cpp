/*
 * Builds the nodes of a template on a hidden display and records where each one lies, which
 * colours it has and what covers it. Stage fills a scene of its own, removes components that don't
 * shape the screen and remembers in sets of nodes what they could do. Measure() then arranges the
 * layouts, walks the trees to measure areas, and last derives colours and covers from the list of
 * painted graphics. ScreenLook measures twice, first as the file is and then with all nodes
 * switched on, and takes from the second round only the nodes that were inactive in the first.
 */
#include "engine/screen_look.h"

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/hit_box.h"
#include "engine/label.h"
#include "engine/lifecycle.h"
#include "engine/node_references.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"

namespace Engine {

namespace {

using Looks = std::map<std::string, NodeLook>;

constexpr float LeastOpacity = 0.02f;  // what has less is invisible

// ---- Components ----

// Whether the component draws, arranges or cuts off. It needs nothing but its file then.
bool ShapesScreen(Component& part) {
    const bool draws = dynamic_cast<Graphic*>(&part) || dynamic_cast<MeshModifier*>(&part);
    const bool arranges = dynamic_cast<ILayoutController*>(&part) || dynamic_cast<SizeFitter*>(&part) ||
        dynamic_cast<LayoutElement*>(&part);
    const bool changesOthers = dynamic_cast<Canvas*>(&part) || dynamic_cast<CanvasGroup*>(&part) ||
        dynamic_cast<RectMask*>(&part) || dynamic_cast<Mask*>(&part);
    return draws || arranges || changesOthers || dynamic_cast<HitBox*>(&part);
}

bool TakesPresses(Component& part) {
    return dynamic_cast<IPointerClick*>(&part) || dynamic_cast<IPointerDown*>(&part) ||
        dynamic_cast<IPointerUp*>(&part);
}

// The game fills in values for placeholders such as {0:N0}, and the texts that the file doesn't have.
Text WithSamples(const Text& text) {
    constexpr std::string_view sample = "12";
    if (text.Empty()) return sample;
    std::string filled;
    bool isInPlaceholder = false;
    for (char c : text.View()) {
        // "Win {0:N0} coins" becomes "Win 12 coins": the opening brace adds the sample, and
        // everything up to the closing brace is left out.
        if (c == '{') filled += sample;
        if (c == '{' || c == '}') {
            isInPlaceholder = c == '{';
        } else if (!isInPlaceholder) {
            filled += c;
        }
    }
    return filled;
}

// ---- Areas ----

// The area of what can be scrolled into view, and of nodes whose position isn't known.
constexpr Rect Everywhere{-1e6f, -1e6f, 2e6f, 2e6f};

Rect Intersection(const Rect& a, const Rect& b) {
    const Vec2 min{std::max(a.x, b.x), std::max(a.y, b.y)};
    const Vec2 max{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
    // For areas that don't touch, max would lie below min. Raising it gives a size of 0 instead of
    // a negative one: 0 to 10 and 20 to 30 give a width of 0 at 20.
    return Rect::Between(min, {std::max(min.x, max.x), std::max(min.y, max.y)});
}

// Returns a negative number if the areas overlap.
float GapBetween(const Rect& a, const Rect& b) {
    // Two squares in a row, from 0 to 10 and from 15 to 25, have a gap of 5. For areas that are
    // apart in both directions, the larger of the two distances counts.
    return std::max({a.x - b.Max().x, a.y - b.Max().y, b.x - a.Max().x, b.y - a.Max().y});
}

Rect AreaInWorld(const Transform& place, const Rect& local) {
    // All four corners are needed because the node may be turned, and then any of them can be the
    // outermost.
    const Vec2 corners[] = {local.Min(), {local.x, local.Max().y}, local.Max(), {local.Max().x, local.y}};
    Vec2 min{1e9f, 1e9f};
    Vec2 max = -min;
    for (Vec2 corner : corners) {
        const Vec3 at = place.ToWorld(corner);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    return Rect::Between(min, max);
}

// The area in which the nodes of a root can be seen. Nobody knows where a part of a screen, such as a card, is
// shown. So this is the part itself and some room around it.
Rect VisibleAreaOf(Node& root, const Rect& screen) {
    if (!root.Rect() || root.Get<Canvas>()) return screen;
    const Rect own = root.Rect()->WorldRect();
    if (own.width < 1 || own.height < 1) return screen;
    // A card 100 wide on a wider screen gets 50 more on each side, so 200 in all. A part that
    // fills the screen in one direction gets no extra room there.
    const float besides = own.width < screen.width ? own.width / 2 : 0;
    const float above = own.height < screen.height ? own.height / 2 : 0;
    return {own.x - besides, own.y - above, own.width + 2 * besides, own.height + 2 * above};
}

// ---- Colours ----

// Calculates the average of several colours. Transparent ones count less.
class ColorMix {
public:
    void Add(const Color& color) {
        _sum.r += color.r * color.a;
        _sum.g += color.g * color.a;
        _sum.b += color.b * color.a;
        _sum.a += color.a;
        ++_count;
    }
    Color Average() const {
        if (_sum.a <= 0) return {0, 0, 0, 0};
        // Opaque white and a fully transparent colour give white with an alpha of 0.5: the
        // channels are divided by the sum of the alphas, but the alpha by the number of colours.
        return {_sum.r / _sum.a, _sum.g / _sum.a, _sum.b / _sum.a, _sum.a / float(_count)};
    }

private:
    Color _sum{0, 0, 0, 0};
    int _count = 0;
};

Color ColorInTexture(const Texture& texture, Vec2 uv) {
    return texture.GetPixel(int(uv.x * float(texture.Width())), int(uv.y * float(texture.Height())));
}

// The colour of a graphic at a point of the world. It is transparent outside the graphic's triangles.
Color ColorAt(Graphic& graphic, Vec2 world) {
    const Vec2 point = graphic.Place()->ToLocal(world).Flat();
    const auto& mesh = graphic.Mesh();
    auto cross = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const Vertex& a = mesh.vertices[mesh.triangles[i]];
        const Vertex& b = mesh.vertices[mesh.triangles[i + 1]];
        const Vertex& c = mesh.vertices[mesh.triangles[i + 2]];
        const Vec2 toB = (b.position - a.position).Flat();
        const Vec2 toC = (c.position - a.position).Flat();
        const Vec2 toPoint = point - a.position.Flat();
        const float area = cross(toB, toC);
        // A triangle without area contains no point, and the divisions below need a value other
        // than 0.
        if (std::abs(area) < 1e-6f) continue;
        // How much each corner counts at this point.
        const float shareB = cross(toPoint, toC) / area;
        const float shareC = cross(toB, toPoint) / area;
        const float shareA = 1 - shareB - shareC;
        // At corner b, toPoint equals toB, so the shares of a, b and c are 0, 1 and 0. Beyond the
        // edge opposite a corner, that corner's share is negative. Dividing by the signed area
        // makes this work for both directions of winding. The first triangle that contains the
        // point decides.
        if (shareA < 0 || shareB < 0 || shareC < 0) continue;
        auto channel = [&](uint8_t Color32::* of) {
            const float sum =
                shareA * float(a.color.*of) + shareB * float(b.color.*of) + shareC * float(c.color.*of);
            return sum / 255;
        };
        const Color tint{
            channel(&Color32::r), channel(&Color32::g), channel(&Color32::b), channel(&Color32::a)};
        const auto texture = graphic.MainTexture();
        if (!texture) return tint;
        return tint * ColorInTexture(*texture, a.uv0 * shareA + b.uv0 * shareB + c.uv0 * shareC);
    }
    return {0, 0, 0, 0};
}

// ---- The look of a tree ----

// Makes the tree of a file, with only those components that shape the screen, and measures it.
class Stage {
public:
    Stage(const Template& file, const Function<void(Node& root)>& showTexts) {
        Scene::SetActive(_scene);
        Node& screen = Node::New("Screen", _scene);
        screen.Add<Canvas>();
        file.Fill(_scene, [&](Node& root) {
            // Runs while the root still has all its components, and before Prepare() puts samples
            // into labels that are still empty.
            showTexts(root);
            root.Walk([this](Node& node) {
                Prepare(node);
                return true;
            });
            // Carries out the removals that Prepare() has asked for, before the root is switched
            // on and measured.
            Lifecycle::RunDestroys();
            root.SetActive(true);
            // A root without a canvas of its own is hung below the stage's screen and keeps its
            // local placement. The screen node itself isn't among _roots, so it gets no look.
            if (!root.Get<Canvas>() && root.Rect()) root.SetParent(&screen, /*keepWorld=*/false);
            _roots.push_back(&root);
        });
        Canvas::FitAll();
        _screen = screen.Rect()->WorldRect();
    }
    // The destructor unloads the scene, so a copy would unload it a second time.
    Stage(const Stage&) = delete;
    ~Stage() { Scene::Unload(_scene); }

    Looks Measure() {
        // Measure() runs more than once. What the last run found is dropped, also because _looks
        // was moved out and _painted points into it. The sets filled by Prepare() stay.
        _looks.clear();
        _paths.clear();
        _painted.clear();
        // The content of layouts may change with its size, so one pass may not be enough.
        for (int pass = 0; pass < 3; ++pass) {
            for (Node* root : _roots) Arrange(*root);
        }
        AddAll(_roots, /*parent=*/"", _screen, /*opacity=*/1);
        // This needs the complete list, since ColorBelow() reads what was painted earlier and
        // FindCoversOfText() what was painted later.
        for (size_t i = 0; i < _painted.size(); ++i) FindColors(i);
        for (Node* button : _buttons) {
            if (button->ActiveInHierarchy() && !IsInCrowd(*button)) FindCovers(*button);
        }
        return std::move(_looks);
    }

    void SwitchAllOn() {
        for (Node* root : _roots) {
            root->Walk([this](Node& node) {
                const bool isArranged = node.Parent() && node.Parent()->ArrangesChildren();
                // Must be checked before the node is switched on, as nothing shows afterwards that
                // it was off. Such a layout now holds more children than it would in the game,
                // which shifts all of them.
                if (isArranged && !node.ActiveSelf()) _crowdedLayouts.insert(node.Parent());
                node.SetActive(true);
                return true;
            });
        }
    }

private:
    struct Painted {
        Graphic* graphic;
        float opacity;
        const std::string* path;
        NodeLook* look;

        bool IsText() const { return dynamic_cast<Label*>(graphic); }
        Color At(Vec2 point) const {
            // What is cut off at this point neither covers nor colours anything there.
            if (!look->visiblePart.Contains(point)) return {0, 0, 0, 0};
            const Color color = ColorAt(*graphic, point);
            return color.WithAlpha(std::clamp(color.a * opacity, 0.f, 1.f));
        }
    };

    // Called before any hook. Removes the components that need more than the file.
    void Prepare(Node& node) {
        for (auto& part : node.Components()) {
            const bool scrolls = dynamic_cast<IWheel*>(part.get());
            if (scrolls) _scrollers.insert(&node);
            // A disabled component takes no presses, but a disabled scroller still makes its node
            // a list.
            if (*part->enabled && (scrolls || TakesPresses(*part))) _buttons.insert(&node);
            if (ShapesScreen(*part)) continue;
            // References are read before the component goes, as they tell which nodes it could
            // switch or animate.
            FindNodesOf(*part);
            part->Destroy();
        }
        if (auto* label = node.Get<Label>()) label->text = WithSamples(label->text);

        // Many animations begin with an invisible node.
        auto* group = node.Get<CanvasGroup>();
        // The node is measured as it looks once it has appeared, and _faded keeps the fact that it
        // starts out invisible.
        if (group && *group->alpha < LeastOpacity) {
            group->alpha = 1;
            _faded.insert(&node);
        }
        // With a scale of 0, the node and everything below it would have no area to measure.
        if (node.Place().scale->x == 0 || node.Place().scale->y == 0) {
            node.Place().scale = Vec3(1, 1, 1);
            _faded.insert(&node);
        }
    }

    // Finds the nodes that a component may change.
    void FindNodesOf(const Component& part) {
        ForEachReference(part, [&](Node* node, bool isWhole) {
            // Binders that name no node switch their own.
            if (isWhole) _switched.insert(node ? node : part.node);
            // A hidden node doesn't run its own components, so they can't show it.
            if (node && !part.node->IsBelow(*node)) _referredTo.insert(node);
        });
        for (auto& clip : ClipsOf(part)) {
            // Paths in a clip start at the component's node. One that leads nowhere adds null,
            // which matches no node later.
            for (auto& track : clip->tracks) _referredTo.insert(part.node->Find(track.path));
        }
    }

    bool IsInCrowd(const Node& node) const {
        return std::ranges::any_of(
            _crowdedLayouts, [&](const Node* layout) { return &node != layout && node.IsBelow(*layout); });
    }

    static void Arrange(Node& root) {
        root.Walk([](Node& node) {
            // A layout inside another one is left to the rebuild of the outer one.
            const bool isOutermost = !node.Parent() || !node.Parent()->ArrangesChildren();
            if (isOutermost && node.ArrangesChildren() && node.ActiveInHierarchy()) Layout::Rebuild(node);
            return true;
        });
    }

    void AddAll(
        const std::vector<Node*>& siblings, const std::string& parent, const Rect& clip, float opacity) {
        std::map<Text, int> sameNames;
        for (Node* node : siblings) {
            std::string path = parent.empty() ? node->name.Str() : Concat(parent, '/', node->name);
            // Three siblings called Star become Star, Star#1 and Star#2. Paths are the keys of the
            // looks, so they must be unique, and they must come out the same in both measurements.
            if (const int number = sameNames[node->name]++) path += Concat('#', number);
            Add(*node, path, parent, parent.empty() ? VisibleAreaOf(*node, clip) : clip, opacity);
        }
    }

    // `clip` is the area that isn't cut off.
    void Add(Node& node, const std::string& path, const std::string& parent, Rect clip, float opacity) {
        // Entries of a std::map stay where they are when others are added. So the references and
        // pointers to this path and look remain valid while the children are added.
        const auto entry = _looks.emplace(path, NodeLook()).first;
        NodeLook& look = entry->second;
        _paths[&node] = path;
        look.name = node.name;
        look.parent = parent;
        look.isActive = node.ActiveInHierarchy();
        look.isSwitched = _switched.contains(&node);
        look.mayAppear = node.ActiveSelf() || _referredTo.contains(&node);
        look.isFaded = _faded.contains(&node);
        // Groups multiply: a node in a group of 0.5 inside another of 0.5 ends up with 0.25.
        if (auto* group = node.Get<CanvasGroup>()) opacity *= *group->alpha;
        if (_crowdedLayouts.contains(node.Parent())) clip = Everywhere;
        if (node.Rect()) {
            MeasureArea(node, look, clip);
            if (auto* graphic = node.Get<Graphic>()) {
                look.isFaded |= graphic->color->a < LeastOpacity;
                // Nodes are added before their children and siblings in their order, so the list
                // follows the order of painting.
                if (look.isActive) _painted.push_back({graphic, opacity, &entry->first, &look});
            }
            if (auto* label = node.Get<Label>()) MeasureText(*label, look);
            const bool cutsOff = node.Get<RectMask>() || node.Get<Mask>();
            // visiblePart is already cut by the outer masks, so nested masks add up. Inside a list
            // or a crowded layout nothing is cut, because positions there can change.
            if (cutsOff && clip != Everywhere) clip = look.visiblePart;
            // Comes after the mask check, so that a list that is also a mask still lets its
            // content lie anywhere.
            if (_scrollers.contains(&node)) clip = Everywhere;
        }
        AddAll(node.Children(), path, clip, opacity);
    }

    void MeasureArea(Node& node, NodeLook& look, const Rect& clip) {
        auto* graphic = node.Get<Graphic>();
        if (graphic) look.kind = node.Get<Label>() ? NodeLook::Kind::Text : NodeLook::Kind::Picture;
        // Later kinds win: a label that takes presses is a button, and anything that scrolls is a
        // list.
        if (_buttons.contains(&node)) look.kind = NodeLook::Kind::Button;
        if (_scrollers.contains(&node)) look.kind = NodeLook::Kind::List;
        const Vec3 scale = node.Place().World().Scale();
        look.size = node.Rect()->Size() * Vec2{scale.x, scale.y};
        look.area = node.Rect()->WorldRect();
        look.visiblePart = Intersection(look.area, clip);
        const bool isPlaced = !look.parent.empty() && !_crowdedLayouts.contains(node.Parent());
        // The parent's look is complete by now, since parents are measured before their children.
        // Roots have none to compare with, and positions in crowded layouts mean nothing.
        if (isPlaced) look.gap = GapBetween(look.area, _looks[look.parent].area);
        const bool isFilledLater = node.ChildCount() == 0;
        look.hasContent = look.kind != NodeLook::Kind::Part || isFilledLater;
    }

    static void MeasureText(Label& label, NodeLook& look) {
        const Rect letters = label.TextBounds();
        const Rect own = label.Rect()->LocalRect();
        look.letters = AreaInWorld(*label.Place(), letters);
        look.letterSize = label.UsedFontSize() * label.Place()->World().Scale().y;
        look.isCutOff = label.IsCutOff();
        // The farthest that the letters stand out on any side, in the label's own units: letters
        // from −5 to 90 in a box from 0 to 100 give 5. It is negative if they leave room on all
        // sides.
        look.overflow = std::max({own.x - letters.x, own.y - letters.y, letters.Max().x - own.Max().x,
            letters.Max().y - own.Max().y});
    }

    // Finds the average colour of something painted, and the one behind it.
    void FindColors(size_t painted) {
        auto& [graphic, opacity, path, look] = _painted[painted];
        const bool isText = _painted[painted].IsText();
        const Rect area = isText ? look->letters : look->area;
        constexpr int steps = 5;  // in each direction
        ColorMix own, behind;
        for (int i = 0; i < steps * steps; ++i) {
            // The samples lie in the middle of 25 equal cells, so from 10% to 90% of the area in
            // each direction.
            const Vec2 step{float(i % steps) + 0.5f, float(i / steps) + 0.5f};
            const Vec2 point = area.Min() + step * area.Size() / steps;
            // Text uses its plain colour, because a sample could fall into a gap between letters.
            const Color color = isText ? *graphic->color : ColorAt(*graphic, point);
            // Where the graphic itself is transparent, what lies behind it isn't counted either.
            if (color.a < LeastOpacity) continue;
            own.Add(color);
            behind.Add(ColorBelow(painted, point));
        }
        look->color = own.Average();
        // ColorAt() knows nothing of the groups around the graphic, so their opacity is applied
        // here.
        look->color.a *= opacity;
        look->behind = behind.Average();
        if (isText) FindCoversOfText(painted);
    }

    // The colour of all pictures that are painted before this one.
    Color ColorBelow(size_t painted, Vec2 point) const {
        constexpr float opaque = 0.98f;
        Color seen{0, 0, 0, 0};
        for (size_t i = painted; i-- > 0 && seen.a < opaque;) {
            if (_painted[i].IsText()) continue;
            const Color color = _painted[i].At(point);
            // Goes from the top down, so each picture only adds what the ones above let through.
            // Half transparent red above opaque blue: red gives 0.5, then blue has a share of 1 ×
            // 0.5 and is mixed in by 0.5 / (0.5 + 0.5), which makes an even mixture with an alpha
            // of 1.
            const float share = color.a * (1 - seen.a);
            if (share > 0) seen = Lerp(seen, color, share / (seen.a + share)).WithAlpha(seen.a + share);
        }
        return seen;
    }

    void FindCoversOfText(size_t painted) {
        const Rect& letters = _painted[painted].look->letters;
        const Vec2 points[] = {letters.Center(), letters.Min(), letters.Max(), {letters.x, letters.Max().y},
            {letters.Max().x, letters.y}};
        for (auto& other : std::span(_painted).subspan(painted + 1)) {
            constexpr float opaque = 0.95f;
            auto isHidden = [&](Vec2 point) { return other.At(point).a > opaque; };
            // One picture alone must be nearly opaque at the middle and all four corners of the
            // letters. Several that each hide a part don't count.
            if (other.IsText() || !std::ranges::all_of(points, isHidden)) continue;
            _painted[painted].look->covers.insert(*other.path);
        }
    }

    // Finds out what happens when the player presses the middle of a button or list.
    void FindCovers(Node& button) {
        NodeLook& look = _looks.at(_paths.at(&button));
        const Vec2 middle = Hand::Middle(button);
        look.isOnScreen = Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(middle);
        for (auto& hit : EventSystem::RaycastAll(middle)) {
            const Node& node = *hit.component->node;
            look.takesPointer = node.IsBelow(button);
            // Hits before the first one on the button or below it are its covers. If there is no
            // such hit, all of them are, and takesPointer stays false.
            if (look.takesPointer) return;
            look.covers.insert(_paths.at(&node));
        }
    }

    Scene& _scene = Scene::Add("Stage");
    std::vector<Node*> _roots;
    Rect _screen;
    std::set<Node*> _buttons;  // with the lists
    std::set<const Node*> _scrollers, _faded, _switched, _referredTo;
    // These show alternatives at once, which lie where players never see them. So their positions don't count.
    std::set<const Node*> _crowdedLayouts;
    std::map<const Node*, std::string> _paths;
    std::vector<Painted> _painted;  // from the bottom to the top
    Looks _looks;
};

}

ScreenLook::ScreenLook(const Template& file, const Function<void(Node& root)>& showTexts) {
    // Must come before the stage, which fits its canvas and reads the screen's area while it is
    // made.
    Display::OpenHidden(int(Canvas::MinSize.x), int(Canvas::MinSize.y));
    Stage stage(file, showTexts);
    _nodes = stage.Measure();
    stage.SwitchAllOn();
    for (auto& [path, look] : stage.Measure()) {
        // Both measurements cover the same nodes under the same paths, so the entry exists.
        NodeLook& atFirst = _nodes.at(path);
        if (atFirst.isActive) continue;
        const bool mayAppear = atFirst.mayAppear;
        atFirst = look;
        atFirst.isActive = false;
        // With everything switched on, the second look would say that each node may appear, so the
        // first answer is put back.
        atFirst.mayAppear = mayAppear;
    }
}

bool ScreenLook::MayHideAlone(const std::string& node, const std::string& other) const {
    auto contains = [](const std::string& path, const std::string& inner) {
        // The slash keeps "Menu/Card" from containing "Menu/Card2".
        return inner == path || inner.starts_with(path + '/');
    };
    // Climbs from the node to the first ancestor that also holds the other one. For
    // "Menu/Card/Title" and "Menu/Close" it checks Title and Card but not Menu, because switching
    // Menu off would hide both.
    for (std::string path = node; !path.empty() && !contains(path, other); path = _nodes.at(path).parent) {
        if (_nodes.at(path).isSwitched) return true;
    }
    return false;
}

}
