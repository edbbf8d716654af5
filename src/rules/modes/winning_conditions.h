// Games that end when a player reaches a goal: so many points, or a square on the finish line.
#pragma once
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ReachWinningConditionAction;

// The end that an action brings about, or null. These look at the first two players.
using GoalTest = Ref<ReachWinningConditionAction>(const DataParcels& parcels, const Ref<ActionBase>& action);
GoalTest ReachTargetScore, ReachFinishLine;

// For games with a single goal. Silent where the module below is in charge.
template <GoalTest Test>
class SingleGoalModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override { _parcels = parcels; }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    DataParcels _parcels;
};
using TargetScoreModule = SingleGoalModule<ReachTargetScore>;
using FinishLineModule = SingleGoalModule<ReachFinishLine>;

// For games with several. Once reached, a goal stays reached; the player who completes them wins.
class WinningConditionsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    DataParcels _parcels;
    Ref<WinningConditionsDataParcel> _conditions;
};

}
