#include "rules/modes/api/records/mode_configuration.h"

#include "rules/modes/api/enums/mode_configuration.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

const RecordType AdventuresRangeModifier::record = RecordType::Of<AdventuresRangeModifier>("AdventuresRangeModifier", nullptr, {
    {1, "Min", &AdventuresRangeModifier::Min},
    {2, "Max", &AdventuresRangeModifier::Max},
    {3, "Modifier", &AdventuresRangeModifier::Modifier},
});

const RecordType AdventuresGamesResultsModifier::record = RecordType::Of<AdventuresGamesResultsModifier>("AdventuresGamesResultsModifier", nullptr, {
    {1, "Type", &AdventuresGamesResultsModifier::Type},
    {2, "NumberOfGames", &AdventuresGamesResultsModifier::NumberOfGames},
    {3, "FromLastGames", &AdventuresGamesResultsModifier::FromLastGames},
    {4, "Modifier", &AdventuresGamesResultsModifier::Modifier},
});

const RecordType AdventuresDifficultyConfig::record = RecordType::Of<AdventuresDifficultyConfig>("AdventuresDifficultyConfig", nullptr, {
    {1, "AvgWordModifier", &AdventuresDifficultyConfig::AvgWordModifier},
    {2, "LevelSkillModifiers", &AdventuresDifficultyConfig::LevelSkillModifiers},
});

const RecordType AdventuresFeatureConfig::record = RecordType::Of<AdventuresFeatureConfig>("AdventuresFeatureConfig", nullptr, {
    {1, "QuarantineTileTurns", &AdventuresFeatureConfig::QuarantineTileTurns},
    {2, "EventAboutToEndMinutes", &AdventuresFeatureConfig::EventAboutToEndMinutes},
    {3, "RackGenerationMaxRetries", &AdventuresFeatureConfig::RackGenerationMaxRetries},
    {4, "IsRackDelegateActive", &AdventuresFeatureConfig::IsRackDelegateActive},
    {5, "IsBingoEnabled", &AdventuresFeatureConfig::IsBingoEnabled},
});

const RecordType AdventuresRackDifficultyConfig::record = RecordType::Of<AdventuresRackDifficultyConfig>("AdventuresRackDifficultyConfig", nullptr, {
    {1, "RackTypes", &AdventuresRackDifficultyConfig::RackTypes},
});

const RecordType AdventuresRunIntervalConfig::record = RecordType::Of<AdventuresRunIntervalConfig>("AdventuresRunIntervalConfig", nullptr, {
    {1, "Interval", &AdventuresRunIntervalConfig::Interval},
    {2, "Maximum", &AdventuresRunIntervalConfig::Maximum},
});

const RecordType AdventuresRunDifficultyConfig::record = RecordType::Of<AdventuresRunDifficultyConfig>("AdventuresRunDifficultyConfig", nullptr, {
    {1, "ScoreIncrement", &AdventuresRunDifficultyConfig::ScoreIncrement},
    {2, "TurnsDecrement", &AdventuresRunDifficultyConfig::TurnsDecrement},
});

const RecordType PurchaseListingsConfig::record = RecordType::Of<PurchaseListingsConfig>("PurchaseListingsConfig", nullptr, {
    {1, "HardCurrencyListingId", &PurchaseListingsConfig::HardCurrencyListingId},
    {2, "VideoAdListingId", &PurchaseListingsConfig::VideoAdListingId},
});

const RecordType BoosterPurchaseConfig::record = RecordType::Of<BoosterPurchaseConfig>("BoosterPurchaseConfig", nullptr, {
    {1, "StoreListingIds", &BoosterPurchaseConfig::StoreListingIds},
    {2, "StoreFrontId", &BoosterPurchaseConfig::StoreFrontId},
});

