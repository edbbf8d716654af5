/*
 * Loads the computer player's settings for each strength from a JSON file and works out which
 * phase a game is in. The gaps between phases are filled once, while loading, so later lookups
 * only pick a finished config.
 */
#include "rules/words/bots/ai_config.h"

#include "base/files.h"
#include "base/json.h"
#include "rules/board/game_options.h"

namespace Lexaro {

RECORD(AiPhaseData, ScoreBoundsLower = 1, ScoreBoundsUpper = 2, ScoreShift = 3, UseMedian = 4,
    ChasePlayer = 5, IgnoreChaseIfAhead = 6, SearchWidth = 7, DawgSuffix = 8, BingoDawgSuffix = 9,
    AttemptRackClear = 10, SkipRackClearToAttemptWin = 11, PremiumTileFavoring = 12, UseHighScoreTiles = 13,
    WordLengthProbability = 14, WordLengthDimension = 15, BlockRackEmpty = 16, TryBlockMoves = 17,
    ReduceHighestScores = 18, GrantBingoProbability = 19);
RECORD(AiConfig, Phases = 1, EnabledStrategies = 2);

// Tests the last phases first, so End wins when several conditions hold at once.
AiPhaseState TilesRemainingPhases::PhaseAt(int turnNumber, int allTiles, int tilesLeft) const {
    auto hasBegun = [&](int turns, int tiles) {
        return turns >= 0 ? turnNumber >= turns : tilesLeft <= tiles;
    };
    if (hasBegun(EndPhaseTurnsOverride, EndPhase)) return AiPhaseState::End;
    if (hasBegun(PreEndPhaseTurnsOverride, PreEndPhase)) return AiPhaseState::PreEnd;
    // By default, with 100 tiles in all, 79 left means 21 drawn, which is still the start; 78 left
    // isn't.
    const bool isStart = StartPhaseTurnsOverride >= 0 ? turnNumber <= StartPhaseTurnsOverride
                                                      : allTiles - tilesLeft <= StartPhase;
    if (isStart) return AiPhaseState::Start;
    int midGameTiles = allTiles - StartPhase - EndPhase - PreEndPhase;
    if (midGameTiles < 0) {
        throw InvalidOperation("The remaining tiles are 0 which is an invalid configuration");
    }
    // With the defaults and 100 tiles, midGameTiles is 70, so 35 left is still MidUpper and 34 is
    // MidLower.
    return tilesLeft < midGameTiles / 2 ? AiPhaseState::MidLower : AiPhaseState::MidUpper;
}

const AiPhaseData& AiConfig::SettingsOf(AiPhaseState phase) const {
    static const AiPhaseData defaults;
    return Phases.empty() ? defaults : *Phases[std::min(size_t(phase), Phases.size() - 1)];
}

// In the file, each phase only has the settings that differ from the phase before it. This adds the others.
static Value CompletePhases(const Value& phases) {
    Value::List completed;
    Value::Map settings;
    if (phases.None()) return completed;
    for (auto& phase : phases.As<Value::List>()) {
        // Settings pile up across iterations: a SearchWidth given only in the first phase reaches
        // the later ones until one of them overrides it.
        for (auto& [name, value] : phase.As<Value::Map>()) settings.Set(name, value);
        completed.push_back(settings);
    }
    return completed;
}

AiTunings::AiTunings(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw IoError("Cannot read " + file.string());
    // The gaps are filled in the untyped tree, because after the conversion a missing setting
    // would look the same as a default.
    auto tree = ParseJson(AsChars(*text), true).As<Value::Map>();
    for (auto& [strength, config] : tree) {
        auto members = config.As<Value::Map>();
        members.Set("Phases", CompletePhases(members.Get("Phases")));
        config = members;
    }
    _configs = FromJson<OrderedMap<Text, Ref<AiConfig>>>(Value(tree), true);
}

Ref<AiConfig> AiTunings::GetConfig(int, int, GameMode, std::optional<BotDifficultyKey> difficulty) {
    auto* config = _configs.Find(ToAiConfigKey(difficulty, "ai"));
    // A strength that isn't in the file gets a config without phases, for which SettingsOf returns
    // the defaults.
    return config ? *config : Make<AiConfig>();
}

}
