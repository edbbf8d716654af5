// All tiles of a match, wherever they are: on the board, on a rack, or put aside to be exchanged.
#pragma once
#include "base/culture.h"
#include "framework/mvvm/observable_list.h"
#include "match/core/board_squares.h"
#include "match/core/tile_model.h"

namespace Lexaro {

struct LexaroTileData;
struct TransferTile;

// A golden tile that flies from the square where it was made to the player's rack.
struct FlyingGoldenTileModel {
    Ref<::Lexaro::GoldenTile> GoldenTile;
    int RackSlot = 0;
    float Delay = 0;  // seconds
    Action<Ref<::Lexaro::GoldenTile>> Callback;  // called when the tile has arrived
};

class BoardTiles : public Tracked {
public:
    using TileList = std::vector<Ref<TileModel>>;
    static constexpr int RackPositions = 7;

    explicit BoardTiles(BoardSquares& squares) : Squares(squares) {}

    BoardSquares& Squares;
    ObservableList<Ref<TileModel>> Tiles;
    Observable<bool> IsBusy;      // the board is showing something, and tiles can't be touched
    Observable<bool> DirtyTiles;  // the player has laid tiles, but not played them

    Signal<const TileModel&> OnTileMove;
    Signal<> OnRackReordered;  // the tiles on the rack are in other slots than before

    // ---- Finding ----

    Ref<TileModel> GetTile(int index, TileLayer layer) const;  // or null
    TileList GetTilesOfLayer(TileLayer layer) const;
    TileList GetRackTiles() const { return GetTilesOfLayer(TileLayer::RACK); }
    TileList GetBoardPlayableTiles() const;  // laid by the player, but not played yet
    int SlotCount(TileLayer layer) const;
    int FirstFreeSlot(TileLayer rack) const;  // the first free slot, or -1
    // The free square next to `index` that is nearest to that edge, or -1.
    int FindEmptyNeighbor(int index, EdgeType edge) const;

    // ---- The player's rack ----

    // The tiles that have made room for the dragged one, with the slots where they were before.
    std::vector<std::pair<Weak<TileModel>, int>> PushedTiles;
    void CancelDrag();
    bool RackRecall(TileAnimationType anim);  // false if no tile was laid
    void RackShuffle();
    void SortRack(const Culture& culture);  // alphabetically, blanks last
    // Recalls all tiles, then lays those that `places` asks for. Returns the tiles that it has laid.
    TileList MoveTilesFromRackToBoard(std::vector<Ref<LexaroTileData>> places);
    void ToggleRack(bool hide);
    void SetBlankTileLetterValue(TileModel& tile, const Text& letter);
    bool MoveToSwapRack(std::vector<Ref<TransferTile>> letters);  // false: the rack lacks some of them

    // Lets as many golden tiles fly to the rack as have room there. Returns their number.
    int AddGoldenTilesFlying(
        const std::vector<Ref<GoldenTile>>& goldenTiles, const Action<Ref<GoldenTile>>& callback);
    Signal<const std::vector<FlyingGoldenTileModel>&> OnFlyingTiles;

    // ---- How several tiles look ----

    void UpdateTileAnimationState(TileLayer layer, TileAnimationType state);
    void UpdateTileVisualState(TileLayer layer, TileVisualState state);  // skips disabled tiles
    void UpdateTileVisualState(const std::vector<int>& indexes, TileLayer layer, TileVisualState state);
    void UpdateTileVisualHighlightState(const std::vector<int>& indexes, TileLayer layer, bool highlight);
    // Remembers the present look, which comes back after an invalid word was marked.
    void SetTurnStartState(const std::vector<int>& indexes, TileLayer layer);

    // Lets the tiles of a played turn dance one after another, and their scores fly to a point of the world.
    // Returns the number of tiles.
    int StartDance(const LexaroTurnData& turn, Vec2 flyTo, float secondsApart = 0.2f);
    // A tile's score has arrived. The flags tell whether it is the first one, and whether it is the last one.
    Signal<int, bool, bool> OnRackUpFinished;

    // ---- Tiles put aside, to be exchanged or converted ----

    // EscrowTiles is only kept up to date while the panel for this is open.
    bool IsEscrowOpen = false;
    TileList EscrowTiles;
    Signal<const TileList&> OnEscrowTiles;

    // ---- Called by the tiles ----

    void HandleMove(const TileModel& tile);
    void HandleVisualState();
    void HandleRackUp(const TileModel& tile);

private:
    void ArrangeRack(const TileList& tiles, const std::vector<int>& slots);
    void CountDirtyTiles();
    TileList TilesAt(const std::vector<int>& indexes, TileLayer layer) const;

    int _danceCount = 0, _finishedDances = 0;
};

}
