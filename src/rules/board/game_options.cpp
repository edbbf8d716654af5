/*
 * Computes time limits and the names of bot settings from the options of a game. GetTimeLimit and
 * GetOverTime each take one half of the pair that MinutesOf returns. ToAiConfigKey composes a name
 * from a type and an ending, and ToBotDifficultyKey searches a name for its difficulty. The only
 * data kept between calls are constant tables.
 */
#include "rules/board/game_options.h"

namespace Lexaro {

struct MinutesToPlay {
    int timeLimit, overtime;
};
static MinutesToPlay MinutesOf(OverTimeType type) {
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
    return TimeSpan(/*hours=*/0, MinutesOf(type).timeLimit, /*seconds=*/0);
}
TimeSpan GetOverTime(OverTimeType type) {
    return TimeSpan(/*hours=*/0, MinutesOf(type).overtime, /*seconds=*/0);
}

std::string ToAiConfigKey(std::optional<BotDifficultyKey> difficulty, const Text& aiType) {
    using enum BotDifficultyKey;
    struct Endings {
        const char* ofPlainType;     // for "ai"
        const char* ofSuffixedType;  // for types such as "ai-…"
    };
    // Built once, on the first call, and only read afterwards, so concurrent calls need no lock.
    static const std::map<BotDifficultyKey, Endings> endingsByDifficulty = {{DEFAULT, {"-config", "-config"}},
        {BEGINNER, {"-config-beginner", "-beginner-config"}}, {EASY, {"-config-easy", "-easy-config"}},
        {MEDIUM, {"-config-med", "-medium-config"}}, {HARD, {"-config-hard", "-hard-config"}},
        {MASTER, {"-config-master", "-master-config"}},
        {GRANDMASTER, {"-config-grandmaster", "-grandmaster-config"}}};
    const bool isPlain = aiType == "ai";
    const bool hasSuffix = aiType.View().starts_with("ai-");
    if (!difficulty || (!isPlain && !hasSuffix)) return "ai-config";
    if (difficulty == EDUCATION_FIRST_AVAILABLE_MOVE) return "first-available-move-ai-behaviour-difficulty";
    auto endings = endingsByDifficulty.find(*difficulty);
    // A difficulty without a row falls back to the general setting instead of failing.
    if (endings == endingsByDifficulty.end()) return "ai-config";
    return aiType.Str() + (isPlain ? endings->second.ofPlainType : endings->second.ofSuffixedType);
}

BotDifficultyKey ToBotDifficultyKey(const Text& key) {
    using enum BotDifficultyKey;
    // "grandmaster" must come before "master", which it contains.
    static constexpr std::pair<std::string_view, BotDifficultyKey> parts[] = {{"beginner", BEGINNER},
        {"easy", EASY}, {"med", MEDIUM}, {"hard", HARD}, {"grandmaster", GRANDMASTER}, {"master", MASTER}};
    // This name contains none of the parts below, so without the check it would end as DEFAULT.
    if (key == "first-available-move-ai-behaviour-difficulty") return EDUCATION_FIRST_AVAILABLE_MOVE;
    // The order of the list decides, not the position in the key: "easy-hard" and "hard-easy" both
    // give EASY. Case matters, so "Hard" matches nothing.
    for (auto& [part, difficulty] : parts) {
        if (key.View().find(part) != std::string_view::npos) return difficulty;
    }
    return DEFAULT;
}

}
