// Games that end after some time or after so many turns, and extensions of them. Only the dates of actions count.
#pragma once
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ExtendGameAction;

// A deadline for each turn. Who misses it passes, resigns, or has the game decided by the scores.
class TimeLimitGameModule : public BaseGameModule {
public:
    static constexpr int START_TIMER_MAX_OFFSET = 10000;  // milliseconds after the game's start

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    bool CanStartTimer(const ActionBase& action) const;
    void SetDeadline(const Ref<ActionBase>& timer);
    int PlayerOnTurn() const;
    int AutomaticPasses(int userId) const;  // in a row
    Ref<ActionBase> EndOnScore(ActionBase& action, GameModuleProcessFlags flags) const;

    Ref<TimeLimitDataParcel> _limit;
    Ref<GameRulesDataParcel> _rules;
};

class TurnLimitGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<TurnLimitDataParcel> _limit;
    Ref<GameRulesDataParcel> _rules;
};

// Marks express games; their limit is that of turns.
class ExpressGameModule : public BaseGameModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>&, GameModuleProcessFlags) override { return nullptr; }
};

// ---- Games of which players may buy more time. They end on score, never by a resignation. ----

class ExtensibleGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;

protected:
    void Extend(const ExtendGameAction& extension);

    Ref<TimeLimitDataParcel> TimeLimit;  // null in a game without one

private:
    Ref<GameRulesDataParcel> _rules;
};

class SitNGoModule : public ExtensibleGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<SitNGoDataParcel> _arena;
};

class TournamentModule : public ExtensibleGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<TournamentDataParcel> _tournament;
};

}
