// The places where tiles rest: squares of the board, slots of a rack, letters of a word on display.
//
//   grid.Arrange(7, 1, TileLayer::TILE_SWAP_RACK);   // from now on the match's tiles of that layer lie in its cells
//   TileDropManager::GetDropTarget(TileLayer::BOARD, 112)->Above();
#pragma once
#include "engine/component.h"
#include "match/core/api/enums/tiles.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class GridLayout3D;

enum class TileDropEdge : int32_t { NONE = 0, TOP = 1, BOTTOM = 2, LEFT = 4, RIGHT = 8 };

// One cell of a grid. Whatever its size on the screen, it is 100 units wide and high for what lies in it.
class TileDropTarget final : public Component {
public:
    static constexpr float Size = 100;

    int targetIndex = 0;
    TileLayer targetType{};
    TileDropEdge tileDropEdge{};  // the grid's edges that it touches, added

    bool IsOnEdge(TileDropEdge edge) const { return int(tileDropEdge) & int(edge); }
    Vec2 Middle() const { return Place()->WorldPosition().Flat(); }
    Node& Above();  // of the cell's place and size, drawn over all tiles of the grid

private:
    friend GridLayout3D;
    void Put(Vec2 middle, float scale);

    Weak<GridLayout3D> _grid;
    Weak<Node> _above;
};

// Fills its node's rectangle with cells, numbered from 0 row by row from the top.
class GridLayout3D final : public Component {
public:
    static void Describe(PartFields& f);

    // again: the cells are kept, with what lies in them
    void Arrange(int width, int height, TileLayer layer);

    Weak<Node> CollectingPlace;  // where its tiles fly at the end of a match; none: to its first cell

    int Columns() const { return _width; }
    int Rows() const { return _height; }
    std::span<const Weak<TileDropTarget>> GetDropTargets() const {
        return std::span(_dropTargets).first(size_t(_width * _height));
    }
    TileDropTarget* GetDropTarget(int index) const;  // or null

    bool Contains(Vec2 world, float margin = 0) const;  // and is on the screen
    // The nearest cell of those that `accepts`, or of all; the first of two equally near; −1 for none.
    int GetIndexFromPosition(Vec2 world, const std::function<bool(int)>& accepts = {}) const;

private:
    friend TileDropTarget;
    void OnRectChanged() override { PlaceCells(); }
    void PlaceCells();
    Node& Overlay();

    Ref<Template> _template;  // of a cell; none: bare ones
    std::vector<Weak<TileDropTarget>> _dropTargets;
    Weak<Node> _overlay;
    int _width = 0, _height = 0;
    TileLayer _layer{};
};

// Knows for each layer the grid that was arranged last, for as long as that lives.
namespace TileDropManager {
// or null; suggestions lie on the grid of what they suggest
GridLayout3D* GetGrid(TileLayer layer);
TileDropTarget* GetDropTarget(TileLayer layer, int index);  // or null
}

}
