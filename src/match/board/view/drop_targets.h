// The places where tiles lie: squares of the board, slots of a rack, letters of a word on display.
//
//   // From now on, the match's tiles of this layer lie in the cells of the grid.
//   grid.Arrange(7, 1, TileLayer::TILE_SWAP_RACK);
//   TileDropManager::GetDropTarget(TileLayer::BOARD, 112)->NodeAbove();
#pragma once
#include "engine/component.h"
#include "match/core/api/enums/tiles.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class GridLayout3D;

enum class TileDropEdge : int32_t { NONE = 0, TOP = 1, BOTTOM = 2, LEFT = 4, RIGHT = 8 };

// One cell of a grid. For the tile in it, the cell always measures 100 × 100 units, whatever its size on the
// screen.
class TileDropTarget final : public Component {
public:
    static constexpr float Size = 100;

    int targetIndex = 0;
    TileLayer targetType{};
    TileDropEdge tileDropEdge{};  // the edges of the grid that the cell touches, as flags

    bool IsOnEdge(TileDropEdge edge) const { return int(tileDropEdge) & int(edge); }
    Vec2 Middle() const { return Place()->WorldPosition().Flat(); }
    Node& NodeAbove();  // a node of the same place and size, drawn above all tiles of the grid

private:
    friend GridLayout3D;
    void PlaceAt(Vec2 middle, float scale);

    Weak<GridLayout3D> _grid;
    Weak<Node> _above;
};

// Fills its node's rectangle with cells, numbered from 0 row by row from the top.
class GridLayout3D final : public Component {
public:
    static void Describe(PartFields& f);

    // Can be called again. The cells that exist already are kept, together with their tiles.
    void Arrange(int width, int height, TileLayer layer);

    Weak<Node> CollectingPlace;  // where the tiles fly at the end of a match; null: to the first cell

    int Columns() const { return _width; }
    int Rows() const { return _height; }
    std::span<const Weak<TileDropTarget>> GetDropTargets() const {
        return std::span(_dropTargets).first(size_t(_width * _height));
    }
    TileDropTarget* GetDropTarget(int index) const;  // or null

    bool Contains(Vec2 world, float margin = 0) const;  // false if the grid isn't visible
    // The index of the nearest cell that `accepts` allows, or -1. Without `accepts`, all cells are allowed.
    int GetIndexFromPosition(Vec2 world, const std::function<bool(int)>& accepts = {}) const;

private:
    friend TileDropTarget;
    void OnRectChanged() override { PlaceCells(); }
    void PlaceCells();
    Node& Overlay();

    Ref<Template> _template;  // of the cells; null: they are empty nodes
    std::vector<Weak<TileDropTarget>> _dropTargets;
    Weak<Node> _overlay;
    int _width = 0, _height = 0;
    TileLayer _layer{};
};

// Finds the grid of each layer: the one that was arranged last, if it still exists.
namespace TileDropManager {
// Null if there is none. Suggested tiles lie on the grid of the board or of the rack.
GridLayout3D* GetGrid(TileLayer layer);
TileDropTarget* GetDropTarget(TileLayer layer, int index);  // or null
}

}
