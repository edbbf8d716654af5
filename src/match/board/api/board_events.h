#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Asks the board to show a game as its record has it.
struct LexaroBoardResetEvent : SingletonEvent<LexaroBoardResetEvent> {
    Ref<::Lexaro::GameDetailDto> GameDetailDto;
    bool ReplayTurns = false;  // those that it has not shown yet
    bool BoardManagerBusyState = false;
};

}
