// What a game was started from, in groups.
#pragma once
#include "platform/foundation/api/enums/game_lists.h"

namespace Kindrel {

// Somebody whom the server finds.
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
