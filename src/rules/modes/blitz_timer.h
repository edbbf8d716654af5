// The clocks of blitz games. As in chess, each player has some seconds for the whole game. The clocks only
// depend on the dates of the actions, so client and server calculate the same times.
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
    void SynchronizeClocks();  // adds missing clocks, and removes those of players who aren't in the game
    void StartTurn(int userId, DateTime date);
    void EndTurn(const ActionBase& action);
    int NextPlayerId(int userId) const;
    Ref<GameOverAction> EndOnTime(ActionBase& action, GameModuleProcessFlags flags) const;

    Ref<BlitzTimerDataParcel> _timer;
    Ref<GameRulesDataParcel> _rules;
};

}
