// What places the parts of a page: cards in columns, and a column that has a neighbour in a wide window.
#include "engine/layout.h"
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// Three of a page's cards, 668 each. In a wider window it stays together in the middle, rather than lie in a few rows at the top.
constexpr float WidestPage = 3 * 668 + 2 * 24;

// Children of one width, in as many columns as its own holds; each goes where clearly most room is left, from the top.
class TileGrid final : public Component, public ILayoutSized, public ILayoutController {
public:
    static void Describe(PartFields& f) {
        f.Field("spacing", &TileGrid::_spacing);
        f.Field("tileWidth", &TileGrid::_tileWidth);
        f.Field("fullRows", &TileGrid::_fullRows);
        f.Field("head", &TileGrid::_head);
        f.Field("inTurn", &TileGrid::_inTurn);
    }

private:
    struct Spot {
        Node* tile;
        float left, top, height;
        size_t span;  // in columns
    };
    std::vector<Spot> Arrange() const {
        std::vector<Spot> spots;
        size_t wanted = 0;
        for (Node* tile : Tiles()) {
            const float height =
                IsAsHighAsItsContent(*tile) ? Layout::PreferredSize(*tile, 1) : tile->Rect()->Size().y;
            if (height <= 0) continue;  // it has nothing to show
            spots.push_back(
                {tile, 0, 0, height, _tileWidth > 0 ? Columns(_tileWidth, tile->Rect()->Size().x) : 1});
            wanted += spots.back().span;
        }
        if (spots.empty()) return spots;
        const float tileWidth = _tileWidth > 0 ? _tileWidth : spots[0].tile->Rect()->Size().x,
                    step = tileWidth + Spacing();
        size_t columns = Columns(tileWidth);
        const bool areRows =
            std::ranges::all_of(spots, [&](auto& spot) { return spot.height == spots[0].height; });
        if (!_fullRows) columns = std::min(columns, wanted);
        if (!_fullRows && areRows && wanted == spots.size()) columns = Ceil(wanted, Ceil(wanted, columns));
        const float margin = (Rect()->Size().x - (step * float(columns) - Spacing())) / 2;
        std::vector<float> bottoms(columns);
        for (auto& spot : spots) {
            spot.span = std::min(spot.span, columns);
            auto top = [&](size_t column) {
                return *std::max_element(&bottoms[column], &bottoms[column] + spot.span);
            };
            const bool hasPlace = _inTurn || (IsHeaded() && _tileWidth > 0);
            size_t best = _inTurn                           ? TurnOf(*spot.tile) % columns
                : hasPlace && FlexibleWidth(*spot.tile) > 0 ? columns - spot.span
                                                            : 0;
            const size_t last = hasPlace ? best : columns - spot.span;
            for (size_t column = best + 1; column <= last; ++column) {
                // else they are read from left to right
                if (top(column) < top(best) - Spacing()) best = column;
            }
            spot.left = margin + step * float(best);
            spot.top = top(best);
            std::fill_n(&bottoms[best], spot.span, spot.top + spot.height + Spacing());
        }
        return spots;
    }
    std::vector<Node*> Tiles() const {
        auto tiles = node->Children();
        std::erase_if(tiles, [](Node* tile) { return !tile->ActiveSelf(); });
        if (IsHeaded()) std::ranges::stable_partition(tiles, [&](Node* tile) { return tile == _head.Get(); });
        return tiles;
    }
    size_t TurnOf(const Node& tile) const {
        size_t turn = 0;
        for (Node* other : node->Children()) {
            if (other == &tile) return other == _head.Get() ? 0 : turn;
            turn += other != _head.Get();  // also one that has nothing to show now
        }
        return turn;
    }
    bool IsHeaded() const { return _head && _head->Parent() == node; }
    float Room() const { return std::min(Rect()->Size().x, WidestPage); }
    size_t Columns(float tileWidth) const { return Columns(tileWidth, Room()); }
    size_t Columns(float tileWidth, float room) const {
        return size_t(std::max((room + Spacing() + 1) / (tileWidth + Spacing()), 1.f));
    }
    static size_t Ceil(size_t count, size_t each) { return (count + each - 1) / each; }
    static float FlexibleWidth(Node& tile) {
        auto* element = tile.Get<LayoutElement>();
        return element ? *element->flexibleWidth : -1;
    }
    static bool IsAsHighAsItsContent(Node& tile) {
        return tile.Rect()->anchorMin->y != tile.Rect()->anchorMax->y;
    }

