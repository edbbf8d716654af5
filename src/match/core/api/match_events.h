#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

// A match is about to be shown.
struct GameDtoReadyEvent : SingletonEvent<GameDtoReadyEvent> {
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::GameType GameType{};
    bool IsMultiplayer = false;
};

// The rules have refused what was done on the board.
struct ProcessActionErrorEvent : SingletonEvent<ProcessActionErrorEvent> {};

}
