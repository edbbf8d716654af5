// All tiles of a match, wherever they are: on the board, on the player's rack, on the opponent's, put aside.
#pragma once
#include "base/culture.h"
#include "framework/mvvm/observable_list.h"
#include "match/core/board_squares.h"
#include "match/core/tile_model.h"

namespace Lexaro {

struct LexaroTileData;

class BoardTiles : public Tracked {
public:
    using TileList = std::vector<Ref<TileModel>>;
    static constexpr int RackPositions = 7;

    explicit BoardTiles(BoardSquares& squares) : Squares(squares) {}

    BoardSquares& Squares;
    ObservableList<Ref<TileModel>> Tiles;
    Observable<bool> IsBusy;      // the board shows something: tiles can't be touched
    Observable<bool> DirtyTiles;  // the player has laid tiles that are not submitted

    Signal<const TileModel&> OnTileMove;
    Signal<> OnRackOrder;  // the player has tiles in other slots than before

    // ---- Finding ----

    Ref<TileModel> GetTile(int index, TileLayer layer) const;  // or null
    TileList GetTilesOfLayer(TileLayer layer) const;
    TileList GetRackTiles() const { return GetTilesOfLayer(TileLayer::RACK); }
    TileList GetBoardPlayableTiles() const;  // those the player has laid
    int SlotsOf(TileLayer layer) const;
    int GetOpenIndex(TileLayer rack) const;  // the first free slot; -1 when it is full
    int FindEmptyNeighbor(int index, EdgeType edge) const;  // the free square nearest to that edge of a square; or -1

    // ---- The player's rack ----

    void CancelDrag();
    bool RackRecall(TileAnimationType anim);  // whether any tile had been laid
    void RackShuffle();
    void RackSort(const Culture& culture);  // by the alphabet, blanks last
    TileList MoveTilesFromRackToBoard(std::vector<Ref<LexaroTileData>> places);  // those that went; the others are recalled
    void ToggleRack(bool hide);
    void SetBlankTileLetterValue(TileModel& tile, const Text& letter);

    // ---- Tiles put aside, to be exchanged or converted: told while such a panel is open ----

    bool IsEscrowOpen = false;
    TileList EscrowTiles;
    Signal<const TileList&> OnEscrowTiles;

    // ---- What tiles tell ----

    void HandleMove(const TileModel& tile);
    void HandleVisualState();

private:
    void Arrange(const TileList& tiles, const std::vector<int>& slots);
    void CountDirtyTiles();
};

}
