// Events about the match that is open on the board.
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
    std::vector<Ref<TileModel>> Rack;  // from left to right
};

// The rules have refused an action of the player.
struct ProcessActionErrorEvent : SingletonEvent<ProcessActionErrorEvent> {};

}
