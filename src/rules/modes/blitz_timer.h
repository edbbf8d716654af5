// Clocks as in chess: each player has so many seconds for the whole game. Only the dates of actions count, so that everybody
// who applies them reads the same clocks.
#pragma once
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

class BlitzTimerModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void Synchronize();  // one clock for each player who is there
    void StartTurn(int userId, DateTime at);
    void EndTurn(const ActionBase& action);
    int PlayerAfter(int userId) const;
    Ref<GameOverAction> RunOutOfTime(ActionBase& action, GameModuleProcessFlags flags) const;

    Ref<BlitzTimerDataParcel> _timer;
    Ref<GameRulesDataParcel> _rules;
};

}
