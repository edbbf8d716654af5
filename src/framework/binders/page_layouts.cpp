// Components that lay out a page: cards in columns, and parts that lie elsewhere in a wide window.
#include "engine/layout.h"
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

constexpr float CardWidth = 668;
constexpr float CardGap = 24;  // in a wide window
// Three cards and the gaps between them. In a wider window the page is centred and stays that wide, instead
// of filling only a few long rows at the top.
constexpr float MaxPageWidth = 3 * CardWidth + 2 * CardGap;

// Arranges its children, the tiles, in as many columns as fit. Each tile goes into the column that is clearly
// the shortest so far, or else into the leftmost one.
class TileGrid final : public Component, public ILayoutSized, public ILayoutController {
public:
    static void Describe(PartFields& f) {
        f.Field("spacing", &TileGrid::_spacing);
        f.Field("tileWidth", &TileGrid::_tileWidth);
        f.Field("fullRows", &TileGrid::_fullRows);
        f.Field("head", &TileGrid::_head);
        f.Field("inTurn", &TileGrid::_fillsColumnsInTurn);
    }

private:
    struct Spot {
        Node* tile;
        float left, top, height;
        size_t span;  // number of columns
    };
    std::vector<Spot> PlanSpots() const {
        std::vector<Spot> spots;
        size_t neededColumns = 0;
        for (Node* tile : Tiles()) {
            const float height =
                IsAsHighAsItsContent(*tile) ? Layout::PreferredSize(*tile, 1) : tile->Rect()->Size().y;
            if (height <= 0) continue;  // the tile has nothing to show
            const size_t span = _tileWidth > 0 ? ColumnCount(_tileWidth, tile->Rect()->Size().x) : 1;
            spots.push_back({.tile = tile, .left = 0, .top = 0, .height = height, .span = span});
            neededColumns += spots.back().span;
        }
        if (spots.empty()) return spots;
        const float tileWidth = _tileWidth > 0 ? _tileWidth : spots[0].tile->Rect()->Size().x;
        const float columnStep = tileWidth + Spacing();
        size_t columns = ColumnCount(tileWidth);
        const bool areEquallyHigh =
            std::ranges::all_of(spots, [&](auto& spot) { return spot.height == spots[0].height; });
        if (!_fullRows) columns = std::min(columns, neededColumns);
        // Tiles of the same size are spread evenly over the rows: two and two instead of three and one.
        if (!_fullRows && areEquallyHigh && neededColumns == spots.size()) {
            columns = DivideRoundedUp(neededColumns, DivideRoundedUp(neededColumns, columns));
        }
        const float margin = (Rect()->Size().x - (columnStep * float(columns) - Spacing())) / 2;
        std::vector<float> bottoms(columns);
        for (auto& spot : spots) {
            spot.span = std::min(spot.span, columns);
            auto topIn = [&](size_t column) {
                return *std::max_element(&bottoms[column], &bottoms[column] + spot.span);
            };
            const auto fixedColumn = FixedColumn(*spot.tile, spot.span, columns);
            size_t bestColumn = fixedColumn.value_or(0);
            const size_t last = fixedColumn.value_or(columns - spot.span);
            for (size_t column = bestColumn + 1; column <= last; ++column) {
                // If the difference is small, the tiles stay in reading order, from left to right.
                if (topIn(column) < topIn(bestColumn) - Spacing()) bestColumn = column;
            }
            spot.left = margin + columnStep * float(bestColumn);
            spot.top = topIn(bestColumn);
            std::fill_n(&bottoms[bestColumn], spot.span, spot.top + spot.height + Spacing());
        }
        return spots;
    }
    // The tile's column, unless the tile goes into the shortest one.
    std::optional<size_t> FixedColumn(Node& tile, size_t span, size_t columns) const {
        const size_t last = columns - span;
        if (_fillsColumnsInTurn) return std::min(OrderOf(tile) % columns, last);
        if (!HasHead() || _tileWidth <= 0) return std::nullopt;
        return FlexibleWidth(tile) > 0 ? last : 0;
    }
    std::vector<Node*> Tiles() const {
        auto tiles = node->Children();
        std::erase_if(tiles, [](Node* tile) { return !tile->ActiveSelf(); });
        if (HasHead()) std::ranges::stable_partition(tiles, [&](Node* tile) { return tile == _head.Get(); });
        return tiles;
    }
    // The tile's number among the children. Those that show nothing now count, too, so that the others keep
    // their columns when one appears.
    size_t OrderOf(const Node& tile) const {
        size_t order = 0;
        for (Node* other : node->Children()) {
            if (other == &tile) return other == _head.Get() ? 0 : order;
            if (other != _head.Get()) ++order;
        }
        return order;
    }
    bool HasHead() const { return _head && _head->Parent() == node; }
    float AvailableWidth() const { return std::min(Rect()->Size().x, MaxPageWidth); }
    size_t ColumnCount(float tileWidth) const { return ColumnCount(tileWidth, AvailableWidth()); }
    size_t ColumnCount(float tileWidth, float room) const {
        return size_t(std::max((room + Spacing() + 1) / (tileWidth + Spacing()), 1.f));
    }
    // count / each, rounded up
    static size_t DivideRoundedUp(size_t count, size_t each) { return (count + each - 1) / each; }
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
        for (auto& spot : PlanSpots()) height = std::max(height, spot.top + spot.height);
        return height;
    }
    void LayoutAxis(int axis) override {
        if (axis == 0) return SetWidths();
        for (auto& spot : PlanSpots()) {
            spot.tile->Rect()->SetSpan(0, spot.left, spot.tile->Rect()->Size().x);
            spot.tile->Rect()->SetSpan(1, Rect()->Size().y - spot.top - spot.height, spot.height);
        }
    }
    void SetWidths() {
        const auto tiles = Tiles();
        if (_tileWidth <= 0) return MakeRoomForGaps(tiles);
        const size_t columns = ColumnCount(_tileWidth);
        const Node* longest = LongestShelf(tiles);
        for (Node* tile : tiles) {
            const float flexible = FlexibleWidth(*tile);
            size_t span = 1;
            if (tiles.size() == 1 && flexible != 0) {
                span = columns;
            } else if (flexible > 0 || (flexible != 0 && tile == longest)) {
                span = std::max<size_t>(columns - 1, 1);
            }
            const float width = float(span) * (_tileWidth + Spacing()) - Spacing();
            tile->Rect()->SetSpan(/*axis=*/0, /*low=*/0, width);
        }
    }
    // The gaps are larger in a wide window. With _fullRows, a row still holds as many tiles as with the small
    // gaps: the tiles become narrower instead.
    void MakeRoomForGaps(const std::vector<Node*>& tiles) {
        if (tiles.empty()) return;
        const float fullWidth = _fullTileWidth.value_or(tiles[0]->Rect()->Size().x);
        const float room = AvailableWidth();
        const float columns = std::floor((room + _spacing + 1) / (fullWidth + _spacing));
        const float narrowWidth = (room + Spacing()) / columns - Spacing();
        const bool isTight = _fullRows && columns > 1 && narrowWidth + 1 < fullWidth;
        if (!isTight && !_fullTileWidth) return;
        for (Node* tile : tiles) {
            tile->Rect()->SetSpan(/*axis=*/0, /*low=*/0, isTight ? narrowWidth : fullWidth);
        }
        _fullTileWidth = isTight ? std::optional(fullWidth) : std::nullopt;
    }
    // Children that contain tiles themselves are called shelves. Returns the one that has many tiles, and
    // more than all others together, or null if there is none.
    Node* LongestShelf(const std::vector<Node*>& shelves) const {
        // Without _tileWidth the children are tiles. With a head, the shelves have fixed columns.
        if (_tileWidth <= 0 || HasHead()) return nullptr;
        constexpr size_t minTiles = 6;
        size_t maxTiles = 0, allTiles = 0;
        Node* longest = nullptr;
        for (Node* shelf : shelves) {
            const size_t tiles = CountTiles(*shelf);
            allTiles += tiles;
            if (tiles > maxTiles) {
                maxTiles = tiles;
                longest = shelf;
            }
        }
        return maxTiles >= minTiles && 2 * maxTiles > allTiles ? longest : nullptr;
    }
    // The number of tiles on a shelf. They may lie up to `depth` levels below its children.
    static size_t CountTiles(Node& shelf, int depth = 3) {
        size_t tiles = 0;
        const auto* grid = shelf.Get<TileGrid>();
        const bool holdsTiles = grid && grid->_tileWidth <= 0;
        for (Node* child : shelf.Children()) {
            if (!child->ActiveSelf()) continue;
            if (holdsTiles) {
                ++tiles;
            } else if (depth > 0) {
                tiles += CountTiles(*child, depth - 1);
            }
        }
        return tiles;
    }
    // In a wide window all grids have the same gaps, because their cards lie side by side.
    float Spacing() const {
        const bool isWide =
            CommonServiceFactory::ServiceRegistered<IDisplayService>() && IsWide(*_display.Get());
        return isWide ? CardGap : _spacing;
    }
    void OnEnabled() override { node->ChangeArrangerCount(1); }
    void OnDisabled() override { node->ChangeArrangerCount(-1); }
    void OnChildrenChanged() override { Layout::MarkChanged(*node); }

    float _spacing = 0;  // the gap between tiles in a narrow window
    // The width of a column, if the children are shelves. A single shelf takes all columns; one of flexible
    // width, or the longest, takes all but one.
    float _tileWidth = 0;
    // If this node is one of the children, it begins the first column. Shelves of flexible width then lie in
    // the other columns, and no shelf ever changes its column.
    Weak<Node> _head;
    // Puts one tile after the other into the next column, so that no tile changes its column when others
    // grow, shrink or disappear.
    bool _fillsColumnsInTurn = false;
    // Fills the rows from the left, so that only the last one may be shorter. Otherwise four tiles may lie in
    // two rows of two.
    bool _fullRows = false;
    std::optional<float> _fullTileWidth;  // the tiles' own width, while MakeRoomForGaps makes them narrower
    Service<IDisplayService> _display;
};

