/*
 * Checks which types and modes go together, how bot settings are named and read back, and the
 * minutes of each overtime type. Apart from the first test, the cases stand in tables of input and
 * expected result, so a new option needs just another row.
 */
#include "rules/board/game_options.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(GameType, AllowsOnlyItsOwnModes) {
    EXPECT_TRUE(IsValidCombination(GameType::ANAGRAM, GameMode::DAILY_PUZZLE));
    EXPECT_TRUE(IsValidCombination(GameType::LEXARO, GameMode::MODERN_PVE));
    EXPECT_FALSE(IsValidCombination(GameType::LEXARO, GameMode::SHOWDOWN));

    int validCount = 0;
    for (auto type : EnumValues<GameType>()) {
        for (auto mode : EnumValues<GameMode>()) {
            if (IsValidCombination(type, mode)) ++validCount;
        }
    }
    // Fourteen modes have types: thirteen allow one each and SIT_N_GO allows three, so 13 + 3 =
    // 16. Adding a mode or a type to a row changes this number.
    EXPECT_EQ(validCount, 16);
}

TEST(BotDifficulty, ChoosesTheAiConfigKey) {
    using enum BotDifficultyKey;
    // The two MEDIUM rows show that the ending depends on the type, in its order as well as its
    // spelling. An absent difficulty or type and an unfamiliar type such as "bot" share one
    // fallback.
    const std::tuple<std::optional<BotDifficultyKey>, Text, std::string> cases[] = {
        {HARD, "ai", "ai-config-hard"},
        {MEDIUM, "ai", "ai-config-med"},
        {MEDIUM, "ai-x", "ai-x-medium-config"},
        {DEFAULT, "ai", "ai-config"},
        {std::nullopt, "ai", "ai-config"},
        {HARD, "bot", "ai-config"},
        {HARD, nullptr, "ai-config"},
        {EDUCATION_FIRST_AVAILABLE_MOVE, "ai-x", "first-available-move-ai-behaviour-difficulty"},
    };
    for (auto& [difficulty, type, key] : cases) EXPECT_EQ(ToAiConfigKey(difficulty, type), key);
}

TEST(BotDifficulty, IsReadFromAnAiConfigKey) {
    using enum BotDifficultyKey;
    const std::pair<const char*, BotDifficultyKey> cases[] = {
        {"ai-config-grandmaster", GRANDMASTER},
        {"ai-config-master", MASTER},
        {"medium", MEDIUM},
        {"easy-hard", EASY},
        {"Hard", DEFAULT},
        {"first-available-move-ai-behaviour-difficulty", EDUCATION_FIRST_AVAILABLE_MOVE},
        {nullptr, DEFAULT},
    };
    // The message goes through Text so that the row with the null key has something to print.
    for (auto& [key, difficulty] : cases) EXPECT_EQ(ToBotDifficultyKey(key), difficulty) << Text(key).Or("");
}

TEST(OverTime, EachTypeHasItsTimeLimitAndOvertime) {
    using enum OverTimeType;
    const std::tuple<OverTimeType, int, int> cases[] = {{OVERTIME_3_1, 3, 1}, {OVERTIME_15_5, 15, 5},
        {OVERTIME_25_10, 25, 10}, {OVERTIME_3_0, 3, 0}, {OVERTIME_15_0, 15, 0}, {OVERTIME_25_0, 25, 0},
        {OVERTIME_45_0, 45, 0}, {UNKNOWN, 45, 15}};
    for (auto [type, limitMinutes, overtimeMinutes] : cases) {
        // The expected value comes from FromMinutes, so minutes passed in the place of hours or
        // seconds would show.
        EXPECT_EQ(GetTimeLimit(type), TimeSpan::FromMinutes(limitMinutes)) << EnumName(type);
        EXPECT_EQ(GetOverTime(type), TimeSpan::FromMinutes(overtimeMinutes)) << EnumName(type);
    }
}
