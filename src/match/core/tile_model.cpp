/*
 * Moves a tile between racks, board and hand, and keeps enough of its past to bring it back.
 * DragStart notes position and letter and puts the tile in VOID; Move chooses what to do, TryMove
 * checks the target, and MoveInternal changes the position and reports it to view and board.
 * UndoMove returns to the noted position, RecallToRack to the last rack slot. Neighbours pushed
 * aside on a rack are listed in the board's PushedTiles until they are returned or the next drag
 * begins. Moving needs a board, which tiles made from just a letter aren't given.
 */
#include "match/core/tile_model.h"

#include "match/core/board_tiles.h"
#include "match/core/turn_data.h"
#include "platform/foundation/log.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

namespace {

bool IsRackLayer(TileLayer layer) {
    return layer == TileLayer::RACK || layer == TileLayer::TILE_SWAP_RACK ||
        layer == TileLayer::TILE_CONVERT_RACK;
}

}

TileModel::TileModel(BoardTiles& board, Ref<Tile> tile, TileLayer layer, int customIndex) : _board(&board) {
    Bind(std::move(tile), layer, customIndex);
}

TileModel::TileModel(
    const Text& letter, int score, GameLocale locale, bool isBlank, int index, TileLayer layer)
    : Index(index),
      LayerState(layer),
      OriginalIndex(index),
      Content(letter),
      Locale(locale),
      Score(score),
      IsBlank(isBlank) {
    RefreshVisualState();
}

// Makes the model stand for another tile and drops restrictions left from the one before. With a
// null tile, only the position and state are reset, and the old letter and score stay.
void TileModel::Bind(Ref<Tile> tile, TileLayer layer, int customIndex) {
    IndexToMove.clear();
    // A custom index wins over the tile's own: 3 gives 3 even if BoardIndex is 112, and -1 gives
    // 112. Without a tile, -1 stays -1.
    const int index = customIndex == -1 && tile ? tile->BoardIndex : customIndex;
    Index = UndoIndex = OriginalIndex = index;
    LayerState = UndoLayer = layer;
    AnimateState = TileAnimationType::SNAP;
    DragState = IsLocked = false;
    RefreshVisualState();
    if (tile) {
        Data = tile;
        IsBlank = tile->IsBlank;
        Content = tile->Content.Letter;
        Locale = tile->Content.Locale;
        Score = tile->ScoreOverride.value_or(tile->Score);
    }
    RaiseChange();
}

// Tells whether the tile is away from its rack without being committed. A tile in the hand counts,
// and so does one on the swap rack. Committed tiles have IsPlayable off and never count.
bool TileModel::IsDirty() const {
    using enum TileLayer;
    if (!IsPlayable) return false;
    if (DragState) return true;
    return LayerState != RACK && LayerState != UI && LayerState != GHOST && LayerState != GHOST_RACK &&
        LayerState != OPPONENT_BOARD;
}

bool TileModel::IsBusy() const {
    // A tile without a board counts as busy.
    return !_board || _board->IsBusy;
}

SquareModifier TileModel::Premium() const {
    auto square = IsBoard() && _board ? _board->Squares.GetSquare(Index) : nullptr;
    return square ? square->Modifier : SquareModifier::DEFAULT;
}

bool TileModel::CanLieOn(int square) const {
    // The order matters: Contains has to accept the square before GetSquare is used on it. A
    // square whose tile is being dragged counts as free.
    return _board && _board->Squares.Contains(square) && !_board->Squares.GetSquare(square)->IsDisabled &&
        IsFree(square, TileLayer::BOARD);
}

int TileModel::CompareTo(const TileModel& other) const {
    // Sorts by layer first and by index within a layer.
    return LayerState == other.LayerState ? Index - other.Index : int(LayerState) - int(other.LayerState);
}

std::string TileModel::ToString() const {
    return Concat(EnumName(LayerState), ":", Index, " '", Content, "'");
}

// ---- In the player's hand ----

void TileModel::DragStart() {
    if (DragState) return;
    if (_board) _board->CancelDrag();  // only one tile can be dragged
    // Has to be noted before the layer becomes VOID, or an undo would have nowhere to go.
    UndoContent = Content;
    UndoLayer = LayerState;
    UndoIndex = Index;
    LayerState = TileLayer::VOID;
    DragState = true;
    OnDragState.Raise(true);
    // Tiles pushed during an earlier drag keep their new slots from here on.
    if (_board) _board->PushedTiles.clear();
    if (_board) _board->HandleMove(*this);
}

void TileModel::HighlightSquareAtIndex(int square) {
    if (_board) _board->Squares.SetHovered(square);
}