// Gives a part of a page another place in a wide window, where other parts lie beside it. It can be moved,
// enlarged, scaled and rotated, or kept at a distance from its parent's edges. If a node has several of these
// components, their changes add up.
class WidePlace final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, WidePlace, _right, _up, _growth, _scale, _turn, _top, _bottom, _neighbour);
    }

private:
    void OnCreated() override {
        _anchors = {Rect()->anchorMin->y, Rect()->anchorMax->y};
        _edges = {Rect()->offsetMin->y, Rect()->offsetMax->y};
    }
    void OnStarted() override { OnTick(); }  // a new node must not be drawn at its narrow place first
    void OnTick() override {
        const bool isWide = IsWide(*_display.Get()) && (!_neighbour || _neighbour->ActiveSelf());
        const bool wasWide = std::exchange(_isWide, isWide);
        if (wasWide == isWide) return;
        // The changes are added or taken back, because others may have moved the node, too.
        const float sign = isWide ? 1 : -1;
        Vec2 lower = Vec2{_right, _up} - _growth / 2;
        Vec2 upper = Vec2{_right, _up} + _growth / 2;
        if (_bottom >= 0) {
            lower.y = _bottom - _edges.x;
            SetAxis(Rect()->anchorMin, &Vec2::y, isWide ? 0 : _anchors.x);
        }
        if (_top >= 0) {
            upper.y = -_top - _edges.y;
            SetAxis(Rect()->anchorMax, &Vec2::y, isWide ? 1 : _anchors.y);
        }
        Rect()->offsetMin += lower * sign;
        Rect()->offsetMax += upper * sign;
        Place()->scale = *Place()->scale * (isWide ? _scale : 1 / _scale);
        SetAxis(Place()->rotation, &Vec3::z, Place()->rotation->z + _turn * sign);
    }

    float _right = 0, _up = 0;  // how far the node moves
    float _top = -1, _bottom = -1;  // distances from the parent's edges; −1: not used
    Vec2 _growth;  // added to the size, one half on each side
    float _scale = 1, _turn = 0;  // _turn in degrees, anticlockwise
    Weak<Node> _neighbour;  // if set, the node has its other place only while this one is active
    Vec2 _anchors, _edges;  // of the lower (x) and the upper edge (y), in a narrow window
    bool _isWide = false;
    Service<IDisplayService> _display;
};

