// Records for duels, gauntlets and adventures, which records call TreeClimb, and for express events.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/records/tree_climb.h"
#include "rules/board/api/enums/game_locale.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

// The module configs are used below only through Ref, so the header can do without their
// definitions.
struct DuelModuleConfig;
struct GauntletModuleConfig;

struct AlertSpotMetadataDto : Record {
    Text StyleId;
    int DynamicContentId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardDifficultyPercentile : Record {
    GauntletDifficulty Difficulty{};
    double Percentile = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// LevelOrder travels with each definition, so sort or search by it and don't rely on the place in
// LevelDefinitions. LossAversionCost is null until set.
struct GauntletLevelDefinition : Record {
    int NumberOfBoards = 0;
    bool IsSafeZone = false;
    bool IsHardLevel = false;
    Ref<LineItemAdjustmentDto> LossAversionCost;
    int LevelOrder = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroExpressEventDto : Record {
    int Id = 0;
    Text Key;
    Text Name;
    DateTime StartDate;
    DateTime EndDate;
    // A length and not a moment, so it means something only when added to a date: 30 minutes after
    // an end at 12:00 is 12:30.
    TimeSpan GracePeriod;
    bool Active = false;
    int Turns = 0;
    int Weight = 0;
    // The id and the list EligibilityRules are separate fields, and setting one doesn't fill the
    // other.
    int EligibilityRuleId = 0;
    int BoardLayoutOverrideId = 0;
    Text BurstTag;
    bool BurstTagVisible = false;
    std::vector<Ref<RuleDto>> EligibilityRules;
    int BoardLayoutSize = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroExpressResponse : Record {
    std::vector<Ref<LexaroExpressEventDto>> Events;
    // One size for the whole response, beside the BoardLayoutSize of each event, which is 0 until
    // set.
    int DefaultBoardLayoutSize = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The scores are seen from one player's side, but WinnerId is an id. With OpponentId 7, a WinnerId
// of 7 is a loss for that player. 0 is also the value of a WinnerId that was never set.
struct TreeClimbMatch : Record {
    int OpponentId = 0;
    int WinnerId = 0;
    int MyScore = 0;
    int OpponentScore = 0;
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds to the fields of TreeClimbDto. It needs its own record and override like a struct without
// such a base: if they were left out, recordType() would return the record of TreeClimbDto, and
// the fields added here would be missing from it.
struct LexaroTreeClimbDto : TreeClimbDto {
    OrderedMap<int, Ref<TreeClimbMatch>> WinningMatches;
    Text StyleId;
    bool EnableFullChat = false;
    int Weight = 0;
    std::vector<Ref<RuleDto>> EligibilityRules;
    // Null when the tree brings no override, which isn't the same as an override with all its
    // fields at 0.
    Ref<DuelModuleConfig> ConfigOverride;
    Text BoostStoreOverride;
    Text CooldownStoreOverride;
    Text AssetName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbAcknowledgeResponse : Record {
    Ref<LexaroTreeClimbDto> Tree;
    int LastAcknowledgedScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A level can set several goals at once, and CompleteAllConditions says whether one is enough.
// With a ScoreGoal of 300 and FinishLine set, it decides whether 300 points alone win the level.
struct LexaroTreeClimbAdventureWinningConditionsDto : Record {
    int MovementsCount = 0;
    int ScoreGoal = 0;
    bool FinishLine = false;
    bool CompleteAllConditions = false;
    bool RunDifficultyUnmodifiable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// IsEnabled starts as false, so a square created in code stays off until it is set.
struct LexaroTreeClimbAdventureSquareDto : Record {
    bool IsEnabled = false;
    int PremiumType = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Squares is a flat list, and its shape comes from Width and Height: 9 by 9 takes 81 entries.
// Disabled is a second source beside IsEnabled in the squares, so look at both when you change
// which squares can be used.
struct LexaroTreeClimbAdventureBoard : Record {
    std::vector<Ref<LexaroTreeClimbAdventureSquareDto>> Squares;
    std::vector<int> Disabled;
    int Width = 0;
    int Height = 0;
    std::vector<int> ChangingMultipliers;
    std::vector<int> MultiplierGenerators;
    std::vector<int> GoldenTileSquares;
    int GeneratedMultipliersPerBonus = 0;
    std::vector<int> FinishLineSquares;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// WinningConditions and Board are null until set, so a level can have a number and an id without
// being playable.
struct LexaroTreeClimbAdventureLevelDto : Record {
    int Number = 0;
    Ref<LexaroTreeClimbAdventureWinningConditionsDto> WinningConditions;
    Ref<LexaroTreeClimbAdventureBoard> Board;
    Text LevelId;
    Text BaseRackType;
    AdventuresDifficulty Difficulty{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds no time and no id of a game. Two attempts at the same level with the same outcome differ
// only by their place in GamesResultHistory, so keep that order.
struct TreeClimbGameResult : Record {
    int Level = 0;
    bool HasWon = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbAdventuresDto : TreeClimbDto {
    Text StyleId;
    Text AssetName;
    Text CooldownStoreOverride;
    int Weight = 0;
    // Empty isn't the same as the first value of GameLocale, with which a plain enum field would
    // start.
    std::optional<GameLocale> Locale;
    int CurrentLevel = 0;
    std::vector<Ref<LexaroTreeClimbAdventureLevelDto>> Levels;
    std::vector<Ref<RuleDto>> EligibilityRules;
    int CurrentRun = 0;
    std::vector<Ref<TreeClimbGameResult>> GamesResultHistory;
    // Text, so don't compare versions with a plain string comparison: "1.10" would sort before
    // "1.9".
    Text MinAppVersionRequired;
    bool IsEventPlayed = false;
    Ref<AlertSpotMetadataDto> AlertSpot;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries the maximum, the interval and a date, but no current number of hearts. Each field can be
// missing by itself, and a missing maximum isn't a maximum of 0.
struct LexaroTreeClimbAdventureEnergy : Record {
    std::optional<int> MaxHearts;
    std::optional<TimeSpan> HeartsRefreshInterval;
    std::optional<DateTime> HeartsRechargeDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbAdventureResponse : Record {
    std::vector<Ref<LexaroTreeClimbAdventuresDto>> Trees;
    // Stands beside the trees and not inside them, so one set of hearts serves the whole list.
    Ref<LexaroTreeClimbAdventureEnergy> Energy;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbGauntletDto : TreeClimbDto {
    Text StyleId;
    int Weight = 0;
    std::vector<Ref<RuleDto>> EligibilityRules;
    Ref<GauntletModuleConfig> ConfigOverride;
    Text CooldownStoreOverride;
    Text AssetName;
    std::vector<Ref<GauntletLevelDefinition>> LevelDefinitions;
    std::optional<GameLocale> Locale;
    int CurrentLevel = 0;
    std::optional<GauntletPlayerSegment> PlayerSegment;
    // Only a yes or no. Costs are kept for each level, in
    // GauntletLevelDefinition::LossAversionCost.
    bool HasPendingLossAversion = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adventures, gauntlets and duels each have a response with a list of their own type, so one list
// can't mix the kinds.
struct LexaroTreeClimbGauntletResponse : Record {
    std::vector<Ref<LexaroTreeClimbGauntletDto>> Trees;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTreeClimbResponse : Record {
    std::vector<Ref<LexaroTreeClimbDto>> Trees;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PayAheadRequest : Record {
    Text ListingId;
    Text BypassCharmId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names several rewards but just one tree, level and stage, so rewards from two levels take two
// requests.
struct TreeClimbClaimMultipleRequest : Record {
    Text TreeId;
    std::vector<Text> RewardKeys;
    int TreeLevel = 0;
    int TreeStage = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
