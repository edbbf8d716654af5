// Computer players who behave like people: they think about their turns, answer questions and invitations after a while, and take
// a seat wherever players may (content/server/opponents.json, residents.json). Whatever they do is a request like anybody's, posted
// when it is due; it waits in the database, so that a restart costs nothing.
#pragma once
#include "server/core/router.h"

namespace Lexaro {
struct GameDetailDto;
struct PeerDataRequest;
}

namespace Lexaro::Server {

// He will ask that of the server in so many seconds; if he means to already, at the earlier of the two times:
//   AskResident(call, id, 5, Api::AddFavorite(userId));
void AskResident(Call& call, int residentId, double seconds, const NetworkRequestConfig& request);

// One of those who play no live match, or 0: who plays about as well as the caller, and isn't blocked by him.
int PickResident(Call& call);

// the one on turn: a resident, or another computer player who is to
bool TakesHisTime(const GameDetailDto& game);
void LetResidentThink(Call& call, const GameDetailDto& game);  // when it is the turn of such a one
double LongestThought(Call& call, const GameDetailDto& game);  // so many seconds he may take at most
void BeginLiveMatch(Call& call, const GameDetailDto& game);  // both are there now
void TellResident(Call& call, int residentId, const PeerDataRequest& message);

// content/server/residents.json: how long they take, from and to, in seconds; and how often they do what, of 1.
struct ResidentManners : Record {
    using Span = std::vector<double> ResidentManners::*;
    using Share = double ResidentManners::*;
    std::vector<double> Turn, LiveTurn, BetweenTiles, Answer, BeforeAnswer, BeforeInvitation;
    double Declines = 0, Invites = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
double ResidentSeconds(ResidentManners::Span what);
bool IsResidentInclined(ResidentManners::Share what);

// ---- For the router ----
// so many more of the next one: what ends the server must not do so at each start
void NoteErrand(Database& database, int tries);
std::optional<Errand> TakeErrand(Database& database);
std::optional<DateTime> NextErrand(Database& database);
void MoveErrands(Database& database, TimeSpan by);  // as the date has moved

}
