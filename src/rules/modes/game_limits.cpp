#include "rules/modes/game_limits.h"

#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;
using Constants::UserConstants::IsRealUser;

template <class A>
static Ref<A> Last(const GameRulesDataParcel& rules) {
    for (auto action = rules.Actions.rbegin(); action != rules.Actions.rend(); ++action) {
        if (auto found = action->As<A>()) return found;
    }
    return nullptr;
}

static bool HasOneRealUser(const GameRulesDataParcel& rules) {
    return std::ranges::count_if(rules.Players, [](auto& player) { return IsRealUser(player->UserId); }) == 1;
}

// Returns the action that ends the game by a resignation. Its UserId is the winner's.
static Ref<ActionBase> ResignFor(
    const GameRulesDataParcel& rules, int loser, GameOverReason reason, DateTime at) {
    auto winner = std::ranges::find_if(rules.Players, [&](auto& player) { return player->UserId != loser; });
    auto resign = Make<ResignAction>();
    resign->UserId = winner == rules.Players.end() ? 0 : (*winner)->UserId;
    resign->Reason = reason;
    resign->TurnDate = at;
    return resign;
}

// ---- Time ----

void TimeLimitGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _limit = GetParcelOrFail<TimeLimitDataParcel>(parcels);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
}

int TimeLimitGameModule::AutomaticPasses(int userId) const {
    int passes = 0;
    for (auto action = _rules->Actions.rbegin(); action != _rules->Actions.rend(); ++action) {
        if ((*action)->UserId != userId || !action->Is<CompleteTurnActionBase>()) continue;
        if (!action->Is<AutoPassAction>()) break;
        ++passes;
    }
    return passes;
}

int TimeLimitGameModule::PlayerOnTurn() const {
    auto& players = _rules->Players;
    auto last = Last<CompleteTurnActionBase>(*_rules);
    // A single real user is always on turn.
    const bool isAlone = HasOneRealUser(*_rules);
    auto found = std::ranges::find_if(
        players, [&](auto& player) { return !last || isAlone || player->UserId != last->UserId; });
    return found == players.end() ? 0 : (*found)->UserId;
}

bool TimeLimitGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    if (IsAny<GameOverAction, GameListedAction, StartGameAction, ExtendGameAction, ResetTimerAction>(
            action)) {
        return true;
    }
    if (action.Is<AutoPassAction>() && AutomaticPasses(action->UserId) < _limit->PassOnExpireTurnLimit) {
        return true;
    }
    if (action.Is<StartTimerAction>()) return CanStartTimer(*action);
    const bool isTooLate = _limit->TimeLimit > 0 && _limit->LastTurnSubmission &&
        *_limit->LastTurnSubmission <= action->TurnDate;
    return _rules->IsGameOver() || !isTooLate;
}

bool TimeLimitGameModule::CanStartTimer(const ActionBase& action) const {
    auto start = Last<StartGameAction>(*_rules);
    double elapsed = start ? (action.TurnDate - start->TurnDate).TotalMilliseconds() : 0;
    if (start && elapsed < START_TIMER_MAX_OFFSET) return true;
    Log::Warn(start ? Concat("Attempting to submit StartTimerAction beyond buffer (", elapsed, ")")
                    : "Attempting to submit StartTimerAction without a StartGameAction");
    return false;
}

void TimeLimitGameModule::SetDeadline(const Ref<ActionBase>& timer) {
    if (_limit->TimeLimit == 0) throw CommonException(LexaroErrors::LexaroGame::NudgeOnNonTimedGame);
    if (timer.Is<StartTimerAction>() && _rules->TurnCount() > 0) {
        throw CommonException(LexaroErrors::LexaroGame::ActiveGameTimeNudge);
    }
    _limit->Expiration = timer->TurnDate.AddMilliseconds(_limit->TimeLimit);
}

Ref<ActionBase> TimeLimitGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (IsAny<StartGameAction, GameOverAction, EnterLexaroDuelAction, SwitchMetaViewAction, ExtendGameAction,
            AutoPassAction>(action)) {
        return nullptr;
    }
    if (IsAny<StartTimerAction, ResetTimerAction>(action)) {
        SetDeadline(action);
        return nullptr;
    }
    if (_limit->Expiration == DateTime::Min() || _limit->TimeLimit < 1 || _rules->IsGameOver()) {
        return nullptr;
    }

    const int onTurn = PlayerOnTurn();
    DateTime deadline = _limit->LastTurnSubmission.value_or(
        _limit->Expiration.AddMilliseconds(_limit->TimeLimitConfirmationBuffer));
    // No buffer is needed when the player on turn only looks at a list of games.
    if (action.Is<GameListedAction>() && action->UserId == onTurn) deadline = _limit->Expiration;
    if (deadline > action->TurnDate) return nullptr;

    // A turn that comes too late doesn't count.
    if (action.Is<CompleteTurnActionBase>()) action->StopPropagation = true;
    if (AutomaticPasses(onTurn) < _limit->PassOnExpireTurnLimit) {
        auto pass = Make<AutoPassAction>();
        pass->UserId = onTurn;
        pass->TurnDate = deadline;
        return pass;
    }
    if (_limit->StatusOnExpire == GameStatus::Resigned) {
        return ResignFor(*_rules, onTurn, GameOverReason::RAN_OUT_OF_TIME, action->TurnDate);
    }
    return EndOnScore(*action, flags);
}

