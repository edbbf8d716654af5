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
    Synchronize();
}

void BlitzTimerModule::Synchronize() {
    auto& clocks = _timer->UserTimeLeft;
    for (int userId : clocks.Keys()) {
        if (std::ranges::none_of(_rules->Players, [&](auto& player) { return player->UserId == userId; })) {
            clocks.Remove(userId);
        }
    }
    for (auto& player : _rules->Players) clocks.TryAdd(player->UserId, _timer->TimeLimitSeconds);
}

int BlitzTimerModule::PlayerAfter(int userId) const {
    auto& players = _rules->Players;
    auto own = std::ranges::find(players, userId, [](auto& player) { return player->UserId; });
    return own == players.end() || own + 1 == players.end() ? players.at(0)->UserId : own[1]->UserId;
}

Ref<ActionBase> BlitzTimerModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    bool takesNoTime = action.Is<EnterLexaroDuelAction>() || action.Is<StartGameAction>() ||
        action.Is<SwitchMetaViewAction>() || action.Is<ExtendGameAction>();
    if (Has(flags, Flags::Simulate) || takesNoTime) return nullptr;
    if (action.Is<StartTimerAction>() || action.Is<ResetTimerAction>()) {
        StartTurn(action->UserId, action->TurnDate);
        return nullptr;
    }
    if (!_timer->CurrentTurnExpiration || action->TurnDate < *_timer->CurrentTurnExpiration ||
        action.Is<GameOverAction>()) {
        return nullptr;
    }
    action->StopPropagation = action.Is<CompleteTurnActionBase>();
    EndTurn(*action);
    return RunOutOfTime(*action, flags);
}

// Only now, so that a turn which the rules refuse leaves the clocks alone.
void BlitzTimerModule::AfterAction(const Ref<ActionBase>& action, Flags flags) {
    if (Has(flags, Flags::Simulate) || !_timer->CurrentTurnExpiration ||
        *_timer->CurrentTurnExpiration <= action->TurnDate) {
        return;
    }
    const bool isTurn = action.Is<CompleteTurnActionBase>();
    if (isTurn || action.Is<GameOverAction>()) EndTurn(*action);
    if (int next = PlayerAfter(action->UserId); isTurn && next != action->UserId) {
        StartTurn(next, action->TurnDate);
    }
}

void BlitzTimerModule::StartTurn(int userId, DateTime at) {
    Synchronize();
    auto timer = std::ranges::find_if(
        _rules->Actions, [](auto& earlier) { return earlier.template Is<StartTimerAction>(); });
    // nobody is charged for the time before
    if (timer != _rules->Actions.end()) at = std::max(at, (*timer)->TurnDate);
    _timer->CurrentTurnExpiration = at.AddSeconds(_timer->UserTimeLeft.Get(userId));
}

// Takes the time since the turn before, or since the timer started, from whoever was on turn.
void BlitzTimerModule::EndTurn(const ActionBase& action) {
    Ref<ActionBase> last, timer;
    for (auto& earlier : _rules->Actions) {
        if (!timer && earlier.Is<StartTimerAction>()) timer = earlier;
        if (earlier.Get() == &action ||
            (!earlier.Is<CompleteTurnActionBase>() && !earlier.Is<StartGameAction>())) {
            continue;
        }
        if (earlier->TurnDate <= action.TurnDate && (!last || earlier->TurnDate >= last->TurnDate)) {
            last = earlier;
        }
    }
    if (!last) {
        Log::Warn(Concat("Player ", action.UserId,
            " completed a Blitz turn before the game was started; not updating timer"));
        return;
    }
    DateTime start = timer ? std::max(timer->TurnDate, last->TurnDate) : last->TurnDate;
    Synchronize();
    // he may be quicker than its start
    _timer->UserTimeLeft[last.Is<StartGameAction>() ? last->UserId : PlayerAfter(last->UserId)] -=
        std::max((action.TurnDate - start).TotalSeconds(), 0.);
}

Ref<GameOverAction> BlitzTimerModule::RunOutOfTime(ActionBase& action, Flags flags) const {
    auto end = [&](GameStatus status, int winner) {
        return EndGame(action, GameOverReason::RAN_OUT_OF_TIME, status, winner, action.TurnDate, flags);
    };
    if (std::ranges::count_if(_rules->Players,
            [](auto& player) { return Constants::UserConstants::IsRealUser(player->UserId); }) < 2) {
        return end(GameStatus::Lost, _rules->Players.at(0)->UserId);
    }
    for (auto& [userId, secondsLeft] : _timer->UserTimeLeft) {
        // the clock that ran out may hold less: its end was rounded
        if (secondsLeft > 0.001) return end(GameStatus::Won, userId);
    }
    return end(GameStatus::Won, 0);
}

}
