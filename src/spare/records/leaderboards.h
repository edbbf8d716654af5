// Records for leaderboards. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Needed only as a Ref target and as a template argument below, and an incomplete type serves for
// both.
struct UserInfo;

struct LeaderboardUserInfoEntry : Record {
    int UserId = 0;
    int64_t Rank = 0;
    // Empty means no display rank was given, which differs from a rank of 0. Rank itself has no
    // such empty state.
    std::optional<int64_t> DisplayRank;
    int64_t Score = 0;
    Ref<UserInfo> Player;
    int64_t Index = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerEntry : Record {
    int UserId = 0;
    bool Invited = false;
    Ref<UserInfo> Player;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuddiesLeaderboardUserInfoResponse : Record {
    std::vector<Ref<LeaderboardUserInfoEntry>> Leaderboard;
    std::vector<Ref<PlayerEntry>> InviteList;
    std::vector<Text> Messages;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LeaderboardUserInfoResponse : Record {
    std::vector<Ref<LeaderboardUserInfoEntry>> Leaderboard;
    int64_t TotalEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries no player and no display rank. Its numbers differ from LeaderboardUserInfoEntry too:
// Score is 3 here and 4 there.
struct RawLeaderboardEntryDto : Record {
    int UserId = 0;
    int64_t Rank = 0;
    int64_t Score = 0;
    int64_t Index = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RawLeaderboardResponse : Record {
    std::vector<Ref<RawLeaderboardEntryDto>> Leaderboard;
    int64_t TotalCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SimpleLeaderboardRequest : Record {
    // The three optionals let a request leave out the user, the start or the page size. Setting
    // one to 0 is not the same as leaving it empty.
    std::optional<int> AroundUser;
    std::optional<int64_t> Start;
    std::optional<int> PageSize;
    bool IncludePlayers = false;
    bool IncludeData = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TaggedScoreUpdateRequest : Record {
    std::vector<Text> Tags;
    int64_t Score = 0;
    std::optional<int> SessionTokenUserId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Declared without a body, so only the specialization below can be created. Any other argument
// list names an incomplete type and fails to compile.
template <class...>
struct LeaderboardEntry;
// Has the fields of LeaderboardUserInfoEntry plus Data, but is an unrelated type with its own
// record table.
template <>
struct LeaderboardEntry<UserInfo> : Record {
    int UserId = 0;
    int64_t Rank = 0;
    std::optional<int64_t> DisplayRank;
    int64_t Score = 0;
    Ref<UserInfo> Player;
    Text Data;
    int64_t Index = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Follows the same pattern as LeaderboardEntry: no general body, one usable specialization.
template <class...>
struct SimpleLeaderboardResponse;
template <>
struct SimpleLeaderboardResponse<UserInfo> : Record {
    std::vector<Ref<LeaderboardEntry<UserInfo>>> Leaderboard;
    // Kept apart from the size of Leaderboard, and 64-bit, so don't take one for the other.
    int64_t TotalCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
