/*
 * Copies leaderboard requests and pages field by field into new records, and picks a tournament's
 * price by the number of entries already paid. The arguments stay unchanged.
 */
#include "spare/leaderboard_pages.h"

#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

Ref<SimpleLeaderboardRequest> ToSimpleRequest(const LeaderboardRange& range) {
    auto request = Make<SimpleLeaderboardRequest>();
    request->IncludePlayers = true;
    request->AroundUser = range.AroundUser;
    request->Start = range.Start;
    request->PageSize = range.PageSize;
    // A given size takes precedence over the range. Without one, both ends are needed and End is
    // exclusive: 20 to 50 makes a page of 30.
    if (!range.PageSize && range.Start && range.End) request->PageSize = int(*range.End - *range.Start);
    return request;
}

Ref<LeaderboardUserInfoResponse> ToUserInfoPage(const SimpleLeaderboardResponse<UserInfo>& page) {
    auto answer = Make<LeaderboardUserInfoResponse>();
    answer->TotalEntries = page.TotalCount;
    for (auto& entry : page.Leaderboard) {
        auto& shown = *answer->Leaderboard.emplace_back(Make<LeaderboardUserInfoEntry>());
        shown.UserId = entry->UserId;
        shown.Rank = entry->Rank;
        shown.DisplayRank = entry->DisplayRank;
        shown.Score = entry->Score;
        shown.Player = entry->Player;
        shown.Index = entry->Index;
    }
    return answer;
}

Ref<TournamentCommodity> GetCurrentEntryCost(const TournamentHeaderDto& tournament, int numPaidEntries) {
    // Without this check, size() - 1 below would wrap around to a huge number.
    if (tournament.EntryCost.empty()) return nullptr;
    // A negative number counts as 0; converted directly to size_t, it would become huge and select
    // the last price.
    const size_t paidEntries = size_t(std::max(numPaidEntries, 0));
    // With three prices, 1 paid entry selects index 1, the second price, and 5 paid entries select
    // index 2, the last.
    return tournament.EntryCost[std::min(paidEntries, tournament.EntryCost.size() - 1)];
}

}
