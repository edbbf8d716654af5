/*
 * Runs the state machine that the board managers share. A change of state stops the routines of
 * the old state, drops its input holds, sets the busy state and the buttons, and only then lets
 * the derived class do the work of the new one. A counter of entries tells routines and input
 * holds whether the state they belong to is still the same visit. Once the board is unloaded, no
 * state but the final one can follow and no routine starts.
 */
#include "match/board/manager/base_board_manager.h"

#include "framework/assets/api/lexaro_audio_config.h"
#include "match/hud/celebration_vm.h"
#include "match/hud/header_vm.h"
#include "match/board/api/board_events.h"
#include "match/board/manager/timing.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_boosts.h"
#include "match/core/api/records/settings.h"
#include "match/core/board_model.h"

namespace Lexaro {

using enum BoardManagerStates;

// The pace is a factor on the time: at 0.5, a wait of 2 seconds takes 1.
double BoardTiming::ApplyPace(double seconds) {
    return seconds * Settings::BoardPace();
}

// Game is read through GameService, so GameService has to stay declared before it in the class.
BaseBoardManager::BaseBoardManager(::Lexaro::BoardModel& board, BoardViews views)
    : Board(board), Views(std::move(views)), GameService{}, Game(GameService->Game()) {}

LexaroBoardVM* BaseBoardManager::LexaroBoardVm() const {
    return Views.Board.Get();
}

LexaroHeaderVM* BaseBoardManager::LexaroHeaderVm() const {
    return Views.Header.Get();
}

// ---- States ----

bool BaseBoardManager::ChangeState(BoardManagerStates newState) {
    if (newState == _state) return false;
    if (IsUnloaded() && newState != UNLOADING_FINISHED) return false;
    _state = newState;
    // This comes before Reenter(), so no routine of the match is still waiting when StateChanged()
    // tears the board down.
    if (IsUnloaded()) StopRoutines();
    Reenter(newState);
    // The event follows the work of the state. If StateChanged() has already moved on to another
    // state, the event for that one is raised first.
    LexaroBoardStateEvent::Raise(newState, this);
    return true;
}

// ChangeState() sets _state before it calls this, so the two don't call each other forever.
// Entering the present state again runs its work, but raises no LexaroBoardStateEvent.
void BaseBoardManager::Reenter(BoardManagerStates state) {
    if (state != _state) {
        ChangeState(state);
        return;
    }
    ++_stateEntries;
    _inputBlocks = 0;
    // The list is emptied before the routines are stopped, so that those started by StateChanged()
    // below go into a fresh one.
    for (auto& routine : std::exchange(_stateRoutines, {})) routine.Stop();
    // Busy state and buttons get their defaults before StateChanged(), which may then set them
    // differently.
    UpdateBusyState();
    SetUIButtonsDisabled(!StartsWithButtons());
    StateChanged();
}

void BaseBoardManager::ChangeState(BoardManagerStates newState, double delay) {
    StartInState(ChangeStateLater(newState, delay));
}

Routine BaseBoardManager::ChangeStateLater(BoardManagerStates newState, double delay) {
    co_await BoardTiming::PacedSeconds(delay);
    // Reenter() also works if the target is the present state, where ChangeState() would do
    // nothing.
    Reenter(newState);
}

// ---- Routines ----

RoutineHandle BaseBoardManager::Start(Routine routine) {
    if (IsUnloaded()) return {};
    return _routines.Start(std::move(routine));
}

void BaseBoardManager::StartInState(Routine routine) {
    const int entry = _stateEntries;
    auto started = Start(std::move(routine));
    if (entry == _stateEntries) {
        _stateRoutines.push_back(started);
    } else {
        // The routine has already entered another state, before its first wait.
        started.Stop();
    }
}

// ---- Input ----

Connection BaseBoardManager::BlockInput() {
    ++_inputBlocks;
    UpdateBusyState();
    // The entry is remembered so that a late release doesn't count. A hold from entry 4 that is
    // released in entry 5 would otherwise take the counter from 0 to -1.
    return Connection([self = Weak(this), entry = _stateEntries] {
        // Entering a state ends all holds.
        if (!self || self->_stateEntries != entry) return;
        --self->_inputBlocks;
        self->UpdateBusyState();
    });
}

// SYNC counts as a state for playing while the game is still on, so the player can move tiles
// during it.
bool BaseBoardManager::IsBusy() const {
    const bool isForPlaying =
        IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER) || (IsIn(SYNC) && !Board.IsGameOver());
    return _inputBlocks > 0 || !isForPlaying;
}

bool BaseBoardManager::StartsWithButtons() const {
    // When several opponents have played, all their words are shown first.
    const bool isMoreToShow = GameService->IsMultiplayer() && Board.OpponentTurnPending();
    return !IsBusy() && !Board.IsGameOver() && !isMoreToShow;
}

// ---- Leaving ----

bool BaseBoardManager::AreBoostersPendingToFinish() const {
    return GameService->Boosts().ShouldBlockGameInputs;
}

bool BaseBoardManager::CanLeaveBoard() const {
    const auto celebration = Views.Celebration->State();
    const bool isCelebrating =
        celebration != CELEBRATION_STATES::NONE && celebration != CELEBRATION_STATES::CELEBRATION_OVER;
    return IsIn(READY_SELF_PLAYER, GAME_OVER, READY_OPPONENT_PLAYER, SYNC) && !isCelebrating &&
        !AreBoostersPendingToFinish();
}

void BaseBoardManager::TryLeaveBoard() {
    // The method passes itself as the callback, so when that is called, all the checks are made
    // anew.
    if (IsUnloaded() || !_leaveModule.CanLeaveBoard({this, &BaseBoardManager::TryLeaveBoard})) return;
    LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
    LeaveBoard();
}

}
