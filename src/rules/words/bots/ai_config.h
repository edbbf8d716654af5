// How the phase-based opponent is tuned. A game has five phases, each with its own chances of the ways to choose a move.
#pragma once
#include "base/record.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

enum class AiPhaseState : int32_t { Start = 0, MidUpper = 1, MidLower = 2, PreEnd = 3, End = 4 };
ENUM_NAMES(AiPhaseState, Start, MidUpper, MidLower, PreEnd, End)

// Chances are from 0 to 1. Scores are in multiples of the average score of the turn's moves.
struct AiPhaseData : Record {
    // Near which score it plays, and how far from it. With both bounds below 0 it plays the best move against the best reply.
    float ScoreBoundsLower = 0.5f, ScoreBoundsUpper = 0.5f;
    float ScoreShift = 0;
    bool UseMedian = false;  // the median is its aim, not the average
    float ChasePlayer = 0.5f;  // or what it trails by
    bool IgnoreChaseIfAhead = true;
    int SearchWidth = 5;  // how many moves it tries against the best reply

    Text DawgSuffix = "";  // the word list of its moves
    Text BingoDawgSuffix = "common";  // and of those that clear its rack
    float AttemptRackClear = 1;
    bool SkipRackClearToAttemptWin = false;

    float PremiumTileFavoring = 0;  // leaves few premium squares open
    float UseHighScoreTiles = 0;
    float WordLengthProbability = 0;
    // the share of moves kept: those that lay most tiles, or fewest when above 0
    float WordLengthDimension = -0.75f;

    // Against the other player's next move.
    float BlockRackEmpty = 1;
    float TryBlockMoves = 0;
    float ReduceHighestScores = 0;
    float GrantBingoProbability = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AiConfig : Record {
    // by AiPhaseState; the last one holds for those that are missing
    std::vector<Ref<AiPhaseData>> Phases;
    std::vector<BotStrategyType> EnabledStrategies;  // all when empty

    const AiPhaseData& Of(AiPhaseState phase) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Where the phases begin, by tiles drawn or left, or by turns where an override is 0 or more.
struct TilesRemainingPhases {
    int StartPhase = 21;
    int PreEndPhase = 9;
    int EndPhase = 0;
    int StartPhaseTurnsOverride = -1;
    int PreEndPhaseTurnsOverride = -1;
    int EndPhaseTurnsOverride = -1;

    // throws InvalidOperation for phases that overlap
    AiPhaseState Pick(int turnNumber, int allTiles, int tilesLeft) const;
};

class ICommonAiConfigService {
public:
    virtual ~ICommonAiConfigService() = default;
    virtual Ref<AiConfig> GetConfig(
        int userId, int botUserId, GameMode gameMode, std::optional<BotDifficultyKey> difficulty) = 0;
    virtual TilesRemainingPhases GetPhases(GameMode) = 0;
};

// The same for everybody: from a file that holds one for each strength, from a beginner's to a grandmaster's.
class AiTunings : public ICommonAiConfigService {
public:
    explicit AiTunings(const std::filesystem::path& file);  // throws IoError and FormatError
    Ref<AiConfig> GetConfig(
        int userId, int botUserId, GameMode gameMode, std::optional<BotDifficultyKey> difficulty) override;
    TilesRemainingPhases GetPhases(GameMode) override { return {}; }

private:
    OrderedMap<Text, Ref<AiConfig>> _configs;
};

}