    std::optional<float> NaturalSize(int axis) override {
        if (axis == 0) return std::nullopt;
        float height = 0;
        for (auto& spot : Arrange()) height = std::max(height, spot.top + spot.height);
        return height;
    }
    void LayoutAxis(int axis) override {
        if (axis == 0) return SetWidths();
        for (auto& spot : Arrange()) {
            spot.tile->Rect()->SetSpan(0, spot.left, spot.tile->Rect()->Size().x);
            spot.tile->Rect()->SetSpan(1, Rect()->Size().y - spot.top - spot.height, spot.height);
        }
    }
    void SetWidths() {
        const auto tiles = Tiles();
        if (_tileWidth <= 0) return MakeRoomForGaps(tiles);
        const size_t columns = Columns(_tileWidth);
        const Node* longest = Longest(tiles);
        for (Node* tile : tiles) {
            const float flexible = FlexibleWidth(*tile);
            const size_t span = tiles.size() == 1 && flexible != 0   ? columns
                : flexible > 0 || (flexible != 0 && tile == longest) ? std::max<size_t>(columns - 1, 1)
                                                                     : 1;
            tile->Rect()->SetSpan(0, 0, float(span) * (_tileWidth + Spacing()) - Spacing());
        }
    }
    // On a shelf as many lie side by side as with the narrow window's gaps: what those grow by is taken from the tiles.
    void MakeRoomForGaps(const std::vector<Node*>& tiles) {
        if (tiles.empty()) return;
        const float whole = _wholeTile.value_or(tiles[0]->Rect()->Size().x), room = Room();
        const float columns = std::floor((room + _spacing + 1) / (whole + _spacing)),
                    share = (room + Spacing()) / columns - Spacing();
        const bool isTight = _fullRows && columns > 1 && share + 1 < whole;
        if (!isTight && !_wholeTile) return;
        for (Node* tile : tiles) tile->Rect()->SetSpan(0, 0, isTight ? share : whole);
        _wholeTile = isTight ? std::optional(whole) : std::nullopt;
    }
    // The shelf that holds many, and more than all the others together; null without one.
    Node* Longest(const std::vector<Node*>& shelves) const {
        // these are tiles themselves, or have their places
        if (_tileWidth <= 0 || IsHeaded()) return nullptr;
        constexpr size_t many = 6;
        size_t most = 0, all = 0;
        Node* longest = nullptr;
        for (Node* shelf : shelves) {
            const size_t tiles = TilesOn(*shelf);
            all += tiles;
            if (tiles > most) most = tiles, longest = shelf;
        }
        return most >= many && 2 * most > all ? longest : nullptr;
    }
    static size_t TilesOn(Node& shelf, int depth = 3) {
        size_t tiles = 0;
        const auto* grid = shelf.Get<TileGrid>();
        const bool holdsTiles = grid && grid->_tileWidth <= 0;
        for (Node* child : shelf.Children()) {
            if (child->ActiveSelf()) tiles += holdsTiles ? 1 : depth > 0 ? TilesOn(*child, depth - 1) : 0;
        }
        return tiles;
    }
    // Side by side all cards lie equally far apart, whatever grid they are in.
    float Spacing() const {
        constexpr float inWideWindow = 24;
        return CommonServiceFactory::ServiceRegistered<IDisplayService>() && IsWide(*_display.Get())
            ? inWideWindow
            : _spacing;
    }
    void OnEnabled() override { node->SetArranges(1); }
    void OnDisabled() override { node->SetArranges(-1); }
    void OnChildrenChanged() override { Layout::Changed(*node); }

    float _spacing = 0;  // in a narrow window
    // if given, for tiles that hold grids: one of flexible width, or the longest, takes all columns but one, a single one all
    float _tileWidth = 0;
    // if it lies in here: begins the first column; shelves of flexible width fill the others, and none ever changes sides
    Weak<Node> _head;
    // the columns take one each, in order, so that none changes sides when others grow, shrink or go
    bool _inTurn = false;
    // from the left, and only the last row may be shorter; else four stand in two rows of two
    bool _fullRows = false;
    std::optional<float> _wholeTile;  // its width, while they are narrower
    Service<IDisplayService> _display;
};

// A part of a page that lies elsewhere in a wide window, where it has neighbours: so much further to the right and up, larger and
// turned, or at these distances from its parent's edges. Of several each does its share.
class WidePlace final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, WidePlace, _right, _up, _growth, _scale, _turn, _top, _bottom, _neighbour);
    }

