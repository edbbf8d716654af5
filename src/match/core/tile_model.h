// One tile of a match: where it is, how it looks, and what the player does with it. Its place consists of a
// layer, such as the rack or the board, and of an index: the slot of the rack, or the square of the board.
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
    // `customIndex` is used instead of the tile's BoardIndex, unless it's -1. Only tiles that come to the
    // rack can be played.
    TileModel(BoardTiles& board, Ref<Tile> tile, TileLayer layer, int customIndex = -1);
    // For a tile that is only shown, and belongs to no board.
    TileModel(const Text& letter, int score, GameLocale locale, bool isBlank, int index, TileLayer layer);

    void Bind(Ref<Tile> tile, TileLayer layer, int customIndex = -1);

    // ---- Where it is ----

    int Index = 0;
    TileLayer LayerState{};
    int UndoIndex = 0;  // where the player has picked it up
    TileLayer UndoLayer{};
    Text UndoContent;
    // The slot of the rack to which it returns. It changes whenever the tile moves on the rack. The order of
    // the rack is saved by it.
    int OriginalIndex = 0;
    std::vector<int> IndexToMove;  // the only squares where it may be laid; empty: any

    bool DragState = false;
    bool IsPlayable = false;  // the player can still lay it or take it back
    bool IsMovable = true;
    bool IsLocked = false;  // lies on a square of IndexToMove, and stays there
    bool IsGhost = false;  // only a suggestion

    bool IsIn(TileLayer layer) const { return LayerState == layer; }
    bool IsRack() const { return IsIn(TileLayer::RACK); }
    bool IsBoard() const { return IsIn(TileLayer::BOARD); }
    bool IsDirty() const;  // off the rack, and not played yet
    bool IsBusy() const;  // can't be touched now
    bool DidPositionChange() const { return Index != UndoIndex || LayerState != UndoLayer; }

    bool CanLieOn(int square) const;  // the square is free, and not disabled
    SquareModifier Premium() const;  // of the square under the tile

    void DragStart();
    void HighlightSquareAtIndex(int square);  // where the tile would land if it was dropped; -1: nowhere
    void DragEnd();
    void DragCancel(TileAnimationType anim, bool recallToRack);
    // What happens when the player drops the tile there. If it can't stay, it goes back.
    void Move(int index, TileLayer layer, TileAnimationType anim);
    bool TryMove(int index, TileLayer layer, TileAnimationType anim);  // false if the slot isn't free
    // `force`: UndoMove can't take the move back.
    void MoveInternal(int index, TileLayer layer, TileAnimationType anim, bool force);
    void UndoMove(TileAnimationType anim);
    void RecallToRack(TileAnimationType anim);
    bool TryMoveRack(TileLayer rack, TileAnimationType anim);  // to its own slot, or else to any free one
    // While this tile is dragged over a rack, the others make room for it at `index`.
    void RackPush(int index, TileLayer rack);
    // This tile is dragged away from the rack again: the others go back.
    void ReturnPushedTiles();
    void Dead() { IsPlayable = false; }

    // ---- How it looks ----

    Ref<Tile> Data;  // null if the letter isn't known
    Text Content;
    GameLocale Locale{};
    int Score = 0;
    bool IsBlank = false;
    TileVisualState VisualState{};
    TileVisualState TurnStartState{};  // comes back after an invalid word was marked
    TileAnimationType AnimateState{};  // how the tile gets to its place
    float MoveDelayRate = 0;
    bool IsHighlightLayer = false;

    bool IsValidContent() const { return !Content.Empty() && Content != " "; }
    void SetContent(const Text& letter);
    void SetVisualState(TileVisualState state, bool force = false);
    void SetTurnStartState(TileVisualState state);
    void RestoreSetTurnStartState();
    void CancelTappyTapVisualState();
    void UpdateVisualStatesFromTurn(bool isSelf, const LexaroTurnData& turn);
    // `update`: a view that exists already starts the animation at once.
    void SetAnimationState(TileAnimationType state, bool update, float delayRate = 0);
    void SetHighlight(bool highlight);
    void SetEnabledMovement(bool enabled);
    void SetSquish(bool squished) { OnSquish.Raise(squished); }

    // ---- Adventures: tiles that score more than their letter ----

    Ref<::Lexaro::GoldenTile> GoldenTile;
    bool IsSpecialBlank = false;

    bool HasSpecialTile() const { return GoldenTile || IsSpecialBlank; }
    void SetGoldenTile(Ref<::Lexaro::GoldenTile> golden);  // or null
    void SetAdventuresBlankTile(uint16_t score);

    // ---- The dance of the tile when its word was played ----

    float DanceDelay = 0;  // seconds
    int DanceScore = 0;  // the tile's share of the turn's score
    Vec2 RackUpFlyLocation;  // where this score flies, in the world

    void RackUpFinished();  // called by the view when the score has arrived

    // ---- Signals for the view ----

    Signal<> OnMove;
    Signal<bool> OnDragState;
    Signal<TileVisualState> OnVisualState;
    Signal<Text> OnContent;
    Signal<bool> OnHighlightLayer;
    Signal<bool> OnEnableMovement;
    Signal<bool> OnSquish;  // true: a played word is being celebrated
    Signal<> OnStopAnimations;

    // Lists compare tiles by their places.
    bool Equals(const TileModel& other) const {
        return Index == other.Index && LayerState == other.LayerState;
    }
    int CompareTo(const TileModel& other) const;
    std::string ToString() const;

private:
    void RefreshVisualState();
    void OverrideScore(std::optional<uint16_t> score);
    bool IsFree(int slot, TileLayer rack) const;
    void PushTowards(int freeSlot, TileLayer rack);

    Weak<BoardTiles> _board;
};

}
