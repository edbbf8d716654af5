// Residents are computer players who behave like people. They take time to think about their turns, answer
// questions and invitations after a while, and join games and tournaments that are open to all players.
// content/server/opponents.json lists them, and residents.json says how they behave.
//
// Everything that a resident does is a request to the server, like those that clients send. Such a request is
// called an errand. It waits in the database until it is due, so that it isn't lost when the server restarts.
#pragma once
#include "server/core/router.h"

namespace Lexaro {
struct GameDetailDto;
struct PeerDataRequest;
}

namespace Lexaro::Server {

// Sends the request to the server in the name of a computer player, after so many seconds. If the same
// request is waiting already, it is sent at the earlier of the two times.
//   ScheduleErrand(call, id, 5, Api::AddFavorite(userId));
void ScheduleErrand(Call& call, int residentId, double seconds, const NetworkRequestConfig& request);

// Picks a resident who plays about as well as the caller, isn't blocked by the caller, and isn't in a live
// match. Returns 0 if there is none.
int PickResident(Call& call);

// Whether a computer player is on turn who takes time to think. All residents do.
bool NeedsTimeToThink(const GameDetailDto& game);
// Plans the next turn, if NeedsTimeToThink(game).
void PlanResidentTurn(Call& call, const GameDetailDto& game);
// The most seconds that the computer player on turn may take.
double MaxThinkingSeconds(Call& call, const GameDetailDto& game);
void BeginLiveMatch(Call& call, const GameDetailDto& game);  // called when both players have come
// Gives the resident a message from the caller, who may get an answer.
void SendToResident(Call& call, int residentId, const PeerDataRequest& message);

// The file content/server/residents.json. For each thing that residents do, it has the shortest and the
// longest time in seconds, or the probability from 0 to 1.
struct ResidentManners : Record {
    using SecondsField = std::vector<double> ResidentManners::*;
    using ProbabilityField = double ResidentManners::*;
    std::vector<double> Turn, LiveTurn, BetweenTiles, Answer, BeforeAnswer, BeforeInvitation;
    double Declines = 0, Invites = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
double ResidentSeconds(ResidentManners::SecondsField field);  // a random time between these two
bool IsResidentInclined(ResidentManners::ProbabilityField field);  // true with this probability

// ---- For the router ----
// Adds `tries` to the number of times that the next errand was tried. After too many, the errand is deleted:
// one that crashes the server would otherwise do so at each start.
void CountErrandTries(Database& database, int tries);
std::optional<Errand> PopNextErrand(Database& database);
std::optional<DateTime> NextErrand(Database& database);
void MoveErrands(Database& database, TimeSpan by);  // called when the server's date has moved by `by`

}
