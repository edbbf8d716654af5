// Settings of game modes and of the boosts in them.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "rules/modes/api/enums/mode_configuration.h"

namespace Lexaro {

// These types appear below only inside a Ref, so the header does without their definitions. Code
// that reads their members has to include them itself.
struct AdventuresRackTypeConfig;
struct RewardThreshold;
struct ScoreThreshold;

struct AdventuresRangeModifier : Record {
    // Test for this before comparing with Max: a plain value <= Max would be false for 0 and for
    // each positive value, which is the opposite of no limit.
    static constexpr int Infinite = -1;  // for Max: no upper limit

    int Min = 0;
    // Starts at 0 and not at Infinite, so an open range must be set explicitly. For example, Min
    // 20 with Max -1 covers 20 and everything above it.
    int Max = 0;
    int Modifier = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresGamesResultsModifier : Record {
    // The braces give the zero value of the enum; without them the type would be indeterminate in
    // a new record.
    GamesResultType Type{};
    int NumberOfGames = 0;
    int FromLastGames = 0;
    int Modifier = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresDifficultyConfig : Record {
    std::vector<Ref<AdventuresRangeModifier>> AvgWordModifier;
    std::vector<Ref<AdventuresGamesResultsModifier>> LevelSkillModifiers;

    static Ref<AdventuresDifficultyConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresFeatureConfig : Record {
    // The initialisers here are the settings of a freshly made record, so changing one changes the
    // behaviour wherever no other value is set. They are not all zero or false: the rack delegate
    // starts switched on and bingo switched off.
    int QuarantineTileTurns = 4;
    int EventAboutToEndMinutes = 5;
    int RackGenerationMaxRetries = 3;
    bool IsRackDelegateActive = true;
    bool IsBingoEnabled = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresRackDifficultyConfig : Record {
    // Compare this with a Text. With == on two char pointers, the addresses would be compared and
    // not the letters.
    static constexpr const char* CommonRackTypeLabel = "common";

    std::vector<Ref<AdventuresRackTypeConfig>> RackTypes;

    static Ref<AdventuresRackDifficultyConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresRunIntervalConfig : Record {
    int Interval = 0;
    int Maximum = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresRunDifficultyConfig : Record {
    // Both fields use the same record type but refer to separate objects, so the score and the
    // turns can have their own interval and maximum.
    Ref<AdventuresRunIntervalConfig> ScoreIncrement;
    Ref<AdventuresRunIntervalConfig> TurnsDecrement;

    static Ref<AdventuresRunDifficultyConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseListingsConfig : Record {
    Text HardCurrencyListingId;
    // Empty when the listing has no video ad, as in the quick word prices and in tiers 2 and 3 of
    // the adventures extension. Check for that before using the id.
    Text VideoAdListingId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoosterPurchaseConfig : Record {
    // One entry for each price step, in order. OfQuickWord() fills in a single entry.
    std::vector<Ref<PurchaseListingsConfig>> StoreListingIds;
    Text StoreFrontId;

    static Ref<BoosterPurchaseConfig> OfQuickWord();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EndGamePurchaseConfig : Record {
    // Unlike BoosterPurchaseConfig, this has no store front id, only the listings. OfAdventures()
    // creates three of them.
    std::vector<Ref<PurchaseListingsConfig>> Configs;

    static Ref<EndGamePurchaseConfig> OfAdventures();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ExpressModuleConfig : Record {
    // Applies to a freshly made record, which is what ExpressRules builds.
    int TurnLimit = 24;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ThresholdReward : Record {
    RewardType Type{};
    // A float, so fractional amounts are possible; converting it to an int drops the fraction, and
    // 2.5 becomes 2.
    float Amount = 0;
    Text CommodityKey;
    bool IsFallthrough = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ThresholdRewardsConfig : Record {
    std::vector<Ref<RewardThreshold>> RewardThresholds;

    static Ref<ThresholdRewardsConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ThresholdRewardScoreThresholdsConfig : Record {
    std::vector<Ref<ScoreThreshold>> ScoreThresholds;

    static Ref<ThresholdRewardScoreThresholdsConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Limits for the scores of the words that the quick word boost finds.
struct LexaroBoostThresholdsConfig {
    // Fractions, despite Percent in the names: for an average score of 20 they give 8 and 17. This
    // struct isn't a Record, so it has no field numbers and can't be the target of a Ref<Record>.
    float MinPercentOfAvgScoreQuickWord = 0.4f, MaxPercentOfAvgScoreQuickWord = 0.85f;
    // Plain scores that don't depend on the average. For an average of 20, the relative minimum of
    // 8 lies below the absolute one of 10, so the two pairs can disagree.
    int AbsMinQuickWordScore = 10, AbsMaxQuickWordScore = 30;
};

// ---- When the client offers a boost without being asked ----

struct QuickWordV2BoostProactiveHintConfig : Record {
    // Caps the offers in one turn, whichever of the conditions below sets them off.
    int MaxNumberOfTriggersPerTurn = 2;
    int MaxTimeUntilIdle = 15;  // seconds in which the player moves no tile
    // The client also offers the boost after this many recalls, refused words or shuffles in a turn.
    int MaxNumberRackRecalls = 2;
    int MaxInvalidWordsSubmit = 2;
    int MaxShuffles = 2;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSpyBoostProactiveHintConfig : Record {
    int MaxNumberOfTriggersPerTurn = 2;
    int RackFormingWordsSeconds = 15;  // that the player spends on sorting the rack
    // The client also offers the boost after the player has sorted the rack into this many low-scoring words.
    int RackNumberOfLowScoringWords = 3;
    // This score and the letter count below decide which words count towards
    // RackNumberOfLowScoringWords, so changing either one also shifts how soon that number is
    // reached.
    int RackLowScoringWordsMaxScore = 10;
    int RackLowScoringWordsMinLetters = 3;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// Each setting pairs a name with a function that builds its value. The function is passed without
// being called, so no record is created on this line. Because the variables are inline, all files
// that include the header share one object for each setting.
inline const Setting<Ref<BoosterPurchaseConfig>> QuickWordPrices{
    "quick-word-v2-purchase-config", BoosterPurchaseConfig::OfQuickWord};
inline const Setting<Ref<EndGamePurchaseConfig>> AdventuresExtensionPrices{
    "adventures-end-game-purchase-config", EndGamePurchaseConfig::OfAdventures};
// Needs no factory of its own: Make builds the record, and the member initialisers supply the
// values, here a TurnLimit of 24.
inline const Setting<Ref<ExpressModuleConfig>> ExpressRules{
    "express-module-config", Make<ExpressModuleConfig>};
inline const Setting<Ref<QuickWordV2BoostProactiveHintConfig>> QuickWordHints{
    "quick-word-2-pro-active-hint", Make<QuickWordV2BoostProactiveHintConfig>};
inline const Setting<Ref<WordSpyBoostProactiveHintConfig>> WordSpyHints{
    "word-spy-boost-active-hint-definition", Make<WordSpyBoostProactiveHintConfig>};
}

}