void TileModel::DragEnd() {
    // May be called when nothing is dragged, as MoveInternal does for each move: the signal is
    // raised only if a drag really ends.
    if (std::exchange(DragState, false)) OnDragState.Raise(false);
    HighlightSquareAtIndex(-1);
}

void TileModel::DragCancel(TileAnimationType anim, bool recallToRack) {
    if (!DragState) return;
    DragEnd();
    if (recallToRack) {
        RecallToRack(anim);
    } else {
        // The tile is still in VOID here, so this is a real move back to where DragStart found it.
        // The caller's animation is used only for a recall.
        Move(UndoIndex, UndoLayer, TileAnimationType::ANIMATE);
    }
}

void TileModel::Move(int index, TileLayer layer, TileAnimationType anim) {
    using enum TileLayer;
    // A ghost can't choose its square: each valid index becomes the start square, unless it goes
    // back to the rack.
    if (IsGhost && layer != RACK && index != -1) index = _board->Squares.StartIndex();
    bool isGuided = layer != RACK && !IndexToMove.empty();
    // IndexToMove limits a guided tile to certain squares. If it holds 112 and 113, a move to 114
    // is undone, and one to 112 succeeds and locks the tile there. The rack stays allowed.
    if (isGuided && (layer != BOARD || std::ranges::count(IndexToMove, index) == 0)) {
        UndoMove(anim);
    } else if (layer == BOARD && _board->Squares.Contains(index)) {
        if (!TryMove(index, BOARD, anim)) return;  // the square is taken, and the tile stays in the hand
        if (!isGuided) return;
        // Must come before the lock, because SetEnabledMovement does nothing for a locked tile.
        SetEnabledMovement(false);
        IsLocked = true;
    } else if (layer == BOARD || IsRackLayer(layer)) {
        // BOARD gets here only with an index outside the board, which TryMove refuses, so the tile
        // goes back to the rack. The same happens if a rack slot is taken.
        if (!TryMove(index, layer, anim)) RecallToRack(TileAnimationType::RECALL);
    } else if (layer == VOID) {
        Log::Error("TileModel.Move :: Can not move to virtual layers !");
        UndoMove(anim);
    }
}

bool TileModel::TryMove(int index, TileLayer layer, TileAnimationType anim) {
    if (layer == TileLayer::VOID) {
        Log::Error("TileModel.TryMove :: Can not move to virtual layers !");
        return false;
    }
    // Checked first, because the lines below look up the square and the slot by this index.
    if (index < 0 || index >= _board->SlotCount(layer)) return false;
    if (layer == TileLayer::BOARD && _board->Squares.GetSquare(index)->IsDisabled) return false;
    auto occupant = _board->GetTile(index, layer);
    // Its own slot is no obstacle. The move then succeeds, even if nothing changes.
    if (occupant && occupant.Get() != this) return false;
    MoveInternal(index, layer, anim, false);
    return true;
}

// Changes the position without asking whether the slot is free; that is the caller's task. With
// `force`, the new position also becomes the one to undo to, and the move is reported even if the
// tile was there already.
void TileModel::MoveInternal(int index, TileLayer layer, TileAnimationType anim, bool force) {
    if (force) {
        UndoIndex = index;
        UndoLayer = layer;
    } else {
        // Keeps the slot for a later recall. It comes before the early return, so it's also
        // updated when the tile doesn't move. The other racks don't count.
        if (layer == TileLayer::RACK) OriginalIndex = index;
        if (Index == index && LayerState == layer) return;
    }
    Index = index;
    LayerState = layer;
    AnimateState = anim;
    // The drag ends after the new position is set and before the move is reported, so listeners
    // find a tile at rest in its new place.
    DragEnd();
    OnMove.Raise();
    if (_board) _board->HandleMove(*this);
}

void TileModel::UndoMove(TileAnimationType anim) {
    DragEnd();
    // A blank may have been given another letter since the position was noted, so the letter is
    // undone even if the tile hasn't moved.
    if (IsBlank) _board->SetBlankTileLetterValue(*this, UndoContent);
    if (DidPositionChange()) {
        MoveInternal(UndoIndex, UndoLayer, anim, false);
    } else {
        _board->HandleMove(*this);  // a blank has got its letter back
    }
}

void TileModel::RecallToRack(TileAnimationType anim) {
    if (!IsPlayable || IsRack()) return;
    // A tile in the hand is in VOID and skips this, keeping the position that DragStart noted.
    if (IsBoard()) {
        // The player hasn't picked it up, so DragStart hasn't noted where it was.
        UndoIndex = Index;
        UndoLayer = LayerState;
    }
    DragEnd();
    TryMoveRack(TileLayer::RACK, anim);
}

