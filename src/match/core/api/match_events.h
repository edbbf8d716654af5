#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class TileModel;

// A match is about to be shown.
struct GameDtoReadyEvent : SingletonEvent<GameDtoReadyEvent> {
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::GameType GameType{};
    bool IsMultiplayer = false;
};

struct TileMovedEvent : SingletonEvent<TileMovedEvent> {
    const ::Lexaro::TileModel* TileModel = nullptr;
};

struct RackSortedEvent : SingletonEvent<RackSortedEvent> {
    std::vector<Ref<TileModel>> Rack;  // slot by slot
};

// The rules have refused what was done on the board.
struct ProcessActionErrorEvent : SingletonEvent<ProcessActionErrorEvent> {};

}
