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
    std::optional<int64_t> HighScore;
    bool CanUseIncentivizedVideo = false;
    int NumPaidEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentCommodity : Record {
    Text Key;
    Text CategoryKey;
    Decimal Quantity;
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
    std::optional<DateTime> End;
    std::optional<DateTime> LastEntry;
    TournamentType Type{};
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
    int64_t RankScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentDto : Record {
    Ref<TournamentHeaderDto> TournamentMetadata;
    Text LeaderboardId;
    std::vector<Ref<TournamentRankStandingDto>> Standings;
    Ref<ActiveTournamentPlayerDto> PlayerData;
    Text BuddiesLeaderboardId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActiveTournamentsResponse : Record {
    std::vector<Ref<TournamentDto>> ActiveTournaments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FinishedTournamentPlayerDto : Record {
    std::optional<int64_t> Rank;
    std::optional<int64_t> Score;
    std::vector<Ref<TournamentCommodity>> PrizesWon;
    Text PrizesWonRewardInboxId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentEntryRequest : Record {
    Text TournamentId;
    int UserId = 0;
    Text GameId;
    Text ExpectedEntryCommodityKey;
    std::optional<Decimal> ExpectedEntryCost;
    bool IncentivizedVideoOverrideCost = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHistoryDto : Record {
    Ref<TournamentHeaderDto> TournamentMetadata;
    Ref<FinishedTournamentPlayerDto> TournamentPlayer;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHistoryResponse : Record {
    std::vector<Ref<TournamentHistoryDto>> TournamentHistory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentInviteRequest : Record {
    std::vector<int> UserIds;
    Text TournamentId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentsFilter : Record {
    TournamentType Type{};
    std::optional<int> Count;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
