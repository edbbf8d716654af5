// Records of modes/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "modes/api/enums/adventures.h"
#include "modes/api/enums/leagues.h"
#include "modes/api/enums/tournaments.h"
#include "modes/api/enums/tree_climb.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/records/tournaments.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "spare/records/rules.h"

namespace Kindrel {
// Declared outside the namespace below on purpose of lookup: a declaration inside it would name a
// second type, and EntryCosts would refer to the wrong one.
struct TournamentCommodity;
}

namespace Lexaro {

// These five appear below only as Ref targets, so their definitions aren't needed to declare the
// records.
struct LexaroTournamentFilter;
struct Prize;
struct PrizeRankStanding;
struct StatWordPlay;
struct TournamentRankPrize;

struct AdventureCompletionRewardDto : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresBoardConfig : Record {
    // The board size and the visible area are independent numbers that all start at 0. Nothing
    // here keeps the visible area within the board, so code that uses them has to check.
    int BoardSizeX = 0;
    int BoardSizeY = 0;
    bool IsScrollable = false;
    int VisibleSizeX = 0;
    int VisibleSizeY = 0;
    int VisiblePosX = 0;
    int VisiblePosY = 0;
    Text RackType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresWingsConfig : Record {
    int Id = 0;
    int TileId = 0;
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresTileSettings : Record {
    int BonusAmount = 0;
    // A separate object, so settings can exist without any wings data; test the reference before
    // reading through it.
    Ref<AdventuresWingsConfig> WingsConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresWall : Record {
    bool Left = false;
    bool Right = false;
    bool Top = false;
    bool Bottom = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresTile : Record {
    int Id = 0;
    AdventuresTileType Type{};
    // Both type fields start at the enum's zero value, so a new tile has equal primary and
    // secondary types.
    AdventuresTileType SecondaryType{};
    int Value = 0;
    // A null reference and an AdventuresWall with four false sides are different states, though
    // both describe a tile with no walls. Handle both.
    Ref<AdventuresWall> Walls;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresBoard : Record {
    // A flat list with no width or height. The sizes are in AdventuresBoardConfig, which
    // AdventureLevelDto holds beside the board.
    std::vector<Ref<AdventuresTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureLevelDto : Record {
    Text Url;
    Text Name;
    DateTime Date;
    Text Language;
    // The four references from here to Board are independent, and any of them can be missing in a
    // partly filled level.
    Ref<AdventuresBoardConfig> BoardConfig;
    Ref<AdventuresWinningConditions> WinningConditions;
    Ref<AdventuresTileSettings> TileSettings;
    Ref<AdventuresBoard> Board;
    // An int, unlike the text Id. AdventureLevelRewardDto carries an int LevelNumber, so a reward
    // can be matched to a level through this field but not through Id.
    int Number = 0;
    Text Id;
    AdventuresDifficulty Difficulty{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureLevelRewardDto : Record {
    int LevelNumber = 0;
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureVariantDto : Record {
    std::vector<Ref<AdventureLevelRewardDto>> LevelRewards;
    // A list despite the singular name, so completion can bring no reward, one or several.
    std::vector<Ref<AdventureCompletionRewardDto>> CompletionReward;
    int Iteration = 0;
    // The RECORD line uses this exact spelling, so a rename has to be made in both places.
    bool IsRepeteable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureDto : Record {
    Text Key;
    Text Name;
    bool IsActive = false;
    DateTime StartDate;
    DateTime EndDate;
    // Levels are stored once on the adventure, not inside each variant. The variants add only
    // rewards, an iteration and the repeat flag.
    std::vector<Ref<AdventureLevelDto>> Levels;
    std::vector<Ref<AdventureVariantDto>> Variants;
    std::vector<Text> Tags;
    Text MinAppVersionRequired;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ArenaConfigDto : Record {
    // Empty in a record made directly; only Default() fills it. Check the size before indexing,
    // because loaded data may have a different count from the defaults.
    std::vector<float> RetryIntervals;

    static Ref<ArenaConfigDto> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Inherits from Response, so its full definition must be included and its fields come on top of
// whatever the base holds.
struct MultiChallengeDismissResponse : Response {
    std::vector<Ref<ChallengeInventoryAdjustmentsDto>> ChallengeInventoryAdjustments;
    std::vector<Ref<ChallengeDto>> UpdatedChallenges;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The alias names the struct itself, so generic code can write T::ServerEventData to find the data
// type of an event. The other event records that define it follow the same pattern.
struct ChallengeUpdatedBatchDomainEvent : Record {
    using ServerEventData = ChallengeUpdatedBatchDomainEvent;
    std::vector<Ref<ChallengeDto>> Challenges;
    std::vector<Text> Milestones;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GlobalStatsResponse : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The type of the first field is written with its full path because the member has the same name.
// Unqualified, the name would change meaning inside the struct.
struct PeriodBestStat : Record {
    ::Lexaro::PeriodType PeriodType{};
    int UserId = 0;
    Text Stat;
    int Value = 0;
    // An enum here, while GenerateShareTournamentImageRequest has a text Locale, so the two can't
    // be assigned to each other without a conversion.
    GameLocale Locale{};
    Ref<StatWordPlay> PlayedWord;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPAnswerInviteResponse : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPOpponentLeaveSessionEvent : Record {
    using ServerEventData = LivePVPOpponentLeaveSessionEvent;
    int InformedBy = 0;
    // A Guid, whereas the tournament events below identify their tournament by Text.
    Guid SessionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentPlayerEliminatedEvent : Record {
    using ServerEventData = LiveTournamentPlayerEliminatedEvent;
    Text TournamentId;
    int UserId = 0;
    // Version and Round are both plain ints, so swapping them compiles without complaint. Set them
    // by name.
    int Version = 0;
    int Round = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentPlayerJoinedEvent : Record {
    using ServerEventData = LiveTournamentPlayerJoinedEvent;
    Text TournamentId;
    int UserId = 0;
    bool IsReEntry = false;
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no Version field, unlike the joined, eliminated and round times events, so it can't be
// ordered against them by version.
struct LiveTournamentRoundEndedEvent : Record {
    using ServerEventData = LiveTournamentRoundEndedEvent;
    Text TournamentId;
    int Round = 0;
    DateTime EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundStartedEvent : Record {
    using ServerEventData = LiveTournamentRoundStartedEvent;
    Text TournamentId;
    int Round = 0;
    // The end of the round that is starting, not its start time. LiveTournamentRoundEndedEvent
    // calls its own time EndTime.
    DateTime RoundEndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundTimeData : Record {
    int Round = 0;
    // Either time can be empty, which lets a round be listed before its times are known. Test both
    // before working out a duration.
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundTimesUpdatedEvent : Record {
    using ServerEventData = LiveTournamentRoundTimesUpdatedEvent;
    Text TournamentId;
    std::vector<Ref<LiveTournamentRoundTimeData>> RoundTimes;
    // One version covers the whole list of rounds; the individual LiveTournamentRoundTimeData
    // entries have none.
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries its data as text next to a text Type and defines no ServerEventData alias. Nothing here
// decodes Base64Data, so the reader has to do that after choosing by Type.
struct LiveTournamentServerEvent : Record {
    Text TournamentId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentStartedEvent : Record {
    using ServerEventData = LiveTournamentStartedEvent;
    Text TournamentId;
    // Gives only the first round's start. Later rounds are described by the round events, not by
    // this record.
    DateTime FirstRoundStartTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GenerateShareTournamentImageRequest : Record {
    Text TournamentId;
    GameBrand Brand{};
    Text Locale;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GenerateShareTournamentImageResponse : Record {
    Text Location;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same three fields as LiveTournamentServerEvent but is a separate type, so neither
// converts to the other.
struct LexaroTournamentMatchServerEvent : Record {
    Text TournamentId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentResponse : Record {
    Ref<LexaroTournamentDto> Tournament;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownTournamentEndedEvent : Record {
    using ServerEventData = ShowdownTournamentEndedEvent;
    Text TournamentId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetStandingsResponse : Record {
    std::vector<Ref<PrizeRankStanding>> Standings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHeader : Record {
    Text Id;
    Text Name;
    TournamentType Type{};
    DateTime Start;
    // End and LastEntry can each be empty, while Start is always a value. Test before comparing,
    // since dereferencing an empty optional is undefined behavior.
    std::optional<DateTime> End;
    std::optional<DateTime> LastEntry;
    TournamentStatus Status{};
    Text EntryCommodityKey;
    // Several costs can be listed, and EntryCommodityKey is a separate single key beside them.
    std::vector<Ref<TournamentCommodity>> EntryCosts;
    std::vector<Ref<TournamentRankPrize>> RankPrizes;
    OrderedMap<Text, Text> MetaData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentPlayer : Record {
    // Empty when the player has no rank, which must not be shown as rank 0. CumulativeScore works
    // the same way, so it isn't necessarily present when Scores has entries.
    std::optional<int64_t> Rank;
    std::vector<int64_t> Scores;
    std::optional<int64_t> CumulativeScore;
    bool HasEntered = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetTournamentResponse : Record {
    // Written with the full path because the field reuses its type's name, as EntryFee does on the
    // next line.
    Ref<::Lexaro::TournamentHeader> TournamentHeader;
    Ref<::Lexaro::EntryFee> EntryFee;
    Ref<LexaroTournamentPlayer> TournamentPlayer;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListTournamentsRequest : Record {
    std::vector<Ref<LexaroTournamentFilter>> Filters;
    // Leaving it empty sends no locale at all, which differs from the enum's zero value.
    std::optional<GameLocale> Locale;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListTournamentsResponseItem : Record {
    std::vector<Ref<TournamentHeader>> TournamentHeaders;
    // LexaroTournamentFilter has a text ReferenceId as well, so a result group can be matched to a
    // filter by equal ids instead of by list position.
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Tournaments are two levels down: each item has its own list of headers, so a non-empty Items can
// still contain no tournaments.
struct ListTournamentsResponse : Record {
    std::vector<Ref<ListTournamentsResponseItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentWinResult : Record {
    Ref<::Lexaro::TournamentHeader> TournamentHeader;
    Ref<LexaroTournamentPlayer> TournamentPlayer;
    // May be empty even when header and player are filled, so don't assume a first prize exists.
    std::vector<Ref<Prize>> PrizesWon;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PendingTournamentWinNotificationsResponse : Record {
    std::vector<Ref<TournamentWinResult>> TournamentResults;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Extends EntryFee, which must be fully defined here because it is a base class. Its enum field
// spells out the namespace since member and type share a name.
struct TournamentEntryFee : EntryFee {
    ::Kindrel::TournamentType TournamentType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeTier : Record {
    int TierLevel = 0;
    PrizeTierType Type{};
    // Means nothing without Type beside it, so copy the two together.
    int Threshold = 0;
    std::vector<Ref<Prize>> Prizes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeTierClaim : Record {
    // The claim stores no reference to a PrizeTier; the int TierLevel that both records have is
    // the only link between them.
    int TierLevel = 0;
    DateTime ClaimedDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Differs from the gauntlet response below only in the type behind Tree. The numbers are the same,
// so the record type is what tells them apart.
struct LexaroTreeClimbAdventureAcknowledgeResponse : Record {
    Ref<LexaroTreeClimbAdventuresDto> Tree;
    int LastAcknowledgedScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbGauntletAcknowledgeResponse : Record {
    Ref<LexaroTreeClimbGauntletDto> Tree;
    int LastAcknowledgedScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro::LexaroTournaments {

// Inside this namespace the plain name means this struct and hides the outer one of the same name.
// Code here that wants the grouped response must qualify it.
struct ListTournamentsResponse : Record {
    std::vector<Ref<LexaroTournamentDto>> Tournaments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