// Rearranges a page in a wide window: some of its nodes get other parents there. They keep their anchors and
// their distances from the parent's edges.
class WideArrangement final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, WideArrangement, _moves, _shown); }

private:
    struct Edges {
        Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
    };
    struct Move {
        Weak<Node> node;
        Weak<Node> to;  // the parent in a wide window; an inactive one hides the node
        float height = 0;  // in a wide window; 0: unchanged
        Weak<Node> home;  // the parent in a narrow window
        int index = 0;  // the node's place among the children of `home`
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
        const bool wasWide = std::exchange(_isWide, isWide);
        if (wasWide == isWide) return;
        // While nodes move, neither their old nor their new parent may be inactive, or the nodes would be
        // disabled.
        if (_shown) _shown->SetActive(true);
        auto moves = _moves;
        // On the way back, an index is only right when the nodes before it are in place.
        if (!isWide) std::ranges::sort(moves, {}, &Move::index);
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

    std::vector<Move> _moves;  // in the order in which the nodes lie in their parents in a wide window
    Weak<Node> _shown;  // active only in a wide window
    bool _isWide = false;
};

// Makes its node as wide as the columns of cards below it. _middle is only shown if there are more than two
// columns.
class ColumnsWidth final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ColumnsWidth, _column, _spacing, _least, _middle); }

private:
    void OnResize(const IDisplayService& display) override {
        const float columns =
            std::floor((std::min(display.Width(), MaxPageWidth) + _spacing) / (_column + _spacing));
        Rect()->SetSizeKeepingAnchors(0, std::max(columns * (_column + _spacing) - _spacing, _least));
        if (_middle) _middle->SetActive(columns > 2);
    }

    float _column = CardWidth, _spacing = CardGap, _least = 0;
    Weak<Node> _middle;
};

}

void RegisterPageLayouts() {
    REGISTER_PARTS(TileGrid, WidePlace, WideArrangement, ColumnsWidth);
}

}
