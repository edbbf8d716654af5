// Groups of start contexts, which tell from where a player has started a game.
#pragma once
#include "platform/foundation/api/enums/game_lists.h"

namespace Kindrel {

// Whether the server has chosen the opponent.
inline bool IsRandom(StartContext context) {
    using enum StartContext;
    return context == Random || context == EotoNewGameMatchMe || context == OverflowMenuNewGameMatchMe ||
        context == MainLobbyNewGameMatchMe;
}

inline bool IsTournament(StartContext context) {
    using enum StartContext;
    return (context >= TournamentStandings && context <= TournamentPromo) ||
        context == TournamentIncentivizedEntry || context == TournamentReentry ||
        context == TournamentConcurrentList || context == TournamentEventLobby ||
        context == TournamentEventLobbyDetails;
}

}
