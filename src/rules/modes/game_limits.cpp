/*
 * Enforces limits by comparing the dates of actions with data in shared parcels. BeforeAction()
 * refuses actions that come too late or exceed a limit, and ProcessAction() may return a
 * follow-up: a timer, an automatic pass or the end of the game. No clock runs here, so an expired
 * deadline takes effect only when another action arrives. The modules work together through the
 * parcels: an extension changes the same TimeLimitDataParcel that TimeLimitGameModule reads.
 */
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

// Searches from the newest action back. A may be a base class: CompleteTurnActionBase finds the
// latest turn of any kind. Returns null if nothing matches.
template <class A>
static Ref<A> LastAction(const GameRulesDataParcel& rules) {
    for (auto action = rules.Actions.rbegin(); action != rules.Actions.rend(); ++action) {
        if (auto found = action->As<A>()) return found;
    }
    return nullptr;
}

static bool HasOneRealUser(const GameRulesDataParcel& rules) {
    return std::ranges::count_if(rules.Players, [](auto& player) { return IsRealUser(player->UserId); }) == 1;
}

// Returns the action that ends the game by a resignation. Its UserId is the winner's.
static Ref<ActionBase> MakeResignation(
    const GameRulesDataParcel& rules, int loserId, GameOverReason reason, DateTime date) {
    auto winner =
        std::ranges::find_if(rules.Players, [&](auto& player) { return player->UserId != loserId; });
    auto resign = Make<ResignAction>();
    // In a game with a single player nobody else can win, so the winner's id is 0.
    resign->UserId = winner == rules.Players.end() ? 0 : (*winner)->UserId;
    resign->Reason = reason;
    resign->TurnDate = date;
    return resign;
}

// ---- Time ----

void TimeLimitGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _limit = GetParcelOrFail<TimeLimitDataParcel>(parcels);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
}

// Walks back through the player's own turns and stops at the first that wasn't automatic. Turns of
// others and actions that aren't turns don't break the series: if 11 plays, then passes
// automatically twice while 22 plays in between, the result is 2. Any ordinary turn by 11 sets it
// back to 0.
int TimeLimitGameModule::CountAutomaticPasses(int userId) const {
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
    // Takes the first player who didn't make the latest turn, which finds the opponent in a game
    // of two. Before the first turn, it is the first player in the list.
    auto lastTurn = LastAction<CompleteTurnActionBase>(*_rules);
    // A single real user is always on turn.
    const bool isAlone = HasOneRealUser(*_rules);
    auto found = std::ranges::find_if(
        players, [&](auto& player) { return !lastTurn || isAlone || player->UserId != lastTurn->UserId; });
    return found == players.end() ? 0 : (*found)->UserId;
}

bool TimeLimitGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    if (IsAny<GameOverAction, GameListedAction, StartGameAction, ExtendGameAction, ResetTimerAction>(
            action)) {
        return true;
    }
    // An automatic pass beyond the allowed number isn't refused at once but goes through the check
    // of the date below.
    if (action.Is<AutoPassAction>() && CountAutomaticPasses(action->UserId) < _limit->PassOnExpireTurnLimit) {
        return true;
    }
    if (action.Is<StartTimerAction>()) return CanStartTimer(*action);
    // A turn dated exactly at LastTurnSubmission is already too late. Once the game is over,
    // lateness no longer matters and the action is let through.
    const bool isTooLate = _limit->TimeLimit > 0 && _limit->LastTurnSubmission &&
        *_limit->LastTurnSubmission <= action->TurnDate;
    return _rules->IsGameOver() || !isTooLate;
}

bool TimeLimitGameModule::CanStartTimer(const ActionBase& action) const {
    auto start = LastAction<StartGameAction>(*_rules);
    double elapsedMilliseconds = start ? (action.TurnDate - start->TurnDate).TotalMilliseconds() : 0;
    // The limit itself is excluded: a timer 9.9 seconds after the start is accepted, one after
    // exactly 10 seconds is refused.
    if (start && elapsedMilliseconds < START_TIMER_MAX_OFFSET) return true;
    Log::Warn(start
            ? Concat("Attempting to submit StartTimerAction beyond buffer (", elapsedMilliseconds, ")")
            : "Attempting to submit StartTimerAction without a StartGameAction");
    return false;
}

