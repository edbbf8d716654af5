// A series of prepared boards for one player: a play on each, and the scores add up.
#pragma once
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// ---- How hard its boards are for whom ----

struct PlayerSegmentScoreRange {
    static constexpr int Infinite = -1;  // as Max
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
    std::vector<GauntletDifficulty> DifficultyDistribution;  // one a board
};

struct GauntletDifficultyDistributionConfig {
    int NumberOfBoards = 0;
    std::vector<BoardsDifficultyDefinition> Difficulty;
    // all boards of the player's own rank
    static GauntletDifficultyDistributionConfig Default(int numberOfBoards);
};

// ---- The game ----

// Stands behind the classic rules.
class GauntletModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException when a board is needed and none is left.
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    const GauntletBoard& NextBoard();
    const GauntletBoard& NextExtraBoard();
    void Deal(const GauntletBoard& board);
    int* SwapLimit(int userId);  // null for a player without one

    Ref<GauntletDataParcel> _gauntlet;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;  // null in a game without them
};

}
