// What players earn by their scores, beside the game itself.
#pragma once
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct GameDetailDto;
struct ThresholdRewardAction;

// In a round that somebody plays alone. What stars have added themselves brings no further star.
int ScoreWithoutStars(const GameDetailDto& game);

// Stars for so many points, which bring a bonus when the game ends: one action for each player, one after the other.
class ThresholdRewardsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void Reward(ThresholdRewardAction& action) const;
    std::vector<Ref<ThresholdReward>> RewardsFor(int level, int earlierLevel) const;

    Ref<GameRulesDataParcel> _rules;
    Ref<ThresholdRewardsDataParcel> _rewards;
};

// Points of the day for each turn.
class DailyPointsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<DailyPointsDataParcel> _points;  // null in a game without them
};

}