void TimeLimitGameModule::SetDeadline(const Ref<ActionBase>& timer) {
    if (_limit->TimeLimit == 0) throw CommonException(LexaroErrors::LexaroGame::NudgeOnNonTimedGame);
    // Only a StartTimerAction is bound to the time before the first turn. A ResetTimerAction may
    // move the deadline at any point, as duels do after a turn.
    if (timer.Is<StartTimerAction>() && _rules->TurnCount() > 0) {
        throw CommonException(LexaroErrors::LexaroGame::ActiveGameTimeNudge);
    }
    _limit->Expiration = timer->TurnDate.AddMilliseconds(_limit->TimeLimit);
}

Ref<ActionBase> TimeLimitGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    // AutoPassAction must be in this list. It is dated at the deadline, which counts as expired
    // below, so processing it could produce another pass right away. ExtendGameAction is left out
    // because the extensible modules move the deadline themselves.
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

    const int playerOnTurn = PlayerOnTurn();
    // A fixed LastTurnSubmission takes precedence over the buffer. Otherwise, with an expiration
    // at 60 seconds and a buffer of 1 second, an action at 60.6 seconds is still in time and one
    // at 61.2 seconds is late.
    DateTime deadline = _limit->LastTurnSubmission.value_or(
        _limit->Expiration.AddMilliseconds(_limit->TimeLimitConfirmationBuffer));
    // No buffer is needed when the player on turn only looks at a list of games.
    if (action.Is<GameListedAction>() && action->UserId == playerOnTurn) deadline = _limit->Expiration;
    if (deadline > action->TurnDate) return nullptr;

    // A turn that comes too late doesn't count.
    if (action.Is<CompleteTurnActionBase>()) action->StopPropagation = true;
    // The pass belongs to the player on turn, whoever sent the late action, and is dated at the
    // deadline rather than at the arrival. With a limit of 1, the first expiry gives a pass; a
    // second one in a row ends the game.
    if (CountAutomaticPasses(playerOnTurn) < _limit->PassOnExpireTurnLimit) {
        auto pass = Make<AutoPassAction>();
        pass->UserId = playerOnTurn;
        pass->TurnDate = deadline;
        return pass;
    }
    if (_limit->StatusOnExpire == GameStatus::Resigned) {
        return MakeResignation(*_rules, playerOnTurn, GameOverReason::RAN_OUT_OF_TIME, action->TurnDate);
    }
    return EndByScore(*action, flags);
}

Ref<ActionBase> TimeLimitGameModule::EndByScore(ActionBase& action, Flags flags) const {
    auto endGame = [&](GameStatus status, int winner) {
        return EndGame(action, GameOverReason::RAN_OUT_OF_TIME, status, winner, action.TurnDate, flags);
    };
    auto& players = _rules->Players;
    const int firstId = players.at(0)->UserId;
    // The score doesn't matter here: a single real user wins even when 5 points behind. A tie
    // below is reported with 0 as the winner.
    if (players.size() < 2 || HasOneRealUser(*_rules)) return endGame(GameStatus::Won, firstId);
    const int secondId = players[1]->UserId;
    const int firstScore = _rules->TotalScore(firstId);
    const int secondScore = _rules->TotalScore(secondId);
    if (firstScore == secondScore) return endGame(GameStatus::Tied, 0);
    return endGame(GameStatus::Won, secondScore > firstScore && IsRealUser(secondId) ? secondId : firstId);
}

// ---- Turns ----

void TurnLimitGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _limit = GetParcelOrFail<TurnLimitDataParcel>(parcels);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
}

bool TurnLimitGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    // A TurnLimit below 1 means that turns aren't limited. With a limit of 3, the third turn is
    // accepted because TurnCount() is still 2, and a fourth is refused.
    return !action.Is<CompleteTurnActionBase>() || _limit->TurnLimit < 1 ||
        _rules->TurnCount() < _limit->TurnLimit;
}