Ref<BoosterPurchaseConfig> BoosterPurchaseConfig::OfQuickWord() {
    auto usual = Make<BoosterPurchaseConfig>();
    usual->StoreFrontId = "IncreasingPriceQuickWordV2";
    usual->StoreListingIds.emplace_back(Make<PurchaseListingsConfig>())->HardCurrencyListingId = "QuickWordv2_Tier1";
    return usual;
}

const RecordType EndGamePurchaseConfig::record = RecordType::Of<EndGamePurchaseConfig>("EndGamePurchaseConfig", nullptr, {
    {1, "Configs", &EndGamePurchaseConfig::Configs},
});

Ref<EndGamePurchaseConfig> EndGamePurchaseConfig::OfAdventures() {
    auto usual = Make<EndGamePurchaseConfig>();
    for (int tier : {1, 2, 3}) {
        auto& listings = *usual->Configs.emplace_back(Make<PurchaseListingsConfig>());
        listings.HardCurrencyListingId = Concat("AdventuresRoundExtension_Tier", tier);
        if (tier == 1) listings.VideoAdListingId = "AdventuresRoundExtensionAds";
    }
    return usual;
}

const RecordType ExpressModuleConfig::record = RecordType::Of<ExpressModuleConfig>("ExpressModuleConfig", nullptr, {
    {1, "TurnLimit", &ExpressModuleConfig::TurnLimit},
});

const RecordType ThresholdReward::record = RecordType::Of<ThresholdReward>("ThresholdReward", nullptr, {
    {1, "Type", &ThresholdReward::Type},
    {2, "Amount", &ThresholdReward::Amount},
    {3, "CommodityKey", &ThresholdReward::CommodityKey},
    {4, "IsFallthrough", &ThresholdReward::IsFallthrough},
});

const RecordType ThresholdRewardsConfig::record = RecordType::Of<ThresholdRewardsConfig>("ThresholdRewardsConfig", nullptr, {
    {1, "RewardThresholds", &ThresholdRewardsConfig::RewardThresholds},
});

const RecordType ThresholdRewardScoreThresholdsConfig::record = RecordType::Of<ThresholdRewardScoreThresholdsConfig>("ThresholdRewardScoreThresholdsConfig", nullptr, {
    {1, "ScoreThresholds", &ThresholdRewardScoreThresholdsConfig::ScoreThresholds},
});

const RecordType QuickWordV2BoostProactiveHintConfig::record = RecordType::Of<QuickWordV2BoostProactiveHintConfig>("QuickWordV2BoostProactiveHintConfig", nullptr, {
    {1, "MaxNumberOfTriggersPerTurn", &QuickWordV2BoostProactiveHintConfig::MaxNumberOfTriggersPerTurn},
    {2, "MaxTimeUntilIdle", &QuickWordV2BoostProactiveHintConfig::MaxTimeUntilIdle},
    {3, "MaxNumberRackRecalls", &QuickWordV2BoostProactiveHintConfig::MaxNumberRackRecalls},
    {4, "MaxInvalidWordsSubmit", &QuickWordV2BoostProactiveHintConfig::MaxInvalidWordsSubmit},
    {5, "MaxShuffles", &QuickWordV2BoostProactiveHintConfig::MaxShuffles},
});

const RecordType WordSpyBoostProactiveHintConfig::record = RecordType::Of<WordSpyBoostProactiveHintConfig>("WordSpyBoostProactiveHintConfig", nullptr, {
    {1, "MaxNumberOfTriggersPerTurn", &WordSpyBoostProactiveHintConfig::MaxNumberOfTriggersPerTurn},
    {2, "RackFormingWordsSeconds", &WordSpyBoostProactiveHintConfig::RackFormingWordsSeconds},
    {3, "RackNumberOfLowScoringWords", &WordSpyBoostProactiveHintConfig::RackNumberOfLowScoringWords},
    {4, "RackLowScoringWordsMaxScore", &WordSpyBoostProactiveHintConfig::RackLowScoringWordsMaxScore},
    {5, "RackLowScoringWordsMinLetters", &WordSpyBoostProactiveHintConfig::RackLowScoringWordsMinLetters},
});

}
