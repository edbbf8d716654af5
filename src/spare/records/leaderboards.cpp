#include "spare/records/leaderboards.h"

#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

const RecordType LeaderboardUserInfoEntry::record = RecordType::Of<LeaderboardUserInfoEntry>("LeaderboardUserInfoEntry", nullptr, {
    {1, "UserId", &LeaderboardUserInfoEntry::UserId},
    {2, "Rank", &LeaderboardUserInfoEntry::Rank},
    {3, "DisplayRank", &LeaderboardUserInfoEntry::DisplayRank},
    {4, "Score", &LeaderboardUserInfoEntry::Score},
    {5, "Player", &LeaderboardUserInfoEntry::Player},
    {6, "Index", &LeaderboardUserInfoEntry::Index},
});

const RecordType PlayerEntry::record = RecordType::Of<PlayerEntry>("PlayerEntry", nullptr, {
    {1, "UserId", &PlayerEntry::UserId},
    {2, "Invited", &PlayerEntry::Invited},
    {3, "Player", &PlayerEntry::Player},
});

const RecordType BuddiesLeaderboardUserInfoResponse::record = RecordType::Of<BuddiesLeaderboardUserInfoResponse>("BuddiesLeaderboardUserInfoResponse", nullptr, {
    {1, "Leaderboard", &BuddiesLeaderboardUserInfoResponse::Leaderboard},
    {2, "InviteList", &BuddiesLeaderboardUserInfoResponse::InviteList},
    {3, "Messages", &BuddiesLeaderboardUserInfoResponse::Messages},
});

const RecordType LeaderboardUserInfoResponse::record = RecordType::Of<LeaderboardUserInfoResponse>("LeaderboardUserInfoResponse", nullptr, {
    {1, "Leaderboard", &LeaderboardUserInfoResponse::Leaderboard},
    {2, "TotalEntries", &LeaderboardUserInfoResponse::TotalEntries},
});

const RecordType RawLeaderboardEntryDto::record = RecordType::Of<RawLeaderboardEntryDto>("RawLeaderboardEntryDto", nullptr, {
    {1, "UserId", &RawLeaderboardEntryDto::UserId},
    {2, "Rank", &RawLeaderboardEntryDto::Rank},
    {3, "Score", &RawLeaderboardEntryDto::Score},
    {4, "Index", &RawLeaderboardEntryDto::Index},
});

const RecordType RawLeaderboardResponse::record = RecordType::Of<RawLeaderboardResponse>("RawLeaderboardResponse", nullptr, {
    {1, "Leaderboard", &RawLeaderboardResponse::Leaderboard},
    {2, "TotalCount", &RawLeaderboardResponse::TotalCount},
});

const RecordType SimpleLeaderboardRequest::record = RecordType::Of<SimpleLeaderboardRequest>("SimpleLeaderboardRequest", nullptr, {
    {1, "AroundUser", &SimpleLeaderboardRequest::AroundUser},
    {2, "Start", &SimpleLeaderboardRequest::Start},
    {3, "PageSize", &SimpleLeaderboardRequest::PageSize},
    {4, "IncludePlayers", &SimpleLeaderboardRequest::IncludePlayers},
    {5, "IncludeData", &SimpleLeaderboardRequest::IncludeData},
});

const RecordType TaggedScoreUpdateRequest::record = RecordType::Of<TaggedScoreUpdateRequest>("TaggedScoreUpdateRequest", nullptr, {
    {1, "Tags", &TaggedScoreUpdateRequest::Tags},
    {2, "Score", &TaggedScoreUpdateRequest::Score},
    {3, "SessionTokenUserId", &TaggedScoreUpdateRequest::SessionTokenUserId},
});

const RecordType LeaderboardEntry<UserInfo>::record = RecordType::Of<LeaderboardEntry<UserInfo>>("LeaderboardEntry", nullptr, {
    {1, "UserId", &LeaderboardEntry<UserInfo>::UserId, NonZero},
    {2, "Rank", &LeaderboardEntry<UserInfo>::Rank, NonZero},
    {3, "DisplayRank", &LeaderboardEntry<UserInfo>::DisplayRank},
    {4, "Score", &LeaderboardEntry<UserInfo>::Score, NonZero},
    {5, "Player", &LeaderboardEntry<UserInfo>::Player},
    {6, "Data", &LeaderboardEntry<UserInfo>::Data},
    {7, "Index", &LeaderboardEntry<UserInfo>::Index, NonZero},
});

const RecordType SimpleLeaderboardResponse<UserInfo>::record = RecordType::Of<SimpleLeaderboardResponse<UserInfo>>("SimpleLeaderboardResponse", nullptr, {
    {1, "Leaderboard", &SimpleLeaderboardResponse<UserInfo>::Leaderboard},
    {2, "TotalCount", &SimpleLeaderboardResponse<UserInfo>::TotalCount},
});

}
