/*
 * Numbers the fields of the mode settings and builds the standard price lists for two purchases.
 * The two factories start from an empty record, append one PurchaseListingsConfig for each price
 * step and return the result. The header hands these factories to QuickWordPrices and
 * AdventuresExtensionPrices, so the listing ids written here are the values those settings are
 * built with.
 */
#include "rules/modes/api/records/mode_configuration.h"

#include "rules/modes/api/enums/mode_configuration.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

RECORD(AdventuresRangeModifier, Min = 1, Max = 2, Modifier = 3);
RECORD(AdventuresGamesResultsModifier, Type = 1, NumberOfGames = 2, FromLastGames = 3, Modifier = 4);
RECORD(AdventuresDifficultyConfig, AvgWordModifier = 1, LevelSkillModifiers = 2);
RECORD(AdventuresFeatureConfig, QuarantineTileTurns = 1, EventAboutToEndMinutes = 2, RackGenerationMaxRetries = 3,
    IsRackDelegateActive = 4, IsBingoEnabled = 5);
RECORD(AdventuresRackDifficultyConfig, RackTypes = 1);
RECORD(AdventuresRunIntervalConfig, Interval = 1, Maximum = 2);
RECORD(AdventuresRunDifficultyConfig, ScoreIncrement = 1, TurnsDecrement = 2);
RECORD(PurchaseListingsConfig, HardCurrencyListingId = 1, VideoAdListingId = 2);
RECORD(BoosterPurchaseConfig, StoreListingIds = 1, StoreFrontId = 2);

// Builds a fresh record on each call, so a caller may change the result without affecting others.
Ref<BoosterPurchaseConfig> BoosterPurchaseConfig::OfQuickWord() {
    auto config = Make<BoosterPurchaseConfig>();
    config->StoreFrontId = "IncreasingPriceQuickWordV2";
    // emplace_back returns a reference to the new element, so the id is set on the listing already
    // in the list. VideoAdListingId stays empty.
    config->StoreListingIds.emplace_back(Make<PurchaseListingsConfig>())->HardCurrencyListingId = "QuickWordv2_Tier1";
    return config;
}

RECORD(EndGamePurchaseConfig, Configs = 1);

// The order of the loop is the order of the entries: index 0 is tier 1 and index 2 is tier 3.
Ref<EndGamePurchaseConfig> EndGamePurchaseConfig::OfAdventures() {
    auto config = Make<EndGamePurchaseConfig>();
    for (int tier : {1, 2, 3}) {
        auto& listings = *config->Configs.emplace_back(Make<PurchaseListingsConfig>());
        // Joins the text and the number, so tier 2 gets AdventuresRoundExtension_Tier2.
        listings.HardCurrencyListingId = Concat("AdventuresRoundExtension_Tier", tier);
        // Only the first entry can be had for a video ad; tiers 2 and 3 leave that id empty.
        if (tier == 1) listings.VideoAdListingId = "AdventuresRoundExtensionAds";
    }
    return config;
}

RECORD(ExpressModuleConfig, TurnLimit = 1);
RECORD(ThresholdReward, Type = 1, Amount = 2, CommodityKey = 3, IsFallthrough = 4);
RECORD(ThresholdRewardsConfig, RewardThresholds = 1);
RECORD(ThresholdRewardScoreThresholdsConfig, ScoreThresholds = 1);
RECORD(QuickWordV2BoostProactiveHintConfig, MaxNumberOfTriggersPerTurn = 1, MaxTimeUntilIdle = 2, MaxNumberRackRecalls = 3,
    MaxInvalidWordsSubmit = 4, MaxShuffles = 5);
RECORD(WordSpyBoostProactiveHintConfig, MaxNumberOfTriggersPerTurn = 1, RackFormingWordsSeconds = 2,
    RackNumberOfLowScoringWords = 3, RackLowScoringWordsMaxScore = 4, RackLowScoringWordsMinLetters = 5);

}
