// Arenas open one room after the other. There, players compete for the best score in a game, and pay for each
// attempt. content/server/arenas.json lists them.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// A player's results in the last rooms.
struct ArenaRecord {
    struct Rounds {
        int count = 0, points = 0;
        int Average() const { return count ? points / count : 0; }
    };
    Rounds wordFind, rush, tumbler;
    int stars = 0, trophies = 0;
    // For each room that is over, the player's rank divided by the number of seats.
    std::vector<double> relativeRanks;
    double strength = 0;  // the average score, as a share of the score that earns all stars
    // The same, without the rounds that reached less than half of the player's best score in their room. So a
    // player can't get weaker rivals by throwing away a round.
    double strengthForRivals = 0;
};
// Looks at no more than `rooms` rooms, the latest first.
ArenaRecord ArenaRecordOf(Database& database, int userId, int rooms);

// How long rounds may go on after their room has closed. Then the prizes are due.
constexpr int MinutesToFinishRounds = 6;
// Posts the prizes of the caller's rooms that are over to the caller's inbox.
void SettleArenas(Call& call);

}
