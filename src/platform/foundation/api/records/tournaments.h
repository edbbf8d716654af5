// Records for tournaments: their rules, standings and rewards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

struct ActiveTournamentPlayerDto : Record {
    int NumEntries = 0;
    bool HasFreeEntry = false;
    // Absent until there is a score, so that no score can be told from a score of 0.
    std::optional<int64_t> HighScore;
    bool CanUseIncentivizedVideo = false;
    int NumPaidEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentCommodity : Record {
    Text Key;
    Text CategoryKey;
    // A Decimal, unlike the int of SitAndGoReward, so converting it to a whole number can lose a
    // fraction.
    Decimal Quantity;
    // The braces give the enum its zero value, as it would otherwise be indeterminate in a new
    // record.
    CommodityItemType ItemType{};
    bool IsHidden = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHeaderDto : Record {
    Text Id;
    Text Name;
    Text Description;
    DateTime Start;
    // End and LastEntry can each be absent, while Start always holds a value. Check both before
    // working out how much time is left.
    std::optional<DateTime> End;
    std::optional<DateTime> LastEntry;
    TournamentType Type{};
    // A list, so an entry can cost several commodities at once; an empty list names no cost.
    std::vector<Ref<TournamentCommodity>> EntryCost;
    TournamentStatus Status{};
    Text IconUrl;
    OrderedMap<Text, Text> Metadata;
    int SortOrder = 0;
    bool DynamicallySharded = false;
    Text GameModeKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentRankStandingDto : Record {
    std::vector<Ref<TournamentCommodity>> Rewards;
    LeaderboardRankMethod RankMethod{};
    int RankThreshold = 0;
    // As wide as HighScore, so scores beyond the range of int can be compared without a
    // conversion.
    int64_t RankScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentDto : Record {
    Ref<TournamentHeaderDto> TournamentMetadata;
    Text LeaderboardId;
    std::vector<Ref<TournamentRankStandingDto>> Standings;
    // Null if there is no data about the player, which differs from a record with 0 entries.
    Ref<ActiveTournamentPlayerDto> PlayerData;
    Text BuddiesLeaderboardId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
