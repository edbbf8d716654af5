// Nodes that are placed in other ways than in rows: on a circle, in several columns, in another parent, slanted, or along with a
// scroll view.
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// A full circle in radians, for the angles of CircularLayout and Skewer.
constexpr float turn = 2 * std::numbers::pi_v<float>;

// Clockwise from the top.
class CircularLayout final : public Component {
public:
    Property<float> Radius{this, 100};
    Property<float> InitialDegree{this, 0};
    // Holds back only the placing in OnEnabled; a changed property or child list still places the
    // children.
    bool RepositionObjectsOnEnable = true;

    static void Describe(PartFields& f) {
        f.Field("_radius", &CircularLayout::Radius);
        f.Field("_initialDegree", &CircularLayout::InitialDegree);
        PART_FIELDS(f, CircularLayout, RepositionObjectsOnEnable);
    }
    void OnPropertyChanged(const void* property) override {
        Component::OnPropertyChanged(property);
        // A change of enabled is left to OnEnabled, which heeds RepositionObjectsOnEnable.
        if (property != &enabled && IsActiveAndEnabled()) RepositionObjects();
    }

private:
    void OnEnabled() override {
        if (RepositionObjectsOnEnable) RepositionObjects();
    }
    void OnChildrenChanged() override { RepositionObjects(); }
    void RepositionObjects() {
        auto children = node->Children();
        std::erase_if(children, [](auto* child) { return !child->ActiveSelf(); });
        for (size_t i = 0; i < children.size(); ++i) {
            // Sine for x and cosine for y put angle 0 at the top. With four children, radius 100
            // and no initial angle, the second gets a quarter turn and lands at (100, 0).
            float angle = turn * (InitialDegree / 360 + float(i) / float(children.size()));
            children[i]->Place().position = Vec3(Radius * std::sin(angle), Radius * std::cos(angle));
        }
    }
};

// Children of one width, in as many columns as its own holds; each goes where most room is left, from the top.
class TileGrid final : public Component, public ILayoutSized, public ILayoutController {
public:
    static void Describe(PartFields& f) {
        f.Field("spacing", &TileGrid::_spacing);
        f.Field("tileWidth", &TileGrid::_tileWidth);
        f.Field("mostColumns", &TileGrid::_mostColumns);
        f.Field("fullRows", &TileGrid::_fullRows);
    }

private:
    struct Spot {
        Node* tile;
        float left, top, height;
        size_t span;  // in columns
    };
    // Works out the places anew on each call and moves nothing, so NaturalSize and LayoutAxis
    // agree while the sizes stay the same. It reads the widths of the grid and its tiles, so the
    // horizontal pass with SetWidths has to come first.
    std::vector<Spot> Arrange() const {
        std::vector<Spot> spots;
        size_t wanted = 0;
        for (Node* tile : Tiles()) {
            const float height = IsAsHighAsItsContent(*tile) ? Layout::PreferredSize(*tile, 1) : tile->Rect()->Size().y;
            spots.push_back({tile, 0, 0, height, _tileWidth > 0 ? Columns(tile->Rect()->Size().x, _tileWidth) : 1});
            wanted += spots.back().span;
        }
        if (spots.empty()) return spots;
        const float tileWidth = _tileWidth > 0 ? _tileWidth : spots[0].tile->Rect()->Size().x, step = tileWidth + _spacing;
        size_t columns = Columns(Rect()->Size().x, tileWidth);
        const bool areRows = std::ranges::all_of(spots, [&](auto& spot) { return spot.height == spots[0].height; });
        if (!_fullRows) columns = std::min(columns, wanted);
        // Evens out the rows if all tiles are equally high and one column wide: five tiles with
        // room for four need two rows, so three columns suffice.
        if (!_fullRows && areRows && wanted == spots.size()) columns = Ceil(wanted, Ceil(wanted, columns));
        // The last column has no spacing after it, hence the added _spacing: width 340, tiles of
        // 100, spacing 10 and two columns leave 65 on each side.
        const float margin = _fullRows ? 0 : (Rect()->Size().x + _spacing - step * float(columns)) / 2;
        // For each column, where its next tile may start, spacing included.
        std::vector<float> bottoms(columns);
        for (auto& spot : spots) {
            // The number of columns may have shrunk since the span was found; a wider tile would
            // run past the end of bottoms.
            spot.span = std::min(spot.span, columns);
            auto top = [&](size_t column) { return *std::max_element(&bottoms[column], &bottoms[column] + spot.span); };
            size_t best = 0;
            for (size_t column = 1; column + spot.span <= columns; ++column) {
                // The strict comparison keeps the leftmost of equal places.
                if (top(column) < top(best)) best = column;
            }
            spot.left = margin + step * float(best);
            spot.top = top(best);
            // In two columns with spacing 10, heights 50, 80 and 30 get the tops 0, 0 and 60: the
            // third tile goes below the first, and the bottoms become 100 and 90.
            std::fill_n(&bottoms[best], spot.span, spot.top + spot.height + _spacing);
        }
        return spots;
    }
    std::vector<Node*> Tiles() const {
        auto tiles = node->Children();
        std::erase_if(tiles, [](Node* tile) { return !tile->ActiveSelf(); });
        return tiles;
    }
    size_t Columns(float width, float tileWidth) const {
        // A row has one gap fewer than tiles, so one spacing is added to the width; the extra 1
        // forgives a width that is slightly short. Tiles of 100 with spacing 10 fit twice into
        // 210. std::clamp needs _mostColumns to be at least 1.
        return size_t(std::clamp((width + _spacing + 1) / (tileWidth + _spacing), 1.f, float(_mostColumns)));
    }
    static size_t Ceil(size_t count, size_t each) { return (count + each - 1) / each; }
    static bool IsAsHighAsItsContent(Node& tile) { return tile.Rect()->anchorMin->y != tile.Rect()->anchorMax->y; }