bool TileModel::TryMoveRack(TileLayer rack, TileAnimationType anim) {
    if (!IsRackLayer(rack)) {
        Log::Warn("A tile was to go to a rack, but this is none", {{"layer", rack}});
        return false;
    }
    // The slot where it last lay comes first. If that is taken or outside this rack, the lowest
    // free slot is used; on a full rack the tile doesn't move.
    if (TryMove(OriginalIndex, rack, anim)) return true;
    for (int slot = 0; slot < _board->SlotCount(rack); ++slot) {
        if (TryMove(slot, rack, anim)) return true;
    }
    return false;
}

// ---- Making room on a rack ----

bool TileModel::IsFree(int slot, TileLayer rack) const {
    auto tile = _board->GetTile(slot, rack);
    // A tile in the hand doesn't hold its slot.
    return !tile || tile->DragState;
}

void TileModel::RackPush(int index, TileLayer rack) {
    auto rackTiles = _board->GetRackTiles();
    const bool isAnyFixed = std::ranges::any_of(rackTiles,
        [](auto& tile) { return tile->VisualState == TileVisualState::DISABLE || !tile->IsMovable; });
    // One disabled or immovable tile on the rack is enough to stop all pushing, even if it isn't
    // in the way.
    if (isAnyFixed) return;
    auto tileInTheWay = _board->GetTile(index, rack);
    if (!tileInTheWay || tileInTheWay->DragState) return;
    int left = index;
    int right = index;
    const int slots = _board->SlotCount(rack);
    while (left >= 0 && !IsFree(left, rack)) --left;
    while (right < slots && !IsFree(right, rack)) ++right;
    // The left side wins even if the right gap is nearer. With 2 and 3 taken and both 1 and 4
    // free, a push at 3 goes towards 1. If neither side has a gap, nothing moves.
    if (left >= 0) {
        tileInTheWay->PushTowards(left, rack);
    } else if (right < slots) {
        tileInTheWay->PushTowards(right, rack);
    }
}

// Moves the tile by one slot towards the free slot `freeSlot`. The tiles between do the same before.
void TileModel::PushTowards(int freeSlot, TileLayer rack) {
    // To free slot 3 with the gap at 1, the tile on 3 first has its neighbour on 2 move to 1, and
    // then takes 2 itself. Moving first would put two tiles on one slot.
    int next = Index + (freeSlot > Index ? 1 : -1);
    if (next != freeSlot) {
        if (auto neighbor = _board->GetTile(next, rack)) neighbor->PushTowards(freeSlot, rack);
    }
    auto& pushedTiles = _board->PushedTiles;
    // Only the first slot is noted, so a tile pushed several times in one drag still returns to
    // where it began.
    if (std::ranges::none_of(pushedTiles, [&](auto& known) { return known.first.Get() == this; })) {
        pushedTiles.emplace_back(this, Index);
    }
    MoveInternal(next, rack, TileAnimationType::ANIMATE, false);
}

void TileModel::ReturnPushedTiles() {
    if (!_board) return;
    // The list is emptied before the tiles move. Two tiles can share a slot for a moment on the
    // way back, so this uses MoveInternal; TryMove would refuse.
    for (auto& [tile, slot] : std::exchange(_board->PushedTiles, {})) {
        if (tile) tile->MoveInternal(slot, tile->LayerState, TileAnimationType::ANIMATE, false);
    }
}

// ---- How it looks ----

void TileModel::RefreshVisualState() {
    using enum TileVisualState;
    // Layers that aren't listed, such as VOID and the swap rack, keep the look the tile had
    // before. Only RACK makes the tile playable again.
    switch (LayerState) {
        case TileLayer::RACK:
            IsPlayable = true;
            VisualState = DEFAULT_RACK;
            break;
        case TileLayer::GHOST_RACK: VisualState = DEFAULT_RACK; break;
        case TileLayer::BOARD:
        case TileLayer::GHOST: VisualState = DEFAULT_BOARD; break;
        case TileLayer::UI:
        case TileLayer::CUSTOM: VisualState = DEFAULT_UI; break;
        case TileLayer::OPPONENT_BOARD: VisualState = OPPONENT_BOARD; break;
        default: break;
    }
}

void TileModel::SetContent(const Text& letter) {
    Content = letter;
    OnContent.Raise(letter);
}

