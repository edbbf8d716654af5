// What players can see of each other, and when they were last online.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct BasePlayer;
struct ProfileDTO;
}

namespace Lexaro::Server {

double HoursOnline();  // how long players count as online after their last request

bool IsFavorite(const Call& call, int other);  // whether the caller has marked the player as a favourite

// What the caller may see of a player.
Ref<BasePlayer> PublicProfile(Call& call, const ProfileDTO& profile);

// What lists of players are filtered and sorted by. Reading it is much faster than PublicProfile, which is
// needed only for the players who are shown in the end.
struct Outline {
    Ref<BasePlayer> Player;  // with the name in lower case
    int Hides = 0;           // flags of the enum Hides (accounts.h)
};
std::vector<Outline> OutlinesOf(Call& call, const std::vector<int>& people);  // only of those with an account

void RecordVisit(Call& call);  // the caller is online now
std::optional<DateTime> LastVisit(Database& database);  // of any player
// Called when the server's date has moved by `by`. Moves all visits since `since`.
void MoveVisits(Database& database, DateTime since, TimeSpan by);
// How many days ago the player came back after some days of absence. nullopt if there was no such absence.
std::optional<int> DaysSinceReturn(Database& database, const ProfileDTO& profile);

}
