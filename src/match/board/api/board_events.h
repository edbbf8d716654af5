// The events that the match screen raises or reacts to.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "match/board/api/board_states.h"
#include "match/core/api/enums/turns.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

class IBoardManager;
class SquareModel;

// Raised when the board manager has entered a state and done its work. If this work has led to another
// state, the event of that other state comes first. REMATCH is only announced: the manager stays in
// GAME_OVER.
struct LexaroBoardStateEvent : SingletonEvent<LexaroBoardStateEvent> {
    BoardManagerStates State{};
    IBoardManager* BoardManager = nullptr;

    bool IsLoadingFinished() const { return State == BoardManagerStates::LOADING_FINISHED; }
    bool IsUnloading() const { return State == BoardManagerStates::UNLOAD; }
};

// Asks the board to show the game as it is in the record.
struct LexaroBoardResetEvent : SingletonEvent<LexaroBoardResetEvent> {
    Ref<::Lexaro::GameDetailDto> GameDetailDto;
    bool ReplayTurns = false;  // the match has been loaded again, so the board must show its turns again
};

// While the board is busy, the player can't touch the tiles or zoom.
struct BoardBusyEvent : SingletonEvent<BoardBusyEvent> {
    bool IsBusy = false;
};

// Raised when the player has pressed Play. Status says what came of it.
struct WordPlayedEvent : SingletonEvent<WordPlayedEvent> {
    PlayWordStatus Status{};
};

// Raised after a turn. Any square may have changed.
struct BoardUpdatedEvent : SingletonEvent<BoardUpdatedEvent> {};
struct SquareUpdatedEvent : SingletonEvent<SquareUpdatedEvent> {
    Ref<SquareModel> Model;
};

// How a bar of the header or the footer appears and disappears.
enum class BarState : int32_t {
    HIDDEN = 0,
    IDLE = 1,
    SLIDE_LEFT = 2,
    SLIDE_RIGHT = 3,
    SLIDE_UP = 4,
    SLIDE_DOWN = 5,
    SLIDE_FROM_LEFT = 6
};
ENUM_NAMES(BarState, HIDDEN, IDLE, SLIDE_LEFT, SLIDE_RIGHT, SLIDE_UP, SLIDE_DOWN, SLIDE_FROM_LEFT)

struct LexaroHeaderBoosterBarStateEvent : SingletonEvent<LexaroHeaderBoosterBarStateEvent> {
    BarState State{};
};

// Raised when the menu or another panel has opened over the board, and when the last one has closed.
struct BoardCoveredEvent : SingletonEvent<BoardCoveredEvent> {
    bool IsCovered = false;
};

struct HamburgerMenuVisibilityStateChangedEvent : SingletonEvent<HamburgerMenuVisibilityStateChangedEvent> {
    bool IsVisible = false;
};

}
