// Ladders as pages of players, and what a place on them costs.
#pragma once
#include "spare/records/leaderboards.h"
#include "platform/foundation/api/records/tournaments.h"

namespace Kindrel {

// How older clients ask for a page: from one place to another.
struct LeaderboardRange {
    std::optional<int> AroundUser = {}, PageSize = {};
    std::optional<int64_t> Start = {}, End = {};
};
Ref<SimpleLeaderboardRequest> ToSimpleRequest(const LeaderboardRange& range);

// without the entries' data
Ref<LeaderboardUserInfoResponse> ToUserInfoPage(const SimpleLeaderboardResponse<UserInfo>& page);

// Each further entry costs the next price; all after the last one cost that.
Ref<TournamentCommodity> GetCurrentEntryCost(const TournamentHeaderDto& tournament, int numPaidEntries);

}