Ref<ActionBase> TimeLimitGameModule::EndOnScore(ActionBase& action, Flags flags) const {
    auto end = [&](GameStatus status, int winner) {
        return EndGame(action, GameOverReason::RAN_OUT_OF_TIME, status, winner, action.TurnDate, flags);
    };
    auto& players = _rules->Players;
    const int first = players.at(0)->UserId;
    if (players.size() < 2 || HasOneRealUser(*_rules)) return end(GameStatus::Won, first);
    const int second = players[1]->UserId;
    const int firstScore = _rules->TotalScore(first);
    const int secondScore = _rules->TotalScore(second);
    if (firstScore == secondScore) return end(GameStatus::Tied, 0);
    return end(GameStatus::Won, secondScore > firstScore && IsRealUser(second) ? second : first);
}

// ---- Turns ----

void TurnLimitGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _limit = GetParcelOrFail<TurnLimitDataParcel>(parcels);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
}

bool TurnLimitGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    return !action.Is<CompleteTurnActionBase>() || _limit->TurnLimit < 1 ||
        _rules->TurnCount() < _limit->TurnLimit;
}

Ref<ActionBase> TurnLimitGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (action.Is<GameOverAction>() || _limit->TurnLimit < 1) return nullptr;
    if (auto extension = action.As<ExtendGameAction>()) _limit->TurnLimit += extension->TurnsAdded;
    const bool isTurn = action.Is<CompleteTurnActionBase>();
    // In a duel, this action follows each turn. After the last turn, a GameOverAction is already on its way.
    if (action.Is<ResetTimerAction>()) return nullptr;
    // TurnCount doesn't include the current turn yet.
    const bool isLimitReached = _rules->TurnCount() + isTurn == _limit->TurnLimit;
    if (action.Is<SwitchMetaViewAction>() || !isLimitReached || _rules->IsGameOver()) return nullptr;

    if (_limit->StatusOnExpire == GameStatus::Resigned) {
        return ResignFor(*_rules, action->UserId, GameOverReason::RAN_OUT_OF_TURNS, action->TurnDate);
    }
    auto end = [&](GameStatus status, int winner) {
        return EndGame(*action, GameOverReason::RAN_OUT_OF_TURNS, status, winner, action->TurnDate, flags);
    };
    auto& players = _rules->Players;
    const int first = players.at(0)->UserId;
    if (players.size() == 1) return end(GameStatus::Won, first);
    const int second = players[1]->UserId;
    int firstScore = _rules->TotalScore(first);
    int secondScore = _rules->TotalScore(second);
    if (isTurn) {
        int& score = action->UserId == first ? firstScore : secondScore;
        score += std::max(0, action->Score());
    }
    if (!IsRealUser(second)) return end(GameStatus::Won, first);
    if (firstScore == secondScore) return end(GameStatus::Tied, 0);
    return end(GameStatus::Won, secondScore > firstScore ? second : first);
}

// ---- More time ----

void ExtensibleGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    TimeLimit = GetParcel<TimeLimitDataParcel>(parcels);
    if (TimeLimit) TimeLimit->StatusOnExpire = GameStatus::Won;
    if (auto turns = GetParcel<TurnLimitDataParcel>(parcels)) turns->StatusOnExpire = GameStatus::Won;
}

// The player also gets back the time since the last turn or, if the deadline has passed, since the deadline.
void ExtensibleGameModule::Extend(const ExtendGameAction& extension) {
    if (!TimeLimit) return;
    DateTime from = TimeLimit->Expiration;
    DateTime start = extension.TurnDate;
    if (auto last = Last<CompleteTurnActionBase>(*_rules);
        last && extension.TurnDate < TimeLimit->Expiration) {
        from = last->TurnDate;
    }
    for (auto& action : _rules->Actions) {
        if (IsAny<StartGameAction, StartTimerAction>(action)) start = action->TurnDate;
    }
    TimeLimit->TimeLimit += extension.TimeAdded + int((extension.TurnDate - from).TotalMilliseconds());
    TimeLimit->Expiration = start.AddMilliseconds(TimeLimit->TimeLimit);
}

void SitNGoModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    ExtensibleGameModule::Init(parcels, parameters);
    _arena = GetParcelOrFail<SitNGoDataParcel>(parcels);
}

bool SitNGoModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    auto extension = action.As<ExtendGameAction>();
    if (!extension) return true;
    const char* refusal = nullptr;
    if (_arena->ExtensionsRemaining < 1) {
        refusal = "attempting to extend when no extensions remaining";
    } else if (extension->TimeAdded > 0 && !TimeLimit) {
        refusal = "attempting to extend when no timeLimitData";
    }
    if (refusal) Log::Error(refusal);
    return !refusal;
}

Ref<ActionBase> SitNGoModule::ProcessAction(const Ref<ActionBase>& action, Flags) {
    if (auto extension = action.As<ExtendGameAction>()) {
        --_arena->ExtensionsRemaining;
        Extend(*extension);
    }
    if (!action.Is<StartGameAction>()) return nullptr;
    auto timer = Make<StartTimerAction>();
    timer->UserId = action->UserId;
    timer->TurnDate = action->TurnDate;
    return timer;
}

void TournamentModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    ExtensibleGameModule::Init(parcels, parameters);
    _tournament = GetParcelOrFail<TournamentDataParcel>(parcels);
}

bool TournamentModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    return !action.Is<ExtendGameAction>() || _tournament->ExtensionsRemaining > 0;
}

Ref<ActionBase> TournamentModule::ProcessAction(const Ref<ActionBase>& action, Flags) {
    if (auto extension = action.As<ExtendGameAction>()) {
        --_tournament->ExtensionsRemaining;
        Extend(*extension);
    }
    return nullptr;
}

}
