// Rooms that come round, in which players try one game as often as they pay for, and are ranked: content/server/arenas.json.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// What a player has achieved in his last rooms.
struct ArenaRecord {
    struct Rounds {
        int count = 0, points = 0;
        int Average() const { return count ? points / count : 0; }
    };
    Rounds wordFind, rush, tumbler;
    int stars = 0, trophies = 0;
    // in each room that is over: his rank as a part of its seats
    std::vector<double> places;
    double strength = 0;  // his rounds, on average, as parts of what earns all stars
};
ArenaRecord ArenaRecordOf(Database& database, int userId, int rooms);

constexpr int MinutesToFinishRounds = 6;  // after a room has closed its doors; then its prizes are due
void SettleArenas(Call& call);  // the prizes of the caller's rooms that are over go to his inbox

}