    std::optional<float> NaturalSize(int axis) override {
        if (axis == 0) return std::nullopt;
        float height = 0;
        for (auto& spot : Arrange()) height = std::max(height, spot.top + spot.height);
        return height;
    }
    void LayoutAxis(int axis) override {
        if (axis == 0) return SetWidths();
        // The vertical pass also sets the left edges, since the column of a tile depends on the
        // heights. Tops are turned into distances from the bottom: in a grid 200 high, a tile 30
        // high at top 60 starts at 110.
        for (auto& spot : Arrange()) {
            spot.tile->Rect()->SetSpan(0, spot.left, spot.tile->Rect()->Size().x);
            spot.tile->Rect()->SetSpan(1, Rect()->Size().y - spot.top - spot.height, spot.height);
        }
    }
    void SetWidths() {
        if (_tileWidth <= 0) return;
        const auto tiles = Tiles();
        const size_t columns = Columns(Rect()->Size().x, _tileWidth);
        const Node* longest = Longest(tiles);
        for (Node* tile : tiles) {
            auto* element = tile->Get<LayoutElement>();
            const float flexible = element ? *element->flexibleWidth : -1;
            // Without a LayoutElement the width counts as undecided (-1), while 0 keeps a tile to
            // one column even if it is alone or the longest. Of four columns a flexible tile among
            // others gets three.
            const size_t span = tiles.size() == 1 && flexible != 0 ? columns : flexible > 0 || (flexible != 0 && tile == longest) ? std::max<size_t>(columns - 1, 1) : 1;
            // The left edge is provisional until the vertical pass. Three columns of 100 with
            // spacing 10 give 320, which Columns turns back into 3.
            tile->Rect()->SetSpan(0, 0, float(span) * (_tileWidth + _spacing) - _spacing);
        }
    }
    // Of several shelves the one that holds more than all the others together, if it is many.
    static Node* Longest(const std::vector<Node*>& shelves) {
        constexpr size_t many = 6;
        size_t most = 0, all = 0;
        Node* longest = nullptr;
        for (Node* shelf : shelves) {
            const size_t tiles = TilesOn(*shelf);
            all += tiles;
            if (tiles > most) most = tiles, longest = shelf;
        }
        // Shelves with 8, 3 and 2 tiles yield the first, as 16 exceeds 13; with 8, 5 and 3 none is
        // chosen, as 16 only equals the total.
        return most >= many && 2 * most > all ? longest : nullptr;
    }
    // Searches up to three levels below the shelf. At a grid it counts the active children and
    // goes no deeper.
    static size_t TilesOn(Node& shelf, int depth = 2) {
        size_t tiles = 0;
        for (Node* child : shelf.Children()) {
            if (!child->ActiveSelf()) continue;
            if (child->Get<TileGrid>()) tiles += size_t(std::ranges::count_if(child->Children(), [](Node* tile) { return tile->ActiveSelf(); }));
            else if (depth > 0) tiles += TilesOn(*child, depth - 1);
        }
        return tiles;
    }
    void OnEnabled() override { node->SetArranges(1); }
    void OnDisabled() override { node->SetArranges(-1); }
    void OnChildrenChanged() override { Layout::Changed(*node); }

