#include "rules/words/bots/ai_config.h"

#include "base/files.h"
#include "base/json.h"
#include "rules/board/game_kinds.h"

namespace Lexaro {

const RecordType AiPhaseData::record = RecordType::Of<AiPhaseData>("AiPhaseData", nullptr, {
    {1, "ScoreBoundsLower", &AiPhaseData::ScoreBoundsLower},
    {2, "ScoreBoundsUpper", &AiPhaseData::ScoreBoundsUpper},
    {3, "ScoreShift", &AiPhaseData::ScoreShift},
    {4, "UseMedian", &AiPhaseData::UseMedian},
    {5, "ChasePlayer", &AiPhaseData::ChasePlayer},
    {6, "IgnoreChaseIfAhead", &AiPhaseData::IgnoreChaseIfAhead},
    {7, "SearchWidth", &AiPhaseData::SearchWidth},
    {8, "DawgSuffix", &AiPhaseData::DawgSuffix},
    {9, "BingoDawgSuffix", &AiPhaseData::BingoDawgSuffix},
    {10, "AttemptRackClear", &AiPhaseData::AttemptRackClear},
    {11, "SkipRackClearToAttemptWin", &AiPhaseData::SkipRackClearToAttemptWin},
    {12, "PremiumTileFavoring", &AiPhaseData::PremiumTileFavoring},
    {13, "UseHighScoreTiles", &AiPhaseData::UseHighScoreTiles},
    {14, "WordLengthProbability", &AiPhaseData::WordLengthProbability},
    {15, "WordLengthDimension", &AiPhaseData::WordLengthDimension},
    {16, "BlockRackEmpty", &AiPhaseData::BlockRackEmpty},
    {17, "TryBlockMoves", &AiPhaseData::TryBlockMoves},
    {18, "ReduceHighestScores", &AiPhaseData::ReduceHighestScores},
    {19, "GrantBingoProbability", &AiPhaseData::GrantBingoProbability},
});
const RecordType AiConfig::record = RecordType::Of<AiConfig>("AiConfig", nullptr, {
    {1, "Phases", &AiConfig::Phases},
    {2, "EnabledStrategies", &AiConfig::EnabledStrategies},
});

AiPhaseState TilesRemainingPhases::Pick(int turnNumber, int allTiles, int tilesLeft) const {
    auto begins = [&](int turns, int tiles) { return turns >= 0 ? turnNumber >= turns : tilesLeft <= tiles; };
    if (begins(EndPhaseTurnsOverride, EndPhase)) return AiPhaseState::End;
    if (begins(PreEndPhaseTurnsOverride, PreEndPhase)) return AiPhaseState::PreEnd;
    if (StartPhaseTurnsOverride >= 0 ? turnNumber <= StartPhaseTurnsOverride : allTiles - tilesLeft <= StartPhase) return AiPhaseState::Start;
    int span = allTiles - StartPhase - EndPhase - PreEndPhase;
    if (span < 0) throw InvalidOperation("The remaining tiles are 0 which is an invalid configuration");
    return tilesLeft < span / 2 ? AiPhaseState::MidLower : AiPhaseState::MidUpper;
}

const AiPhaseData& AiConfig::Of(AiPhaseState phase) const {
    static const AiPhaseData usual;
    return Phases.empty() ? usual : *Phases[std::min(size_t(phase), Phases.size() - 1)];
}

// In the file a phase says only what changes in it.
static Value WholePhases(const Value& phases) {
    Value::List all;
    Value::Map whole;
    if (phases.None()) return all;
    for (auto& phase : phases.As<Value::List>()) {
        for (auto& [name, value] : phase.As<Value::Map>()) whole.Set(name, value);
        all.push_back(whole);
    }
    return all;
}

AiTunings::AiTunings(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw IoError("Cannot read " + file.string());
    auto tree = ParseJson(AsChars(*text), true).As<Value::Map>();
    for (auto& [strength, config] : tree) {
        auto members = config.As<Value::Map>();
        members.Set("Phases", WholePhases(members.Get("Phases")));
        config = members;
    }
    _configs = FromJson<OrderedMap<Text, Ref<AiConfig>>>(Value(tree), true);
}

Ref<AiConfig> AiTunings::GetConfig(int, int, GameMode, std::optional<BotDifficultyKey> difficulty) {
    auto* config = _configs.Find(ToAiConfigKey(difficulty, "ai"));
    return config ? *config : Make<AiConfig>();
}

}
