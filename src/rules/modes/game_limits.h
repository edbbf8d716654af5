// Limits of time and of turns, and games in which players can buy more of them. Only the dates of actions
// count, never the current time.
#pragma once
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ExtendGameAction;

// A deadline for the game or, if the timer is reset after each turn, for each turn. When the player on turn
// misses it, the player passes or loses, or the scores decide the game.
class TimeLimitGameModule : public BaseGameModule {
public:
    // The timer must start within this many milliseconds after the game.
    static constexpr int START_TIMER_MAX_OFFSET = 10000;

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    bool CanStartTimer(const ActionBase& action) const;
    void SetDeadline(const Ref<ActionBase>& timer);
    int PlayerOnTurn() const;
    int CountAutomaticPasses(
        int userId) const;  // how many of the player's latest turns were automatic passes
    Ref<ActionBase> EndByScore(ActionBase& action, GameModuleProcessFlags flags) const;

    Ref<TimeLimitDataParcel> _limit;
    Ref<GameRulesDataParcel> _rules;
};

// Ends the game after a number of turns, counted over all players.
class TurnLimitGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<TurnLimitDataParcel> _limit;
    Ref<GameRulesDataParcel> _rules;
};

// Marks express games. They also have a TurnLimitGameModule, which limits their turns.
class ExpressGameModule : public BaseGameModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>&, GameModuleProcessFlags) override { return nullptr; }
};

// ---- Games with extensions ----

// A game for which players can buy more time or turns. If it reaches a limit, the scores decide.
class ExtensibleGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;

protected:
    void ExtendTime(const ExtendGameAction& extension);

    Ref<TimeLimitDataParcel> TimeLimit;  // null in games without a time limit

private:
    Ref<GameRulesDataParcel> _rules;
};

// A round in an arena. Its timer starts with the game.
class SitNGoModule : public ExtensibleGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<SitNGoDataParcel> _arena;
};

// A game of a tournament.
class TournamentModule : public ExtensibleGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<TournamentDataParcel> _tournament;
};

}
