// The default settings of game modes. They apply where the server doesn't send any.
#include "base/json.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/gauntlet.h"

namespace Lexaro {

// The RewardLevel numbers link these rewards to the scores in
// ThresholdRewardScoreThresholdsConfig. A level that is added or removed here needs the same
// change there.
Ref<ThresholdRewardsConfig> ThresholdRewardsConfig::Default() {
    return FromJson<ThresholdRewardsConfig>(R"({"RewardThresholds": [
        {"RewardLevel": 1, "Rewards": [{"Type": "ScoreMultiplier", "Amount": 2}]},
        {"RewardLevel": 2, "Rewards": [{"Type": "CommodityGranted", "Amount": 10, "CommodityKey": "LexaroTrophies", "IsFallthrough": true}]},
        {"RewardLevel": 3, "Rewards": [{"Type": "CommodityGranted", "Amount": 3, "CommodityKey": "Gems", "IsFallthrough": true}]}]})",
        /*strict=*/true);
}

// Has one score for each level of ThresholdRewardsConfig::Default. The threshold of 300, for
// example, belongs to level 2, whose reward there is 10 LexaroTrophies.
Ref<ThresholdRewardScoreThresholdsConfig> ThresholdRewardScoreThresholdsConfig::Default() {
    return FromJson<ThresholdRewardScoreThresholdsConfig>(R"({"ScoreThresholds": [
        {"RewardLevel": 1, "Score": 100}, {"RewardLevel": 2, "Score": 300}, {"RewardLevel": 3, "Score": 500}]})",
        /*strict=*/true);
}

// ---- Adventures ----

Ref<AdventuresRackDifficultyConfig> AdventuresRackDifficultyConfig::Default() {
    return FromJson<AdventuresRackDifficultyConfig>(R"({"RackTypes": [
        {"Label": "common", "PossibleWords": 20, "WordsAvgScore": 20, "WordsAvgLength": 5}]})",
        /*strict=*/true);
}

Ref<AdventuresDifficultyConfig> AdventuresDifficultyConfig::Default() {
    // The ranges follow each other without a gap: an average of 12 gives -1, and 30 gives 1. The
    // middle range sets no modifier and keeps the default of its record. The last range has a Max
    // below its Min, so -1 can't be a real limit there but leaves the range open.
    return FromJson<AdventuresDifficultyConfig>(R"({
        "AvgWordModifier": [{"Min": 0, "Max": 15, "Modifier": -1}, {"Min": 16, "Max": 25}, {"Min": 26, "Max": -1, "Modifier": 1}],
        "LevelSkillModifiers": [{"Type": "Lost", "NumberOfGames": 3, "FromLastGames": 5, "Modifier": -1}]})",
        /*strict=*/true);
}

Ref<AdventuresRunDifficultyConfig> AdventuresRunDifficultyConfig::Default() {
    // The empty objects make both parts exist, with the defaults of their own fields.
    return FromJson<AdventuresRunDifficultyConfig>(
        R"({"ScoreIncrement": {}, "TurnsDecrement": {}})", /*strict=*/true);
}

// ---- Gauntlets ----

Ref<GauntletModuleConfig> GauntletModuleConfig::Default() {
    // The percentiles rise with the difficulty, from 0.3 to 0.95.
    return FromJson<GauntletModuleConfig>(
        R"({"AvailablePurchases": [1, 1, 1, 2, 2, 6], "RemainingBoardBonus": 50,
        "ScorePercentilePerBoardDifficulty": [
            {"Difficulty": "Easy", "Percentile": 0.3}, {"Difficulty": "Medium", "Percentile": 0.6}, {"Difficulty": "Hard", "Percentile": 0.75},
            {"Difficulty": "VeryHard", "Percentile": 0.85}, {"Difficulty": "Extreme", "Percentile": 0.95}]})",
        /*strict=*/true);
}

// Both limits belong to the segment: 24 is still Medium, and 25 is Hard. When a limit changes, the
// neighbouring one must change with it, or whole numbers are left out or belong to two segments.
GauntletSegmentScoreConfig GauntletSegmentScoreConfig::Default() {
    using enum GauntletPlayerSegment;
    // Each segment with its lowest and highest average word score.
    return {{{Easy, 0, 13}, {Medium, 14, 24}, {Hard, 25, 26}, {Master, 27, 28},
        {GrandMaster, 29, PlayerSegmentScoreRange::Infinite}}};
}

// Gives a segment the same difficulty on all boards, so three boards mean a list of three equal
// values. `numberOfBoards` must not be negative, because the conversion to size_t would turn it
// into a huge size.
GauntletDifficultyDistributionConfig GauntletDifficultyDistributionConfig::Default(int numberOfBoards) {
    GauntletDifficultyDistributionConfig config{numberOfBoards, {}};
    for (auto segment : EnumValues<GauntletPlayerSegment>()) {
        // The difficulty for a segment has the same number.
        config.Difficulty.push_back(
            {segment, std::vector(size_t(numberOfBoards), GauntletDifficulty(segment))});
    }
    return config;
}

}
