// The rules of the gauntlet: a player gets a series of prepared boards and plays one word on each.
#pragma once
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// ---- Difficulty of the boards ----

// The average word scores that put a player into a segment.
struct PlayerSegmentScoreRange {
    static constexpr int Infinite = -1;  // for Max: no upper limit
    GauntletPlayerSegment PlayerSegment;
    int Min, Max;
    bool Contains(int value) const { return value >= Min && (value <= Max || Max == Infinite); }
};

struct GauntletSegmentScoreConfig {
    std::vector<PlayerSegmentScoreRange> SegmentAverageWordScoreRange;
    static GauntletSegmentScoreConfig Default();
};

struct BoardsDifficultyDefinition {
    GauntletPlayerSegment PlayerSegment;
    std::vector<GauntletDifficulty> DifficultyDistribution;  // one per board
};

struct GauntletDifficultyDistributionConfig {
    int NumberOfBoards = 0;
    std::vector<BoardsDifficultyDefinition> Difficulty;
    // All boards have the difficulty of the player's segment.
    static GauntletDifficultyDistributionConfig Default(int numberOfBoards);
};

// ---- The game ----

// Must come after the module of the classic rules, because it replaces the board after each play.
class GauntletModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException if another board is needed and none is left.
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    const GauntletBoard& DrawNextBoard();
    const GauntletBoard& DrawExtraBoard();
    void DealBoard(const GauntletBoard& board);
    int* FindSwapLimit(int userId);  // how often the player may swap tiles in a turn; null without a limit

    Ref<GauntletDataParcel> _gauntlet;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;  // null in games without boosts
};

}
