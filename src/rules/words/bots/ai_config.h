// The settings of the phase-based computer player. A game has five phases. In each phase, other settings
// decide how a move is chosen.
#pragma once
#include "base/record.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

enum class AiPhaseState : int32_t { Start = 0, MidUpper = 1, MidLower = 2, PreEnd = 3, End = 4 };
ENUM_NAMES(AiPhaseState, Start, MidUpper, MidLower, PreEnd, End)

// The settings of one phase. Probabilities are from 0 to 1.
struct AiPhaseData : Record {
    // A move is chosen whose score is near a target. The bounds tell how far below and above the target it
    // may be, as multiples of the average score of all moves in this turn. If both bounds are below 0, the
    // choice is the best move against the best reply.
    float ScoreBoundsLower = 0.5f, ScoreBoundsUpper = 0.5f;
    float ScoreShift = 0;  // added to the target, also as a multiple of the average score
    bool UseMedian = false;  // whether the target is the median score instead of the average
    float ChasePlayer = 0.5f;  // the probability that the target is the player's lead instead
    bool IgnoreChaseIfAhead = true;
    int SearchWidth = 5;  // how many moves are tried against the best reply

    Text DawgSuffix = "";  // the word list for moves
    Text BingoDawgSuffix = "common";  // the word list for moves that clear the rack
    float AttemptRackClear = 1;
    bool SkipRackClearToAttemptWin = false;

    // The probability that as few premium squares as possible stay open.
    float PremiumTileFavoring = 0;
    float UseHighScoreTiles = 0;
    float WordLengthProbability = 0;
    // The share of moves that are kept. Above 0, these are the moves that lay the fewest tiles. Below 0,
    // they are those that lay the most tiles.
    float WordLengthDimension = -0.75f;

    // Probabilities that a strategy looks at the player's next move.
    float BlockRackEmpty = 1;
    float TryBlockMoves = 0;
    float ReduceHighestScores = 0;
    float GrantBingoProbability = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AiConfig : Record {
    // By AiPhaseState. The last entry also serves phases that are missing.
    std::vector<Ref<AiPhaseData>> Phases;
    std::vector<BotStrategyType> EnabledStrategies;  // empty: all

    const AiPhaseData& SettingsOf(AiPhaseState phase) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Decides in which phase a game is, by the number of tiles. If an override is 0 or more, the number of turns
// decides instead.
struct TilesRemainingPhases {
    int StartPhase = 21;  // this phase ends when more tiles than this have been drawn
    int PreEndPhase = 9;  // this phase begins when only this many tiles are left in the bag
    int EndPhase = 0;  // the same for the last phase
    int StartPhaseTurnsOverride = -1;
    int PreEndPhaseTurnsOverride = -1;
    int EndPhaseTurnsOverride = -1;

    // Throws InvalidOperation if the phases overlap.
    AiPhaseState PhaseAt(int turnNumber, int allTiles, int tilesLeft) const;
};

class ICommonAiConfigService {
public:
    virtual ~ICommonAiConfigService() = default;
    virtual Ref<AiConfig> GetConfig(
        int userId, int botUserId, GameMode gameMode, std::optional<BotDifficultyKey> difficulty) = 0;
    virtual TilesRemainingPhases GetPhases(GameMode) = 0;
};

// Reads the settings for each strength, from beginner to grandmaster, from a file. They are the same for all
// players.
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
