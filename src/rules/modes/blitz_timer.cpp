/*
 * Gives each player a clock for the whole game and ends the game when one runs out. ProcessAction
 * sees an action first: it lets it pass, starts the clock or, if the action comes too late, ends
 * the game. AfterAction then charges a turn that was in time and starts the next one. Both share
 * the timer parcel: CurrentTurnExpiration is the moment when the running turn ends, and
 * UserTimeLeft is only reduced at the end of a turn. Time comes from the dates of the actions, not
 * from the system clock.
 */
#include "rules/modes/blitz_timer.h"

#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/log.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

void BlitzTimerModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _timer = GetParcelOrFail<BlitzTimerDataParcel>(parcels);
    _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    SynchronizeClocks();
}

void BlitzTimerModule::SynchronizeClocks() {
    auto& clocks = _timer->UserTimeLeft;
    // Loops over the keys, not over the map itself, because entries are removed on the way.
    for (int userId : clocks.Keys()) {
        if (std::ranges::none_of(_rules->Players, [&](auto& player) { return player->UserId == userId; })) {
            clocks.Remove(userId);
        }
    }
    // A clock that exists keeps its value, so this can run at each turn without giving anybody new
    // time.
    for (auto& player : _rules->Players) clocks.TryAdd(player->UserId, _timer->TimeLimitSeconds);
}

// With players 11 and 22, 11 is followed by 22, and 22 by 11. A user who isn't in the list is
// followed by the first player. The list mustn't be empty.
int BlitzTimerModule::NextPlayerId(int userId) const {
    auto& players = _rules->Players;
    auto current = std::ranges::find(players, userId, [](auto& player) { return player->UserId; });
    const bool isLast = current == players.end() || current + 1 == players.end();
    return isLast ? players.at(0)->UserId : current[1]->UserId;
}

Ref<ActionBase> BlitzTimerModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    bool takesNoTime = action.Is<EnterLexaroDuelAction>() || action.Is<StartGameAction>() ||
        action.Is<SwitchMetaViewAction>() || action.Is<ExtendGameAction>();
    if (HasFlag(flags, Flags::Simulate) || takesNoTime) return nullptr;
    if (action.Is<StartTimerAction>() || action.Is<ResetTimerAction>()) {
        // Resetting doesn't refill the clock. It only calculates a new expiration from the time
        // that is left.
        StartTurn(action->UserId, action->TurnDate);
        return nullptr;
    }
    // No expiration means that no clock is running. An action dated exactly at the expiration is
    // already too late.
    if (!_timer->CurrentTurnExpiration || action->TurnDate < *_timer->CurrentTurnExpiration) return nullptr;
    if (action.Is<GameOverAction>()) return nullptr;
    // The time has run out. A turn that comes too late isn't played.
    action->StopPropagation = action.Is<CompleteTurnActionBase>();
    // Must come before EndOnTime, which looks for a player with time left. Until the late turn is
    // charged, the loser's clock still looks full enough to win.
    EndTurn(*action);
    return EndOnTime(*action, flags);
}

// Changes the clocks only after all modules have accepted the action. A turn that the rules refuse takes no
// time.
void BlitzTimerModule::AfterAction(const Ref<ActionBase>& action, Flags flags) {
    // A late turn has already been charged in ProcessAction and mustn't be charged twice.
    const bool hasTimeLeft =
        _timer->CurrentTurnExpiration && *_timer->CurrentTurnExpiration > action->TurnDate;
    if (HasFlag(flags, Flags::Simulate) || !hasTimeLeft) return;
    const bool isTurn = action.Is<CompleteTurnActionBase>();
    if (isTurn || action.Is<GameOverAction>()) EndTurn(*action);
    // A single player is followed by himself, and the expiration can stay: with 60 seconds, a turn
    // that ends after 20 leaves 40, and 20 + 40 is the same moment.
    if (int nextPlayerId = NextPlayerId(action->UserId); isTurn && nextPlayerId != action->UserId) {
        StartTurn(nextPlayerId, action->TurnDate);
    }
}

void BlitzTimerModule::StartTurn(int userId, DateTime date) {
    SynchronizeClocks();
    auto timerStart = std::ranges::find_if(
        _rules->Actions, [](auto& earlier) { return earlier.template Is<StartTimerAction>(); });
    // The time before the timer was started doesn't count.
    if (timerStart != _rules->Actions.end()) date = std::max(date, (*timerStart)->TurnDate);
    _timer->CurrentTurnExpiration = date.AddSeconds(_timer->UserTimeLeft.Get(userId));
}

// Subtracts the time since the previous turn, or since the start of the timer, from the clock of the player
// whose turn it was.
void BlitzTimerModule::EndTurn(const ActionBase& action) {
    Ref<ActionBase> lastTurn, timerStart;
    // Finds the latest turn or game start that isn't later than this action. The action itself may
    // already be in the list and is skipped. Of two with the same date, the one stored later
    // counts.
    for (auto& earlier : _rules->Actions) {
        if (!timerStart && earlier.Is<StartTimerAction>()) timerStart = earlier;
        if (earlier.Get() == &action) continue;
        if (!earlier.Is<CompleteTurnActionBase>() && !earlier.Is<StartGameAction>()) continue;
        if (earlier->TurnDate <= action.TurnDate && (!lastTurn || earlier->TurnDate >= lastTurn->TurnDate)) {
            lastTurn = earlier;
        }
    }
    if (!lastTurn) {
        Log::Warn(Concat("Player ", action.UserId,
            " completed a Blitz turn before the game was started; not updating timer"));
        return;
    }
    DateTime turnStart = timerStart ? std::max(timerStart->TurnDate, lastTurn->TurnDate) : lastTurn->TurnDate;
    SynchronizeClocks();
    // The player is derived from the previous turn and not from the action, which somebody else
    // may have sent, such as a game over.
    const int playerOnTurn =
        lastTurn.Is<StartGameAction>() ? lastTurn->UserId : NextPlayerId(lastTurn->UserId);
    // The action may be older than the start of the timer.
    _timer->UserTimeLeft[playerOnTurn] -= std::max((action.TurnDate - turnStart).TotalSeconds(), 0.);
}

Ref<GameOverAction> BlitzTimerModule::EndOnTime(ActionBase& action, Flags flags) const {
    auto endGame = [&](GameStatus status, int winner) {
        return EndGame(action, GameOverReason::RAN_OUT_OF_TIME, status, winner, action.TurnDate, flags);
    };
    const auto realUserCount = std::ranges::count_if(
        _rules->Players, [](auto& player) { return Constants::UserConstants::IsRealUser(player->UserId); });
    if (realUserCount < 2) return endGame(GameStatus::Lost, _rules->Players.at(0)->UserId);
    for (auto& [userId, secondsLeft] : _timer->UserTimeLeft) {
        // Because of rounding, the clock that has run out may still contain up to a millisecond.
        if (secondsLeft > 0.001) return endGame(GameStatus::Won, userId);
    }
    return endGame(GameStatus::Won, 0);
}

}
