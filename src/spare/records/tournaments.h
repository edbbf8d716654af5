// Records for tournaments and for arenas, which records call SitAndGo. This game doesn't use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/layers.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

// Forward declarations are enough because the structs below hold these types only through Ref. A
// member held by value would need the full definition, and so its header, included above.
struct LineItemAdjustmentDto;
struct RewardModel;
struct SitAndGoRankReward;
struct SitAndGoReward;
struct TournamentCommodity;
struct TournamentDto;
struct TournamentHeaderDto;

struct ScoreRange : Record {
    int Min = 0;
    int Max = 0;

    // One table per type, shared by all its objects and readable without an object. It is only
    // declared here; a new struct also needs a definition in the .cpp, or linking fails once its
    // record is used.
    static const RecordType record;
    // Overrides a virtual of Record, so a caller with only a Record reference still gets the table
    // of the object's real type. Each new struct needs its own override.
    const RecordType& recordType() const override { return record; }
};

struct RankRewardModel : Record {
    std::vector<Ref<RewardModel>> Rewards;
    int RankThreshold = 0;
    // The braces set the enum to its zero value; without them a new object could hold an
    // indeterminate one.
    LeaderboardRankMethod RankMethod{};
    Text Title;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// RepeatInterval is both a type and a member here, so the type is written with its full namespace;
// the bare name would clash with the member. The interval has a value even when IsRepeatable is
// false, so test the flag before reading it.
struct SitAndGoTierScheduleDto : Record {
    int Id = 0;
    int TierId = 0;
    DateTime StartDate;
    // Empty when no end date was given, which a plain DateTime couldn't tell from a real date.
    std::optional<DateTime> EndDate;
    bool IsRepeatable = false;
    ::Kindrel::RepeatInterval RepeatInterval{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierMetadataModel : Record {
    int TierId = 0;
    Text TierName;
    Text TierDescription;
    Text EntryCommodityKey;
    int EntryCommodityQuantity = 0;
    int NumFreeEntries = 0;
    int MaxPlayers = 0;
    // Whole minutes, as in LastEntryMinutes: an hour and a half is 90, and seconds can't be
    // expressed.
    int MaxDurationMinutes = 0;
    Text TierIconUrl;
    std::vector<Ref<SitAndGoRankReward>> RankRewards;
    OrderedMap<Text, Text> Metadata;
    int LastEntryMinutes = 0;
    SitAndGoFinalizeStrategy FinalizationStrategy{};
    std::vector<Ref<LineItemAdjustmentDto>> RetryCosts;
    std::vector<Ref<SitAndGoTierScheduleDto>> Schedules;
    int MinJackpotAmount = 0;
    double HouseTake = 0;
    bool RvEntryEnabled = false;
    int RvEntriesAmount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierModel : Record {
    Ref<SitAndGoTierMetadataModel> TierMetadata;
    int64_t AverageScore = 0;
    int NumUserEntriesToday = 0;
    Text NextEntryCommodityKey;
    int NextEntryCommodityQuantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoListModel : Record {
    std::vector<Ref<SitAndGoTierModel>> ActiveTiers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerModel : Record {
    int UserId = 0;
    Text RoomId;
    DateTime EntryDate;
    SitAndGoStatus Status{};
    // Rank and NumEntries can be empty, which keeps a missing value apart from 0. Score has no
    // such state and starts at 0.
    std::optional<int> Rank;
    std::optional<int> NumEntries;
    int64_t Score = 0;
    std::vector<Ref<SitAndGoReward>> RewardsWon;
    Ref<SitAndGoTierMetadataModel> SitAndGoTier;
    Text RewardsWonRewardInboxId;
    std::optional<DateTime> CompletionDate;
    int NumPlayerEntries = 0;
    Ref<LineItemAdjustmentDto> RetryCost;
    Ref<SitAndGoReward> JackpotPool;
    Ref<LineItemAdjustmentDto> OverrideRetryCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerEntriesModel : Record {
    std::vector<Ref<SitAndGoPlayerModel>> Entries;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoRoom : Record {
    Text RoomId;
    DateTime CreatedDate;
    Text Qualifier;
    int NumEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActiveTournamentsResponse : Record {
    std::vector<Ref<TournamentDto>> ActiveTournaments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FinishedTournamentPlayerDto : Record {
    // Both are 64-bit and may be empty here, while SitAndGoPlayerModel holds Rank as an optional
    // int and Score as a plain int64_t. A copy between the two must handle an empty Score and a
    // Rank too large for int.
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
    // An empty cost means none was stated, which differs from a stated cost of zero.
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