    float _spacing = 0;
    float _tileWidth = 0;    // if given, for tiles that hold grids: one of flexible width, or the longest, takes all columns but one, a single one all
    int _mostColumns = 99;   // a page that holds little stays together in a very wide window
    bool _fullRows = false;  // from the left, and only the last row may be shorter; else four stand in two rows of two
};

// ---- In another parent ----

// Its nodes are in a holder while the state is on.
class MoveLayoutBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, MoveLayoutBinder, _activeHolder, _group, _children);
    }
    int Group() const { return _group; }
    // Moves at once only if the state is on. With null the nodes stay where they are until the
    // state goes off, as Move skips a missing holder.
    void SetHolder(Node* holder) {
        _activeHolder = holder;
        if (_lastState) Move();
    }

private:
    void OnStart() override {
        // Missing children get an entry too, so that both lists share their indices. Until this
        // has run, Move has nothing to go through.
        for (auto& child : _children) _inactiveHolders.push_back(child ? child->Parent() : nullptr);
    }
    void OnBind(bool state) override {
        if (std::exchange(_lastState, state) != state) Move();
    }
    void Move() {
        for (size_t i = 0; i < _inactiveHolders.size(); ++i) {
            auto* holder = (_lastState ? _activeHolder : _inactiveHolders[i]).Get();
            if (holder && _children[i]) _children[i]->SetParent(holder);
        }
    }
    Weak<Node> _activeHolder;
    int _group = 0;
    std::vector<Weak<Node>> _children;
    std::vector<Weak<Node>> _inactiveHolders;  // where each was at the start
    bool _lastState = false;
};

// Offers its node as the holder of the group, while it is enabled.
class MoveLayoutHolderBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MoveLayoutHolderBinder, _group); }

private:
    void OnEnabled() override {
        // Climbs from its own node, so the nearest binder of the group wins. OnDisabled forgets
        // it, so each enabling searches anew.
        for (Node* above = node; above && !_parent; above = above->Parent()) {
            for (auto* binder : above->GetAll<MoveLayoutBinder>()) {
                if (!_parent && binder->Group() == _group) _parent = binder;
            }
        }
        if (_parent) _parent->SetHolder(node);
    }
    void OnDisabled() override {
        if (_parent) _parent->SetHolder(nullptr);
        _parent = nullptr;
    }
    int _group = 0;
    Weak<MoveLayoutBinder> _parent;
};

// ---- Slanted ----

// Leans the sides of its node by these angles, in degrees: a turn, uneven scaling and a turn back, by three nodes around it.
class Skewer final : public Component {
public:
    Property<float> skewX{this, 0}, skewY{this, 0};

