#include "rules/words/bots/ai_config.h"

namespace Lexaro {

AiPhaseState TilesRemainingPhases::Pick(int turnNumber, int allTiles, int tilesLeft) const {
    auto begins = [&](int turns, int tiles) { return turns >= 0 ? turnNumber >= turns : tilesLeft <= tiles; };
    if (begins(EndPhaseTurnsOverride, EndPhase)) return AiPhaseState::End;
    if (begins(PreEndPhaseTurnsOverride, PreEndPhase)) return AiPhaseState::PreEnd;
    if (StartPhaseTurnsOverride >= 0 ? turnNumber <= StartPhaseTurnsOverride : allTiles - tilesLeft <= StartPhase) return AiPhaseState::Start;
    int span = allTiles - StartPhase - EndPhase - PreEndPhase;
    if (span < 0) throw InvalidOperation("The remaining tiles are 0 which is an invalid configuration");
    return tilesLeft < span / 2 ? AiPhaseState::MidLower : AiPhaseState::MidUpper;
}

AiConfig ICommonAiConfigService::GetConfig(int, int, GameMode, std::optional<BotDifficultyKey> difficulty) {
    AiPhaseData data;
    switch (difficulty.value_or(BotDifficultyKey::DEFAULT)) {
        case BotDifficultyKey::BEGINNER:
            data.ScoreShift = -0.5f;
            data.DawgSuffix = "common";
            data.AttemptRackClear = data.BlockRackEmpty = 0;
            break;
        case BotDifficultyKey::EASY:
            data.DawgSuffix = "common";
            data.AttemptRackClear = data.BlockRackEmpty = 0.2f;
            break;
        case BotDifficultyKey::HARD:
            data.ScoreShift = 1;
            break;
        case BotDifficultyKey::MASTER:
            data.ScoreShift = 2;
            data.BingoDawgSuffix = "";
            break;
        case BotDifficultyKey::GRANDMASTER:
            data.ScoreBoundsLower = data.ScoreBoundsUpper = -1;
            data.BingoDawgSuffix = "";
            data.SearchWidth = 8;
            break;
        default: break;
    }
    AiConfig config;
    config.Phases.fill(data);
    return config;
}

}