Ref<ActionBase> TurnLimitGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (action.Is<GameOverAction>() || _limit->TurnLimit < 1) return nullptr;
    // Must come before the comparison with the limit, so that the added turns count at once. If a
    // limit of 2 is extended by 1, the game goes on after the second turn and ends with the third.
    if (auto extension = action.As<ExtendGameAction>()) _limit->TurnLimit += extension->TurnsAdded;
    const bool isTurn = action.Is<CompleteTurnActionBase>();
    // In a duel, this action follows each turn. After the last turn, a GameOverAction is already on its way.
    if (action.Is<ResetTimerAction>()) return nullptr;
    // TurnCount doesn't include the current turn yet.
    const bool isLimitReached = _rules->TurnCount() + isTurn == _limit->TurnLimit;
    if (action.Is<SwitchMetaViewAction>() || !isLimitReached || _rules->IsGameOver()) return nullptr;

    // The player whose action reached the limit is the one who loses.
    if (_limit->StatusOnExpire == GameStatus::Resigned) {
        return MakeResignation(*_rules, action->UserId, GameOverReason::RAN_OUT_OF_TURNS, action->TurnDate);
    }
    auto endGame = [&](GameStatus status, int winner) {
        return EndGame(*action, GameOverReason::RAN_OUT_OF_TURNS, status, winner, action->TurnDate, flags);
    };
    auto& players = _rules->Players;
    const int firstId = players.at(0)->UserId;
    if (players.size() == 1) return endGame(GameStatus::Won, firstId);
    const int secondId = players[1]->UserId;
    int firstScore = _rules->TotalScore(firstId);
    int secondScore = _rules->TotalScore(secondId);
    if (isTurn) {
        // TotalScore() lacks the points of the turn in progress, so they are added to the local
        // copy of that player's score. Without this, a word that decides a game at 0:0 on the last
        // turn would end in a tie. A negative score counts as 0.
        int& score = action->UserId == firstId ? firstScore : secondScore;
        score += std::max(0, action->Score());
    }
    // Against an opponent who isn't a real user, the first player wins whatever the scores are.
    if (!IsRealUser(secondId)) return endGame(GameStatus::Won, firstId);
    if (firstScore == secondScore) return endGame(GameStatus::Tied, 0);
    return endGame(GameStatus::Won, secondScore > firstScore ? secondId : firstId);
}

// ---- More time ----

void ExtensibleGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    TimeLimit = GetParcel<TimeLimitDataParcel>(parcels);
    // The limit modules end a game by resignation if this is Resigned. Setting Won makes them
    // compare scores instead. They read the value only when a limit is reached, so the order in
    // which modules are initialized doesn't matter.
    if (TimeLimit) TimeLimit->StatusOnExpire = GameStatus::Won;
    if (auto turns = GetParcel<TurnLimitDataParcel>(parcels)) turns->StatusOnExpire = GameStatus::Won;
}

// The player also gets back the time since the last turn or, if the deadline has passed, since the deadline.
void ExtensibleGameModule::ExtendTime(const ExtendGameAction& extension) {
    if (!TimeLimit) return;
    // With a limit of 10 minutes, a turn at 3 and one minute bought at 4, the limit becomes 10 + 1
    // + (4 - 3) = 12. If the minute is bought at 15, after the deadline, the limit becomes 10 + 1
    // + (15 - 10) = 16.
    DateTime refundStart = TimeLimit->Expiration;
    DateTime timerStart = extension.TurnDate;
    if (auto lastTurn = LastAction<CompleteTurnActionBase>(*_rules);
        lastTurn && extension.TurnDate < TimeLimit->Expiration) {
        refundStart = lastTurn->TurnDate;
    }
    // The loop runs to the end on purpose: the latest start counts, so a StartTimerAction replaces
    // the StartGameAction before it. Without either, the time runs from the extension.
    for (auto& action : _rules->Actions) {
        if (IsAny<StartGameAction, StartTimerAction>(action)) timerStart = action->TurnDate;
    }
    // The limit has to be updated first, because the new deadline is the start of the timer plus
    // the whole new limit, not the old deadline plus the added time.
    TimeLimit->TimeLimit += extension.TimeAdded + int((extension.TurnDate - refundStart).TotalMilliseconds());
    TimeLimit->Expiration = timerStart.AddMilliseconds(TimeLimit->TimeLimit);
}

void SitNGoModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    ExtensibleGameModule::Init(parcels, parameters);
    _arena = GetParcelOrFail<SitNGoDataParcel>(parcels);
}

bool SitNGoModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    auto extension = action.As<ExtendGameAction>();
    if (!extension) return true;
    const char* refusal = nullptr;
    // Extensions that add only turns need no time limit, so a missing one is a reason to refuse
    // only if TimeAdded is positive.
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
        ExtendTime(*extension);
    }
    if (!action.Is<StartGameAction>()) return nullptr;
    // The timer has the same date as the start of the game, so no time has elapsed when
    // CanStartTimer() checks it. A limit of 10 minutes then expires 10 minutes after the start.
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
        // Each accepted extension uses up one, even if ExtendTime() has nothing to do because the
        // game has no time limit. Added turns are handled by TurnLimitGameModule.
        --_tournament->ExtensionsRemaining;
        ExtendTime(*extension);
    }
    return nullptr;
}

}
