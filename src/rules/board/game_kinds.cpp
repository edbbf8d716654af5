/*
 * Turns options of a game into the values that follow from them: an overtime type into two time
 * spans, and a bot's difficulty and type into the name of a setting. MinutesOf is the one table
 * behind both time functions. ToBotDifficultyKey goes the other way and finds a difficulty in the
 * name of a setting.
 */
#include "rules/board/game_kinds.h"

namespace Lexaro {

// The first number is the time limit and the second the overtime, both in minutes.
static std::pair<int, int> MinutesOf(OverTimeType type) {
    using enum OverTimeType;
    switch (type) {
        case OVERTIME_3_1: return {3, 1};
        case OVERTIME_15_5: return {15, 5};
        case OVERTIME_25_10: return {25, 10};
        case OVERTIME_3_0: return {3, 0};
        case OVERTIME_15_0: return {15, 0};
        case OVERTIME_25_0: return {25, 0};
        case OVERTIME_45_0: return {45, 0};
        default: return {45, 15};
    }
}
TimeSpan GetTimeLimit(OverTimeType type) {
    return TimeSpan(0, MinutesOf(type).first, 0);
}
TimeSpan GetOverTime(OverTimeType type) {
    return TimeSpan(0, MinutesOf(type).second, 0);
}

std::string ToAiConfigKey(std::optional<BotDifficultyKey> difficulty, const Text& aiType) {
    // "med" stands in the keys of "ai", "medium" in those of "ai-…".
    using enum BotDifficultyKey;
    static const std::map<BotDifficultyKey, std::pair<const char*, const char*>> endings = {
        {DEFAULT, {"-config", "-config"}}, {BEGINNER, {"-config-beginner", "-beginner-config"}},
        {EASY, {"-config-easy", "-easy-config"}}, {MEDIUM, {"-config-med", "-medium-config"}},
        {HARD, {"-config-hard", "-hard-config"}}, {MASTER, {"-config-master", "-master-config"}},
        {GRANDMASTER, {"-config-grandmaster", "-grandmaster-config"}}};
    const bool plain = aiType == "ai", named = aiType.View().starts_with("ai-");
    // Must stay ahead of the lookup below, which dereferences the difficulty.
    if (!difficulty || (!plain && !named)) return "ai-config";
    if (difficulty == EDUCATION_FIRST_AVAILABLE_MOVE) return "first-available-move-ai-behaviour-difficulty";
    auto ending = endings.find(*difficulty);
    if (ending == endings.end()) return "ai-config";
    // HARD gives "ai-config-hard" for "ai" but "ai-x-hard-config" for "ai-x".
    return aiType.Str() + (plain ? ending->second.first : ending->second.second);
}

BotDifficultyKey ToBotDifficultyKey(const Text& key) {
    using enum BotDifficultyKey;
    static constexpr std::pair<std::string_view, BotDifficultyKey> parts[] = {{"beginner", BEGINNER},
        {"easy", EASY}, {"med", MEDIUM}, {"hard", HARD}, {"grandmaster", GRANDMASTER}, {"master", MASTER}};
    if (key == "first-available-move-ai-behaviour-difficulty") return EDUCATION_FIRST_AVAILABLE_MOVE;
    // The first part found wins, so "grandmaster" has to stand before "master". "med" also finds
    // "medium", which covers both spellings.
    for (auto& [part, difficulty] : parts) {
        if (key.View().find(part) != std::string_view::npos) return difficulty;
    }
    return DEFAULT;
}

}
