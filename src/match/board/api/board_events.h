// What the match screen tells everybody, and is told.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "match/board/api/board_states.h"
#include "match/core/api/enums/turns.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

class IBoardManager;
class SquareModel;

// Raised once the manager has done what the state asks. If that led on to another state, that one was told first.
struct LexaroBoardStateEvent : SingletonEvent<LexaroBoardStateEvent> {
    BoardManagerStates State{};
    IBoardManager* BoardManager = nullptr;

    bool IsLoadingFinished() const { return State == BoardManagerStates::LOADING_FINISHED; }
    bool IsUnloading() const { return State == BoardManagerStates::UNLOAD; }
};

// Asks the board to show a game as its record has it.
struct LexaroBoardResetEvent : SingletonEvent<LexaroBoardResetEvent> {
    Ref<::Lexaro::GameDetailDto> GameDetailDto;
    bool ReplayTurns = false;  // those that it has not shown yet
};

// While it is, tiles can't be touched and the board is not zoomed.
struct BoardBusyEvent : SingletonEvent<BoardBusyEvent> {
    bool IsBusy = false;
};

// The player has pressed Play, whatever came of it.
struct WordPlayedEvent : SingletonEvent<WordPlayedEvent> {
    PlayWordStatus Status{};
};

struct BoardUpdatedEvent : SingletonEvent<BoardUpdatedEvent> {};  // after a turn: any square may have changed
struct SquareUpdatedEvent : SingletonEvent<SquareUpdatedEvent> {
    Ref<SquareModel> Model;
};

// How a bar of header or footer comes and goes.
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

// The menu or another panel has opened over the board, or the last one has closed.
struct BoardCoveredEvent : SingletonEvent<BoardCoveredEvent> {
    bool IsCovered = false;
};

struct HamburgerMenuVisibilityStateChangedEvent : SingletonEvent<HamburgerMenuVisibilityStateChangedEvent> {
    bool IsVisible = false;
};

}
