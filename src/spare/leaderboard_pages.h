// Converts requests and pages of leaderboards to other forms, and finds the price of a tournament entry.
#pragma once
#include "spare/records/leaderboards.h"
#include "platform/foundation/api/records/tournaments.h"

namespace Kindrel {

// A page as older clients ask for it: either with a size, or from Start to End.
struct LeaderboardRange {
    std::optional<int> AroundUser = {}, PageSize = {};
    std::optional<int64_t> Start = {}, End = {};
};
Ref<SimpleLeaderboardRequest> ToSimpleRequest(const LeaderboardRange& range);

// Copies the page without the additional data of its entries.
Ref<LeaderboardUserInfoResponse> ToUserInfoPage(const SimpleLeaderboardResponse<UserInfo>& page);

// The price of the player's next entry. The tournament lists the prices of the first, the second and further
// entries. After the last price in the list, all entries cost that much.
Ref<TournamentCommodity> GetCurrentEntryCost(const TournamentHeaderDto& tournament, int numPaidEntries);

}
