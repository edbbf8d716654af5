// Records for showdowns.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/showdown.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/enums/puzzles.h"

namespace Kindrel {

// Names are enough for the Ref fields below. Files that include this header are spared the
// inventory and user headers, which showdown.cpp includes itself.
struct EquippedVanityItems;
struct InventoryAdjustmentDto;
struct LineItemAdjustmentDto;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

struct CommodityCost;
struct GameDetailDto;
struct LexaroRewardInboxEntryModel;

struct ShowdownClaimRewardsRequest : Record {
    ShowdownExitType ExitType{};
    ShowdownClaimRewardsType RewardsType{};

    // Defined by this struct's RECORD line in showdown.cpp. Because recordType() is virtual, code
    // that holds only a Record still gets the description of the object's real type.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both references start out null and are set independently, so check each before use.
struct ShowdownClaimRewardsResponse : Record {
    Ref<InventoryAdjustmentDto> Adjustments;
    Ref<LexaroRewardInboxEntryModel> InboxRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownDebugOpponentsScoreRequest : Record {
    OpponentsResult ExpectedResult{};
    int PlayerScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// BuybackCost is null until set, whatever AllowsBuyback says, so check the reference as well as
// the flag before showing a price.
struct ShowdownRoundDto : Record {
    int RoundIndex = 0;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    bool AllowsBuyback = false;
    bool IsJackpot = false;
    Ref<CommodityCost> BuybackCost;
    std::vector<Ref<LineItemAdjustmentDto>> ExtraRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownPlayerScoreDto : Record {
    int PlayerId = 0;
    int Score = 0;
    int Rank = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// JoinShowdown and GetMyShowdown answer with this record, and ShowdownEventResponse::PlayerData
// holds one too. A player's state therefore has the same shape whichever request brought it.
struct ShowdownPlayerEventResponse : Response {
    int EventId = 0;
    ShowdownPlayerStatus Status{};
    Ref<GameDetailDto> Game;
    int BuyBacksAvailable = 0;
    // Being optional, it keeps shard 0 apart from no shard at all.
    std::optional<int> Shard;
    int CurrentRound = 0;
    Ref<ShowdownPlayerScoreDto> PlayerScore;
    // Gives the start of the period only; this record has no field for its end.
    std::optional<DateTime> BuybackPeriodStartTime;
    int VideoAdsEntriesAvailable = 0;
    Text PusherChannel;
    std::optional<DateTime> TournamentWaitExpirationTime;
    std::optional<DateTime> TournamentStartTime;
    ShowdownClaimRewardsType ClaimRewardsStatus{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownEventResponse : Response {
    int EventId = 0;
    DateTime StartTime;
    DateTime EndTime;
    int TotalRounds = 0;
    int TotalPlayers = 0;
    std::vector<Ref<ShowdownRoundDto>> Rounds;
    std::vector<Ref<RuleDto>> EligibilityRules;
    // The fees for tickets and gems are separate references, each null until set.
    // ShowdownStartRequest states the expected cost as a LineItemAdjustmentDto, so a fee has to be
    // converted and can't be passed on as it is.
    Ref<CommodityCost> TicketsEntryFee;
    Ref<CommodityCost> GemsEntryFee;
    std::vector<Ref<LineItemAdjustmentDto>> RewardsForFirstRoundLose;
    // The name gives no unit, unlike those of the three durations that follow. The same goes for
    // DelayAfterWaitTime.
    int RoundGracePeriod = 0;
    int BuyBackAndTopPlayersPhaseDurationSeconds = 0;
    int DecompressionPhaseDurationSeconds = 0;
    int RoundPreparationSeconds = 0;
    bool AckPending = false;
    int MinSecondsLeftToSkipSpectatorMode = 0;
    int DelayAfterWaitTime = 0;
    // Null until set, so an event can come without the state of the player.
    Ref<ShowdownPlayerEventResponse> PlayerData;
    Text AssetName;
    Text BundleName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownPlayerDto : Record {
    int PlayerId = 0;
    ShowdownPlayerStatus Status{};
    Text DisplayName;
    Text PictureUrl;
    Ref<EquippedVanityItems> VanityItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Score and Rank have 64 bits here, but ShowdownPlayerScoreDto keeps both as int. Copying from
// this record to that one can lose large values: 3,000,000,000 doesn't fit into 32 bits.
struct LiveTournamentPlayerScoreData : Record {
    int UserId = 0;
    int64_t Score = 0;
    int64_t Rank = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The two times are optional independently, so a round can have a start and no end yet.
struct ShowdownTournamentRoundStatus : Record {
    int Round = 0;
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The joined and eliminated events carry a Version of the same type. The reaction and high score
// events don't, so they can't be placed before or after this status by version.
struct ShowdownEventStatusResponse : Response {
    int EventId = 0;
    std::vector<Ref<ShowdownPlayerDto>> CurrentPlayers;
    int Version = 0;
    std::vector<Ref<LiveTournamentPlayerScoreData>> CurrentRoundWordHighScores;
    std::vector<Ref<LiveTournamentPlayerScoreData>> CurrentRoundTotalHighScores;
    bool CurrentRoundHasBeenProcessed = false;
    // Empty differs from 0, which is a possible index. ShowdownPlayerEventResponse::CurrentRound
    // is a plain int and can't make that distinction.
    std::optional<int> CurrentRoundIndex;
    std::vector<Ref<ShowdownTournamentRoundStatus>> Rounds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// PremiumSquares lists types without positions, so the place of an entry in the list is all that
// ties it to a square. Removing an entry would shift those after it.
struct ShowdownLevelDto : Record {
    int TimeLimit = 0;
    int RackSize = 0;
    int WordSize = 0;
    std::vector<PremiumTileType> PremiumSquares;
    int TargetScore = 0;
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownPlayerPreferencesDto : Record {
    GameLocale Locale{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The answer to ListShowdowns. Each event brings its rounds and the player's state with it, while
// the preferences come once for the whole list.
struct ShowdownOverviewResponse : Response {
    std::vector<Ref<ShowdownEventResponse>> Events;
    Ref<ShowdownPlayerPreferencesDto> PlayerPreferences;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The alias ServerEventData names the struct itself, and the four event records here have it while
// the other records don't. When you copy an event struct, change the alias too, or generic code
// that asks for it gets the wrong type.
struct ShowdownPlayerEliminatedEvent : Record {
    using ServerEventData = ShowdownPlayerEliminatedEvent;
    Text TournamentId;
    int UserId = 0;
    int Version = 0;
    int Round = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// IsReEntry marks a player who comes back, so counting these events doesn't give the number of
// different players. The fields match those of ShowdownPlayerDto in part, but the id is called
// UserId and there is no Status.
struct ShowdownPlayerJoinedEvent : Record {
    using ServerEventData = ShowdownPlayerJoinedEvent;
    Text TournamentId;
    int UserId = 0;
    bool IsReEntry = false;
    int Version = 0;
    Text DisplayName;
    Text PictureUrl;
    Ref<EquippedVanityItems> VanityItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownQuickReactionEvent : Record {
    using ServerEventData = ShowdownQuickReactionEvent;
    Text TournamentId;
    int UserId = 0;
    int Round = 0;
    int ReactionId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// HighScores has the same type as CurrentRoundWordHighScores in ShowdownEventStatusResponse.
// Compare Round before putting one in place of the other.
struct ShowdownRoundWordHighScoresEvent : Record {
    using ServerEventData = ShowdownRoundWordHighScoresEvent;
    Text TournamentId;
    int Round = 0;
    std::vector<Ref<LiveTournamentPlayerScoreData>> HighScores;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownSpecialTile : Record {
    int Score = 0;
    // An int, so a fraction can't be stored: 0.25 would become 0.
    int Probability = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// EventId is part of the body because the path of JoinShowdown has no place for it.
struct ShowdownStartRequest : Record {
    int EventId = 0;
    Ref<LineItemAdjustmentDto> ExpectedEntryCost;
    ShowdownGameStartMode StartMode{};
    int RoundIndex = 0;
    GameLocale Locale{};
    Text GameCreationFunnel;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same single field as ShowdownPlayerPreferencesDto but is a type of its own. A preference
// added to one has to be added to the other, and to both RECORD lines.
struct ShowdownUpdatePreferencesRequest : Record {
    GameLocale Locale{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
