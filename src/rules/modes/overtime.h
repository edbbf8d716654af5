// The clocks of games between two players. Each player has a main time. A player who needs more pays with
// points for each minute of overtime, and loses when the overtime is used up, too.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct OverTimeLimitCurrentState;

class OverTimeGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

    int GetOverTimePenalty(int userId) const;  // 0 or less

private:
    // Null for players whose time isn't limited.
    Ref<OverTimeLimitCurrentState> StateOf(int userId) const;
    int OverTimeSeconds() const;
    int PenaltyFor(int secondsLeft) const;
    int SecondsUsed(const Ref<ActionBase>& action) const;
    int CurrentPlayer() const;
    int OpponentOf(int userId) const;
    bool IsClockRunning(const ActionBase& action) const;

    Ref<ActionBase> ChargeTime(const Ref<ActionBase>& action);
    Ref<ActionBase> EndOnTime(const ActionBase& action);
    void UpdateWinner(GameOverAction& gameOver) const;
    Ref<ActionBase> SettlePenalties(const Ref<ActionBase>& action);
    Ref<ActionBase> AddExtraPenalty(const GameOverAction& gameOver, DateTime date);

    Ref<ClassicLexaroDataParcel> _game;
    Ref<OverTimeDataParcel> _overtime;
    Ref<GameHeaderDataParcel> _header;
};

}
