// One tile of a match: where it is, how it looks, and what the player does with it. Its place is a container (the layer)
// and a slot in it: of the rack, a square of the board.
//
//   tile->DragStart();
//   tile->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);   // dropped there
//   tile->RecallToRack(TileAnimationType::RECALL);
#pragma once
#include "base/signal.h"
#include "engine/math.h"
#include "framework/mvvm/model_base.h"
#include "match/core/api/enums/squares.h"
#include "match/core/api/enums/tiles.h"
#include "rules/board/tile.h"

namespace Lexaro {

class BoardTiles;
struct GoldenTile;
struct LexaroTurnData;

class TileModel : public ModelBase, public Tracked {
public:
    // A custom index of -1 stands for the tile's own board index. Only a tile that comes to the rack can be played.
    TileModel(BoardTiles& board, Ref<Tile> tile, TileLayer layer, int customIndex = -1);
    // One that is only shown, and belongs to no board.
    TileModel(const Text& letter, int score, GameLocale locale, bool isBlank, int index, TileLayer layer);

    void Bind(Ref<Tile> tile, TileLayer layer, int customIndex = -1);

    // ---- Where it is ----

    int Index = 0;
    TileLayer LayerState{};
    int UndoIndex = 0;  // where it was picked up
    TileLayer UndoLayer{};
    Text UndoContent;
    int OriginalIndex = 0;  // its slot on the rack, to which it goes back when it is recalled
    std::vector<int> IndexToMove;  // squares to which it may go; empty: any

    bool DragState = false;
    bool IsPlayable = false;  // the player's own, and not committed yet
    bool IsMovable = true;
    bool IsLocked = false;  // where it was meant to go
    bool IsGhost = false;  // a suggestion

    bool IsIn(TileLayer layer) const { return LayerState == layer; }
    bool IsRack() const { return IsIn(TileLayer::RACK); }
    bool IsBoard() const { return IsIn(TileLayer::BOARD); }
    bool IsDirty() const;  // the player's own, and off the rack in this turn
    bool IsBusy() const;  // can't be touched now
    bool DidPositionChange() const { return Index != UndoIndex || LayerState != UndoLayer; }

    bool CanLieOn(int square) const;  // it is free, and can be played
    SquareModifier Premium() const;  // of the square that it covers

    void DragStart();
    void HighlightSquareAtIndex(int square);  // the one it would fall on; -1 for none
    void DragEnd();
    void DragCancel(TileAnimationType anim, bool recallToRack);
    // as the player drops it; if it can't stay, it goes back
    void Move(int index, TileLayer layer, TileAnimationType anim);
    bool TryMove(int index, TileLayer layer, TileAnimationType anim);  // into a free slot
    // force: can't be undone
    void MoveInternal(int index, TileLayer layer, TileAnimationType anim, bool force);
    void UndoMove(TileAnimationType anim);
    void RecallToRack(TileAnimationType anim);
    bool TryMoveRack(TileLayer rack, TileAnimationType anim);  // into any free slot, its own first
    void RackPush(int index, TileLayer rack);  // makes room there for the tile in hand
    // it is carried elsewhere: those that made room come back
    void LeaveRack();
    void Dead() { IsPlayable = false; }

    // ---- How it looks ----

    Ref<Tile> Data;  // null for one whose letter is not known
    Text Content;
    GameLocale Locale{};
    int Score = 0;
    bool IsBlank = false;
    TileVisualState VisualState{};
    TileVisualState TurnStartState{};  // to be restored after an invalid word was shown
    TileAnimationType AnimateState{};  // how it gets to its place
    float MoveDelayRate = 0;
    bool IsHighlightLayer = false;

    bool IsValidContent() const { return !Content.Empty() && Content != " "; }
    void SetContent(const Text& letter);
    void SetVisualState(TileVisualState state, bool force = false);
    void SetTurnStartState(TileVisualState state);
    void RestoreSetTurnStartState();
    void CancelTappyTapVisualState();
    void UpdateVisualStatesFromTurn(bool isSelf, const LexaroTurnData& turn);
    void SetAnimationState(TileAnimationType state, bool update, float delayRate = 0);
    void SetHighlight(bool highlight);
    void SetEnabledMovement(bool enabled);
    void SetSquish(bool squished) { OnSquish.Raise(squished); }

    // ---- Of adventures: tiles that score more than their letter ----

    Ref<::Lexaro::GoldenTile> GoldenTile;
    bool IsSpecialBlank = false;

    bool HasSpecialTile() const { return GoldenTile || IsSpecialBlank; }
    void SetGoldenTile(Ref<::Lexaro::GoldenTile> golden);  // or null
    void SetAdventuresBlankTile(uint16_t score);

    // ---- Its dance, when its word was played ----

    float DanceDelay = 0;  // seconds
    int DanceScore = 0;  // its share of the turn's
    Vec2 RackUpFlyLocation;  // where that flies, in the world

    void RackUpFinished();  // by its view: the score has arrived

    // ---- For its view ----

    Signal<> OnMove;
    Signal<bool> OnDragState;
    Signal<TileVisualState> OnVisualState;
    Signal<Text> OnContent;
    Signal<bool> OnHighlightLayer;
    Signal<bool> OnEnableMovement;
    Signal<bool> OnSquish;  // a played word has its moment, or it is over
    Signal<> OnStopAnimations;

    // In lists, a tile is its place.
    bool Equals(const TileModel& other) const {
        return Index == other.Index && LayerState == other.LayerState;
    }
    int CompareTo(const TileModel& other) const;
    std::string ToString() const;

private:
    void RefreshVisualState();
    void OverrideScore(std::optional<uint16_t> score);
    bool IsFree(int slot, TileLayer rack) const;
    void Push(int towards, TileLayer rack);

    Weak<BoardTiles> _board;
};

}