    static void Describe(PartFields& f) {
        f.Field("_skewX", &Skewer::skewX);
        f.Field("_skewY", &Skewer::skewY);
    }
    void OnPropertyChanged(const void* property) override {
        Component::OnPropertyChanged(property);
        UpdateSkewTransforms();
    }

private:
    void OnStarted() override {
        int place = node->SiblingIndex();
        Node* outer = node->Parent();
        // Built from the outside in: the old parent holds 3, which holds 2, then 1, then the node.
        // The outermost takes the node's place among its siblings.
        for (int number : {3, 2, 1}) {
            auto& around = Node::New(Concat(node->name, " (Skew Transform ", number, ")"), outer, node->Rect() != nullptr);
            if (number == 3) around.SetSiblingIndex(place);
            // Anchors within count as they did before.
            if (around.Rect()) around.Rect()->Fill();
            if (around.Rect() && outer && outer->Rect()) around.Rect()->pivot = *outer->Rect()->pivot;
            _around[size_t(number) - 1] = outer = &around;
        }
        node->SetParent(outer, false);
        UpdateSkewTransforms();
    }
    void OnLateTick() override {
        // The skew leaves the node's position fixed by moving it to the origin and back, so a new
        // position needs new offsets.
        if (Place()->position != _at) UpdateSkewTransforms();
    }
    void UpdateSkewTransforms() {
        auto& [inner, middle, outer] = _around;
        // Does nothing before OnStarted has built the nodes, or once the node has another parent.
        if (!inner || node->Parent() != inner.Get()) return;
        _at = Place()->position;
        // Without skew the angle is 45, the scales are 1 and the turns cancel out. Otherwise the
        // horizontal side ends up at skewY and the upright one at 90 - skewX degrees, both as long
        // as before. The sum of the skews must stay between -90 and 90; at 90 the node would be
        // flat.
        float angle = (90 - skewX - skewY) / 2, radians = angle / 360 * turn, size = std::cos(radians) * std::numbers::sqrt2_v<float>;
        inner->Place().position = -_at;
        middle->Place().rotation = Vec3(0, 0, -45);
        middle->Place().scale = Vec3(size, size, 1);
        outer->Place().position = _at;
        outer->Place().rotation = Vec3(0, 0, angle + skewY);
        outer->Place().scale = Vec3(1, std::tan(radians), 1);
    }
    std::array<Weak<Node>, 3> _around;
    Vec3 _at;
};

// ---- Along with a scroll view ----

// Moves with the content of the scroll view above it, slower or faster.
class RectTransformMatchPosition : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, RectTransformMatchPosition, _scrollRect, _horizontal, _parallaxAmount);
    }

protected:
    virtual void OnDeltaIncreased(Vec3 delta) { (void)delta; }
    static void Move(Transform& place, Vec3 way) { place.SetWorldPosition(place.WorldPosition() + way); }

private:
    void OnCreated() override {
        if (!_scrollRect) _scrollRect = node->GetInParents<ScrollRect>();
        if (!_scrollRect || !_scrollRect->content) {
            enabled = false;
            return;
        }
        _old = _scrollRect->content->WorldPosition();
        // Starts out on the content; from then on only the content's movements are added.
        Place()->SetWorldPosition(_old);
    }
    void OnLateTick() override {
        if (!_scrollRect || !_scrollRect->content) return;
        // _old takes in the whole movement, even the part dropped below, so that nothing is
        // counted twice.
        Vec3 now = _scrollRect->content->WorldPosition(), way = now - std::exchange(_old, now);
        (_horizontal ? way.y : way.x) = 0;
        if (way == Vec3()) return;
        Move(*Place(), way * _parallaxAmount);
        OnDeltaIncreased(way);
    }
    Weak<ScrollRect> _scrollRect;  // none: the nearest above
    bool _horizontal = false;
    // With 1 it keeps pace, with 0.5 it covers 20 while the content covers 40, with 0 it stands
    // still.
    float _parallaxAmount = 1;
    Vec3 _old;
};

struct ParallaxItem {
    Weak<RectTransform> Item;
    float ParallaxAmount = 1;
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ParallaxItem, Item, ParallaxAmount);
    }
};

// Takes others along, each in its own way.
class ParallaxManager final : public RectTransformMatchPosition {
public:
    static void Describe(PartFields& f) {
        RectTransformMatchPosition::Describe(f);
        PART_FIELDS(f, ParallaxManager, _parallaxItems);
    }

private:
    void OnDeltaIncreased(Vec3 delta) override {
        for (auto& [item, amount] : _parallaxItems) {
            // The delta comes without the manager's own _parallaxAmount: for a delta of 10, an
            // item with amount 2 moves 20, whatever the manager does.
            if (item) Move(*item, delta * amount);
        }
    }
    std::vector<ParallaxItem> _parallaxItems;
};

}

void RegisterPlacements() {
    REGISTER_PARTS(CircularLayout, MoveLayoutBinder, MoveLayoutHolderBinder, Skewer, RectTransformMatchPosition,
        ParallaxManager, TileGrid);
}

}
