// What players earn with their scores, apart from winning the game.
#pragma once
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct GameDetailDto;
struct ThresholdRewardAction;

// The score of a round that one player plays alone, without the bonuses of stars: these don't count towards
// more stars.
int ScoreWithoutStars(const GameDetailDto& game);

// Players earn stars by reaching certain scores. When the game ends, the stars bring a bonus: the players get
// a ThresholdRewardAction, one after the other.
class ThresholdRewardsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void CalculateReward(ThresholdRewardAction& action) const;
    std::vector<Ref<ThresholdReward>> RewardsFor(int level, int earlierLevel) const;

    Ref<GameRulesDataParcel> _rules;
    Ref<ThresholdRewardsDataParcel> _rewards;
};

// Each turn earns the player daily points in proportion to its score.
class DailyPointsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<DailyPointsDataParcel> _points;  // null in games without daily points
};

}
