/*
 * Lets the player pick a letter for a blank tile and then releases that tile. Bind fills the menu,
 * and each letter in it leads back to OnBlankTilePressed. A choice or the close button moves the
 * state to CLOSE; `_stateComplete` then turns it into CLOSED, where the tile is reset and
 * `_onClose` runs.
 */
#include "match/hud/blank_tile_vm.h"

#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/core/tile_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using enum BLANK_TILE_STATES;

void BlankTileVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _buttonClose, _stateComplete, _blankTileMenuLetters);
}

void BlankTileVM::OnCreated() {
    _buttonClose.Set({this, &BlankTileVM::PressedButtonClose});
    // One callback ends both transitions: OPEN becomes OPENED, and CLOSE becomes CLOSED.
    _stateComplete.Set([this] { ChangeState(IsOpen() ? OPENED : CLOSED); });
}

void BlankTileVM::Bind(const BoardModel& board) {
    _blankTileMenuLetters.Clear();
    for (auto& letter : GetMenuLetterArray(board, /*includeBlanks=*/false, /*includeBoard=*/false)) {
        letter->Select = {this, &BlankTileVM::OnBlankTilePressed};
        _blankTileMenuLetters.Add(letter);
    }
}

void BlankTileVM::RegisterCallbacks(Action<const CountModel&> selected, Action<> onClose) {
    _selectedTile = std::move(selected);
    _onClose = std::move(onClose);
}

void BlankTileVM::ChangeState(BLANK_TILE_STATES state) {
    if (state == _state) return;
    _state.Set(state);
    if (state == OPEN) Service<ITriggerService>()->CheckTrigger(Triggers::EnterBlankTileSelect);
    // The nested call sets CLOSE. The outer one then returns below, because its own `state` is
    // still SELECTED_A_TILE.
    if (state == SELECTED_A_TILE) ChangeState(CLOSE);
    if (state != CLOSED) return;
    // BlankTile is emptied before `_onClose` runs, so the callback may already set another tile.
    if (auto tile = std::exchange(BlankTile, nullptr)) {
        tile->SetVisualState(tile->IsBoard() ? TileVisualState::PLACING : TileVisualState::DEFAULT_RACK);
        tile->SetHighlight(false);
        tile->CancelTappyTapVisualState();
    }
    if (_onClose) _onClose();
}

bool BlankTileVM::ChooseLetter(const Text& letter) {
    if (!IsOpen()) return false;
    for (auto choice : _blankTileMenuLetters) {
        if (choice->letter == letter) {
            OnBlankTilePressed(*choice);
            return true;
        }
    }
    // An open panel reports true even for a letter that it doesn't offer.
    return true;
}

void BlankTileVM::OnBlankTilePressed(const CountModel& letter) {
    if (!IsOpen()) return;
    if (_selectedTile) _selectedTile(letter);
    ChangeState(SELECTED_A_TILE);
}

// In a duel, the opponent's word may have taken the square that the blank came from.
void BlankTileVM::PressedButtonClose() {
    if (!IsOpen()) return;
    if (auto tile = BlankTile; tile && tile->IsBoard()) {
        // A tile from the rack needs no free square, nor does one that hasn't moved.
        const bool isFree = tile->UndoLayer == TileLayer::RACK || !tile->DidPositionChange() ||
            tile->CanLieOn(tile->UndoIndex);
        if (isFree) {
            tile->UndoMove(TileAnimationType::ANIMATE);
        } else {
            tile->RecallToRack(TileAnimationType::ANIMATE);
        }
    }
    ChangeState(CLOSE);
}

}