void TileModel::SetVisualState(TileVisualState state, bool force) {
    if (state == VisualState && !force) return;
    VisualState = state;
    OnVisualState.Raise(state);
    if (_board) _board->HandleVisualState();
    // Tapping a tile replaces the start of a drag, so these two states note the position and
    // letter for an undo, as DragStart does.
    if (state != TileVisualState::TAPPY_TAP_SWAP && state != TileVisualState::TAPPY_TAP_BOARD) return;
    UndoLayer = LayerState;
    UndoIndex = Index;
    UndoContent = Content;
}

void TileModel::SetTurnStartState(TileVisualState state) {
    // INVALID is shown but not remembered, so RestoreSetTurnStartState can bring back the look
    // from before.
    if (state != TileVisualState::INVALID) TurnStartState = state;
    SetVisualState(state);
}

void TileModel::RestoreSetTurnStartState() {
    if (TurnStartState == TileVisualState::DEFAULT_RACK || TurnStartState == TileVisualState::DEFAULT_UI) {
        return;
    }
    // Set directly, so the view is told even if the state is the same, and the board isn't told at
    // all.
    VisualState = TurnStartState;
    OnVisualState.Raise(VisualState);
}

void TileModel::CancelTappyTapVisualState() {
    using enum TileVisualState;
    if (IsRack() && VisualState == TAPPY_TAP_BOARD) {
        SetVisualState(DEFAULT_RACK);
    } else if (IsRack() && VisualState == TAPPY_TAP_SWAP) {
        SetVisualState(EXCHANGE_SALE);
    } else if (IsBoard()) {
        // Applies to any look a tile on the board has. On the main rack, only the two tapped
        // states are changed.
        SetVisualState(PLACING);
    } else if (!IsRack() && IsRackLayer(LayerState)) {
        SetVisualState(EXCHANGE_ESCROW);
    }
}

void TileModel::UpdateVisualStatesFromTurn(bool isSelf, const LexaroTurnData& turn) {
    using enum TileVisualState;
    // Tiles that the player has laid in advance stay as they are during the opponent's turn.
    if (IsIn(TileLayer::UI) || (!isSelf && IsBoard() && IsDirty())) return;
    bool isInTurn = IsBoard() && turn.GetTileData(Index);
    if (isInTurn) {
        // The player's own fresh tiles are still dirty here and are handled at the end.
        if (!IsDirty()) SetTurnStartState(RECENTLY_USED);
    } else if (VisualState != EXCHANGE_ESCROW) {
        if (IsRack() && turn.TurnType == TurnType::SWAP) {
            SetTurnStartState(DEFAULT_RACK);
        } else if (turn.TurnType == TurnType::PLAY) {
            SetTurnStartState(IsBoard() ? DEFAULT_BOARD : DEFAULT_RACK);
        }
    }
    if (!IsDirty()) return;
    // During the opponent's turn, dirty tiles on the board have returned above, so this recalls
    // those in the hand or on another rack. In the player's own turn, only a dragged tile is
    // recalled.
    if (!isSelf || DragState) RecallToRack(TileAnimationType::RECALL);
    if (!isSelf || !IsBoard()) return;
    // From now on IsDirty is false and RecallToRack leaves the tile alone.
    IsPlayable = false;  // committed
    OriginalIndex = Index;
    TurnStartState = RECENTLY_PLAYED;
}

void TileModel::SetAnimationState(TileAnimationType state, bool update, float delayRate) {
    AnimateState = state;
    MoveDelayRate = delayRate;
    if (update) OnMove.Raise();
}

void TileModel::SetGoldenTile(Ref<::Lexaro::GoldenTile> golden) {
    GoldenTile = std::move(golden);
    // Null takes the golden score away: a tile worth 4 with a golden score of 10 shows 10, and
    // then 4 again.
    OverrideScore(GoldenTile ? std::optional(uint16_t(GoldenTile->Score)) : std::nullopt);
}

void TileModel::SetAdventuresBlankTile(uint16_t score) {
    IsSpecialBlank = true;
    OverrideScore(score);
}

void TileModel::OverrideScore(std::optional<uint16_t> score) {
    // Needs a tile from Bind. The override is written to its data as well, so binding the same
    // tile again gives the same score.
    Data->ScoreOverride = score;
    Score = score.value_or(Data->Score);
    RaiseChange();
}

void TileModel::RackUpFinished() {
    if (_board) _board->HandleRackUp(*this);
}

void TileModel::SetHighlight(bool highlight) {
    IsHighlightLayer = highlight;
    OnHighlightLayer.Raise(highlight);
}

void TileModel::SetEnabledMovement(bool enabled) {
    // A locked tile ignores enabling as well as disabling, until Bind removes the lock.
    if (IsLocked) return;
    IsMovable = enabled;
    OnEnableMovement.Raise(enabled);
}

}
