// Games that end when a player reaches a goal: a target score, or a square on the finish line.
#pragma once
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ReachWinningConditionAction;

// Returns the end of the game if the action reaches the goal, otherwise null. Only the first two players can
// reach the target score.
using GoalTest = Ref<ReachWinningConditionAction>(const DataParcels& parcels, const Ref<ActionBase>& action);
GoalTest CheckTargetScore, ReachFinishLine;

// Ends games with a single goal. Does nothing in games with a WinningConditionsDataParcel: the module below
// handles these.
template <GoalTest Test>
class SingleGoalModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override { _parcels = parcels; }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    DataParcels _parcels;
};
using TargetScoreModule = SingleGoalModule<CheckTargetScore>;
using FinishLineModule = SingleGoalModule<ReachFinishLine>;

// Ends games with several goals. A goal stays reached. The player whose action fulfils the conditions wins.
class WinningConditionsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    DataParcels _parcels;
    Ref<WinningConditionsDataParcel> _conditions;
};

}
