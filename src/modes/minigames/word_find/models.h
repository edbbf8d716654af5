// The grid of Divu Daro and the way of the finger across it. The letters are the rules'; this says how they got where they are.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/modes/api/records/puzzle_tiles.h"

namespace Lexaro {

// A movement is ended by the tile's view: in READY, or in DISABLED when the tile is gone.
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

// One for each cell that is no hole, for the whole game.
struct VadiRiveTileModel : ModelBase {
    Ref<PremiumTile> Tile;
    int Index = 0;  // in the rules' grid
    int Column = 0, Row = 0;  // from the top left of the cells that are used
    VadiRiveTileVisualState VisualState{};
    int DelayMultiplier = 0;  // its place among those that move with it
    int FallingFrom = 0;  // so many rows above

    bool CanBeSelected() const;
    bool Touches(const VadiRiveTileModel& other) const {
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

    Ref<VadiRiveTileModel> TileAt(int column, int row) const;  // or null
    Ref<VadiRiveTileModel> TileOf(int index) const;
    bool IsAny(VadiRiveTileVisualState state) const;
    VadiRiveTiles PlainTiles() const;

    void Refill(Grid grid);  // tiles that have moved fall from where they were, new ones from above the grid
    void StartVortex();
    void FallOff();
};

class VadiRiveSelectedModel : public ModelBase {
public:
    VadiRiveTiles SelectedModels;
    // a neighbour goes on, the last but one goes back; false for all others
    bool AddToSelection(const Ref<VadiRiveTileModel>& tile);
    void Select(const VadiRiveTiles& way);  // instead
    void Clear(VadiRiveTileVisualState state = VadiRiveTileVisualState::READY);
    std::vector<int> GetSelectedIndices() const;

    VadiRiveTiles HintedModels;
    void ShowHint(VadiRiveTiles word);
    Ref<VadiRiveTileModel> NextHintTile() const;  // while the way follows the hint
};

}
