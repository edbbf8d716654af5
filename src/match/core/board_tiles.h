// All tiles of a match, wherever they are: on the board, on the player's rack, on the opponent's, put aside.
#pragma once
#include "base/culture.h"
#include "framework/mvvm/observable_list.h"
#include "match/core/board_squares.h"
#include "match/core/tile_model.h"

namespace Lexaro {

struct LexaroTileData;
struct TransferTile;

struct FlyingGoldenTileModel {
    Ref<::Lexaro::GoldenTile> GoldenTile;  // from the square that has made it
    int RackSlot = 0;
    float Delay = 0;                       // seconds
    Action<Ref<::Lexaro::GoldenTile>> Callback;  // when it has arrived
};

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
    // the free square nearest to that edge of a square; or -1
    int FindEmptyNeighbor(int index, EdgeType edge) const;

    // ---- The player's rack ----

    // where tiles were before they made room for the one in hand
    std::vector<std::pair<Weak<TileModel>, int>> Pushed;
    void CancelDrag();
    bool RackRecall(TileAnimationType anim);  // whether any tile had been laid
    void RackShuffle();
    void RackSort(const Culture& culture);  // by the alphabet, blanks last
    // those that went; the others are recalled
    TileList MoveTilesFromRackToBoard(std::vector<Ref<LexaroTileData>> places);
    void ToggleRack(bool hide);
    void SetBlankTileLetterValue(TileModel& tile, const Text& letter);
    bool MoveToSwapRack(std::vector<Ref<TransferTile>> letters);  // false: the rack lacks some of them

    // As many as have room on the rack; how many these are.
    int AddGoldenTilesFlying(
        const std::vector<Ref<GoldenTile>>& golden, const Action<Ref<GoldenTile>>& callback);
    Signal<const std::vector<FlyingGoldenTileModel>&> OnFlyingTiles;

    // ---- How many of them look ----

    void UpdateTileAnimationState(TileLayer layer, TileAnimationType state);
    void UpdateTileVisualState(TileLayer layer, TileVisualState state);  // but of those that are disabled
    void UpdateTileVisualState(const std::vector<int>& indexes, TileLayer layer, TileVisualState state);
    void UpdateTileVisualHighlightState(const std::vector<int>& indexes, TileLayer layer, bool highlight);
    void SetTurnStartState(const std::vector<int>& indexes, TileLayer layer);  // is the one they have now

    // The tiles of a played turn's words dance one after another, and their scores fly to a point of the world.
    int StartDance(const LexaroTurnData& turn, Vec2 flyTo, float secondsApart = 0.2f);  // how many
    Signal<int, bool, bool> OnRackUpFinished;  // a score has arrived; whether it is the first, and the last

    // ---- Tiles put aside, to be exchanged or converted: told while such a panel is open ----

    bool IsEscrowOpen = false;
    TileList EscrowTiles;
    Signal<const TileList&> OnEscrowTiles;

    // ---- What tiles tell ----

    void HandleMove(const TileModel& tile);
    void HandleVisualState();
    void HandleRackUp(const TileModel& tile);

private:
    void Arrange(const TileList& tiles, const std::vector<int>& slots);
    void CountDirtyTiles();
    TileList At(const std::vector<int>& indexes, TileLayer layer) const;

    int _dances = 0, _dancesDone = 0;
};

}
