// What one player may see of another.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct BasePlayer;
struct ProfileDTO;
}

namespace Lexaro::Server {

inline constexpr double HoursOnline = 4;  // after he was last seen

Ref<BasePlayer> PublicPart(Call& call, const ProfileDTO& profile);

// What lists of people are filtered and sorted by. It costs a fraction of the whole, which only those need who are shown.
struct Outline {
    Ref<BasePlayer> Player;  // his name in small letters
    int Hides = 0;
};
std::vector<Outline> OutlinesOf(Call& call, const std::vector<int>& people);  // of those who have an account

void NoteSeen(Call& call);  // the caller is here now
std::optional<DateTime> LastVisit(Database& database);
// those since then, when the date has moved by that much
void MoveVisits(Database& database, DateTime since, TimeSpan by);
// none for one who has never been away
std::optional<int> DaysSinceReturn(Database& database, const ProfileDTO& profile);

}
