// The models of the grid, and of the word that the player traces through it. The letters come from the
// rules. These models add how the tiles get to their places.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/api/records/puzzle_tiles.h"

namespace Lexaro {

// What a tile does. At the end of a movement, the tile's view sets READY, or DISABLED if the tile has
// vanished.
enum class VadiRiveTileVisualState : int32_t {
    DISABLED = 0,
    UPGRADING = 3,
    SELECTED = 4,
    READY = 5,
    SCALING_DOWN = 6,
    WRONG_SELECTION = 7,
    FALLING = 8,
    ON_VORTEX = 10,
    FALLING_OFF = 12,
};

// A cell of the grid that isn't a hole. The cell stays for the whole round, while its letter changes.
struct VadiRiveTileModel : ModelBase {
    Ref<PremiumTile> Tile;
    int Index = 0;  // in the grid of the rules, which includes holes
    int Column = 0, Row = 0;  // counted from the top left, without empty columns and rows at the edges
    VadiRiveTileVisualState VisualState{};
    int DelayMultiplier = 0;  // the tile's position among those that move one after the other
    int FallingFrom = 0;      // how many rows the tile falls

    bool CanBeSelected() const;
    bool IsNeighbourOf(const VadiRiveTileModel& other) const {
        return std::abs(Column - other.Column) <= 1 && std::abs(Row - other.Row) <= 1;
    }
    void SetVisualState(VadiRiveTileVisualState state, int delayMultiplier = 0);
};
using VadiRiveTiles = std::vector<Ref<VadiRiveTileModel>>;

class VadiRiveBoardModel : public ModelBase {
public:
    using Grid = std::span<const Ref<PremiumTile>>;
    explicit VadiRiveBoardModel(Grid grid);

    int Columns = 0, Rows = 0;
    VadiRiveTiles Tiles;  // row by row

    Ref<VadiRiveTileModel> TileAt(int column, int row) const;  // null for a hole
    Ref<VadiRiveTileModel> TileByIndex(int index) const;
    bool IsAny(VadiRiveTileVisualState state) const;
    VadiRiveTiles TilesWithoutPremium() const;

    // Takes over the letters of the rules. Tiles that have moved fall from their old places, and new tiles
    // fall from above the grid.
    void Refill(Grid grid);
    void StartVortex();
    void FallOff();
};

class VadiRiveSelectedModel : public ModelBase {
public:
    VadiRiveTiles SelectedModels;
    // A neighbour of the last tile extends the word. The last tile but one takes the last one back. Returns
    // false for any other tile.
    bool AddToSelection(const Ref<VadiRiveTileModel>& tile);
    void SelectPath(const VadiRiveTiles& path);  // replaces the selection
    void ClearSelection(VadiRiveTileVisualState state = VadiRiveTileVisualState::READY);
    std::vector<int> GetSelectedIndices() const;

    VadiRiveTiles HintedModels;
    void ShowHint(VadiRiveTiles word);
    Ref<VadiRiveTileModel> NextHintTile() const;  // null unless the selected tiles follow the hint
};

}
