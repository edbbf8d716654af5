/*
 * Attaches field numbers to the leaderboard records, through RECORD for the plain structs and
 * through written-out definitions for the two UserInfo specializations.
 */
#include "spare/records/leaderboards.h"

#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

RECORD(LeaderboardUserInfoEntry, UserId = 1, Rank = 2, DisplayRank = 3, Score = 4, Player = 5, Index = 6);
RECORD(PlayerEntry, UserId = 1, Invited = 2, Player = 3);
RECORD(BuddiesLeaderboardUserInfoResponse, Leaderboard = 1, InviteList = 2, Messages = 3);
RECORD(LeaderboardUserInfoResponse, Leaderboard = 1, TotalEntries = 2);
RECORD(RawLeaderboardEntryDto, UserId = 1, Rank = 2, Score = 3, Index = 4);
RECORD(RawLeaderboardResponse, Leaderboard = 1, TotalCount = 2);
RECORD(
    SimpleLeaderboardRequest, AroundUser = 1, Start = 2, PageSize = 3, IncludePlayers = 4, IncludeData = 5);
RECORD(TaggedScoreUpdateRequest, Tags = 1, Score = 2, SessionTokenUserId = 3);

// The | binds tighter than =, so UserId gets number and flag together, as 1 | NonZero. Data takes
// 6 here and pushes Index to 7, whereas 6 is Index in LeaderboardUserInfoEntry, so the two tables
// are not interchangeable.
const RecordType LeaderboardEntry<UserInfo>::record = RecordType::Of<LeaderboardEntry>("LeaderboardEntry",
    {RECORD_FIELDS(LeaderboardEntry, UserId = 1 | NonZero, Rank = 2 | NonZero, DisplayRank = 3,
        Score = 4 | NonZero, Player = 5, Data = 6, Index = 7 | NonZero)});

const RecordType SimpleLeaderboardResponse<UserInfo>::record = RecordType::Of<SimpleLeaderboardResponse>(
    "SimpleLeaderboardResponse", {RECORD_FIELDS(SimpleLeaderboardResponse, Leaderboard = 1, TotalCount = 2)});

}
