// Enumerations for the events lobby. The server's settings contain the names of their members.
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

// The sections of the events lobby. It has two layouts, to which the first three and the last three belong.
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
