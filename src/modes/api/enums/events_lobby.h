// The names of both stand in the server's settings.
#pragma once
#include "base/enum_names.h"

namespace Lexaro {

enum class LobbyEventId : int32_t {
    Quest = 0,
    Exercises = 1,
    PuzzlePath = 2,
    Duels = 3,
    Masters = 4,
    Adventures = 5,
    Showdown = 6,
    DailyPuzzle = 7,
    Education = 8,
    None = 10000,  // a tile that only fills a gap
};
ENUM_NAMES(LobbyEventId, Quest, Exercises, PuzzlePath, Duels, Masters, Adventures, Showdown, DailyPuzzle,
    Education, None)

// The sections of the events lobby: three of its first layout, three of its second.
enum class EventsLobbyContainerId : int32_t {
    Header,
    GameModes,
    SpecialEvents,
    PromotedGame,
    RecommendedGames,
    AllGames
};
ENUM_NAMES(EventsLobbyContainerId, Header, GameModes, SpecialEvents, PromotedGame, RecommendedGames, AllGames)

}