private:
    void OnCreated() override {
        _anchors = {Rect()->anchorMin->y, Rect()->anchorMax->y},
        _edges = {Rect()->offsetMin->y, Rect()->offsetMax->y};
    }
    void OnTick() override {
        const bool isWide = IsWide(*_display.Get()) && (!_neighbour || _neighbour->ActiveSelf());
        if (std::exchange(_isWide, isWide) == isWide) return;
        const float way = isWide ? 1 : -1;  // it may have been moved otherwise, too
        Vec2 lower = Vec2{_right, _up} - _growth / 2, upper = Vec2{_right, _up} + _growth / 2;
        if (_bottom >= 0) {
            lower.y = _bottom - _edges.x, SetAxis(Rect()->anchorMin, &Vec2::y, isWide ? 0 : _anchors.x);
        }
        if (_top >= 0) {
            upper.y = -_top - _edges.y, SetAxis(Rect()->anchorMax, &Vec2::y, isWide ? 1 : _anchors.y);
        }
        Rect()->offsetMin += lower * way;
        Rect()->offsetMax += upper * way;
        Place()->scale = *Place()->scale * (isWide ? _scale : 1 / _scale);
        SetAxis(Place()->rotation, &Vec3::z, Place()->rotation->z + _turn * way);
    }

    float _right = 0, _up = 0, _top = -1, _bottom = -1;  // the latter below 0: as in a narrow window
    Vec2 _growth;  // on all sides alike
    float _scale = 1, _turn = 0;  // degrees, to the left
    Weak<Node> _neighbour;  // if given, only while it is active
    Vec2 _anchors, _edges;  // lower and upper, in a narrow window
    bool _isWide = false;
    Service<IDisplayService> _display;
};

// A page that is put together otherwise in a wide window: some of its nodes lie in others there, placed as their rectangles say.
class WideArrangement final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, WideArrangement, _moves, _shown); }

private:
    struct Edges {
        Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
    };
    struct Move {
        Weak<Node> node, to;  // to one that is never seen, if it has no place there
        float height = 0;  // there, if it is another
        Weak<Node> home;
        int index = 0;  // among its neighbours at home
        Edges edges;
        static void Describe(PartFields& f) { PART_FIELDS(f, Move, node, to, height); }
    };

    void OnCreated() override {
        for (auto& move : _moves) {
            auto& rect = *move.node->Rect();
            move.home = move.node->Parent();
            move.index = move.node->SiblingIndex();
            move.edges = {rect.anchorMin, rect.anchorMax, rect.offsetMin, rect.offsetMax};
        }
    }
    void OnResize(const IDisplayService& display) override {
        const bool isWide = IsWide(display);
        if (std::exchange(_isWide, isWide) == isWide) return;
        if (_shown) _shown->SetActive(true);  // what moves is never off on its way
        auto moves = _moves;
        if (!isWide) std::ranges::sort(moves, {}, &Move::index);  // at home each counts on those before it
        for (auto& move : moves) {
            if (!move.node) continue;
            move.node->SetParent((isWide ? move.to : move.home).Get(), false);
            if (!isWide) move.node->SetSiblingIndex(move.index);
            move.node->Rect()->SetEdges(
                move.edges.anchorMin, move.edges.anchorMax, move.edges.offsetMin, move.edges.offsetMax);
            if (isWide && move.height > 0) move.node->Rect()->SetSizeKeepingAnchors(1, move.height);
        }
        if (_shown) _shown->SetActive(isWide);
    }

    std::vector<Move> _moves;  // in the order in which neighbours lie there
    Weak<Node> _shown;  // only in a wide window
    bool _isWide = false;
};

// As wide as the cards below it, which stand in columns of one width; what is in the middle is seen if there is one.
class ColumnsWidth final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ColumnsWidth, _column, _spacing, _least, _middle); }

private:
    void OnResize(const IDisplayService& display) override {
        const float columns =
            std::floor((std::min(display.Width(), WidestPage) + _spacing) / (_column + _spacing));
        Rect()->SetSizeKeepingAnchors(0, std::max(columns * (_column + _spacing) - _spacing, _least));
        if (_middle) _middle->SetActive(columns > 2);
    }

    float _column = 668, _spacing = 24, _least = 0;
    Weak<Node> _middle;
};

}

void RegisterPageLayouts() {
    REGISTER_PARTS(TileGrid, WidePlace, WideArrangement, ColumnsWidth);
}

}
