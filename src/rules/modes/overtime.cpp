#include "rules/modes/overtime.h"

#include "rules/board/api/constants/user_ids.h"
#include "rules/board/game_kinds.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;
using Constants::UserConstants::IsRealUser;

static constexpr int PenaltyPerMinute = 10;
static constexpr int LeastExtraPenalty = 100;  // more, if the loser would still be ahead

template <std::derived_from<OverTimeLimitAction> A>
static Ref<ActionBase> Penalty(int userId, int score, DateTime at) {
    auto penalty = Make<A>();
    penalty->UserId = userId;
    penalty->PenaltyScore = score;
    penalty->TurnDate = at;
    return penalty;
}

void OverTimeGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _time = GetParcelOrFail<OverTimeDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
}

// ---- Clocks ----

Ref<OverTimeLimitCurrentState> OverTimeGameModule::StateOf(int userId) const {
    return _time->PlayerOverTimeState.Get(userId);
}

int OverTimeGameModule::GetOverTimePenalty(int userId) const {
    auto state = StateOf(userId);
    return state ? state->PenaltyScore : 0;
}

int OverTimeGameModule::OverTimeSeconds() const {
    return int(GetOverTime(_time->OverTimeType).TotalSeconds());
}

// The points for each minute of overtime that has begun. There is no penalty beyond the overtime.
int OverTimeGameModule::PenaltyFor(int secondsLeft) const {
    if (secondsLeft >= 0) return 0;
    const int overTimeUsed = std::max(secondsLeft, -OverTimeSeconds());  // negative, like the penalty
    return PenaltyPerMinute * int(std::floor(overTimeUsed / 60.0));
}

// The seconds since the previous action, or 0 if the action takes no time.
int OverTimeGameModule::SecondsUsed(const Ref<ActionBase>& action) const {
    if (!IsAny<PassTurnAction, PlayTilesAction, ScoreCalculationAction, OverTimeLimitAction,
            ChallengeWordAction, SwapTilesAction, CheckOverTimeAction>(action)) {
        return 0;
    }
    for (auto earlier = _game->Actions.rbegin(); earlier != _game->Actions.rend(); ++earlier) {
        if ((*earlier)->TurnDate == DateTime::Min() || earlier->Is<StartGameAction>()) continue;
        return int((action->TurnDate - (*earlier)->TurnDate).TotalSeconds());
    }
    return 0;
}

int OverTimeGameModule::OtherThan(int userId) const {
    auto found = std::ranges::find_if(_game->Players, [&](auto& player) { return player->UserId != userId; });
    return found == _game->Players.end() ? 0 : (*found)->UserId;
}

int OverTimeGameModule::CurrentPlayer() const {
    int starter = 0;
    bool isReady = false;
    for (auto action = _game->Actions.rbegin(); action != _game->Actions.rend(); ++action) {
        if (action->Is<CompleteTurnActionBase>()) return OtherThan((*action)->UserId);
        if (action->Is<StartGameAction>()) starter = (*action)->UserId;
        isReady |= (*action)->ActionType() == ActionType::SYNCHRONIZATION;
    }
    return _header->StartContext == StartContext::Random && isReady ? OtherThan(starter) : starter;
}

// A player's time begins to run only when the opponent is there.
bool OverTimeGameModule::ClockRuns(const ActionBase& action) const {
    if (!IsRealUser(action.UserId)) return false;
    switch (_header->StartContext) {
        case StartContext::EndOfGameRematch:
        case StartContext::Username:
            return std::ranges::any_of(
                _game->Actions, [](auto& earlier) { return earlier.template Is<PlayerReadyAction>(); });
        case StartContext::Random:
            return std::ranges::all_of(
                _game->Players, [](auto& player) { return IsRealUser(player->UserId); });
        case StartContext::BotChallengeRequested: return true;
        default: return false;
    }
}

// ---- Actions ----

bool OverTimeGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    auto state = action.Is<CompleteTurnActionBase>() ? StateOf(action->UserId) : nullptr;
    return !state || state->TimeLimitSecondsLeft - SecondsUsed(action) > -OverTimeSeconds();
}

Ref<ActionBase> OverTimeGameModule::ProcessAction(const Ref<ActionBase>& action, Flags) {
    auto over = action.As<GameOverAction>();
    if (auto start = action.As<StartGameAction>()) {
        for (int userId : start->Players) {
            if (!IsRealUser(userId) || StateOf(userId)) continue;
            auto state = Make<OverTimeLimitCurrentState>();
            state->TimeLimitSecondsLeft = _time->TimeLimitSeconds;
            _time->PlayerOverTimeState.Set(userId, state);
        }
        return nullptr;
    }
    if (action.Is<ExtraOverTimeLimitAction>()) return nullptr;
    if (action.Is<OverTimeScoreCalculationAction>()) return LoseOnTime(*action);
    if (over && IsRealUser(over->UserId)) {
        ReviewWinner(*over);
    } else if (over && over->ResultingStatus == GameStatus::Tied) {
        // This penalty changes nothing, but it leads to SettlePenalties.
        return Penalty<OverTimeLimitAction>(_game->Players.at(0)->UserId, /*score=*/0, over->TurnDate);
    }
    if (over || action.Is<OverTimeLimitAction>()) return SettlePenalties(action);
    return ClockRuns(*action) ? Charge(action) : nullptr;
}

// Subtracts the time that the action took from the player's clock. If the overtime is used up, too, returns
// an OverTimeScoreCalculationAction, for which ProcessAction calls LoseOnTime.
Ref<ActionBase> OverTimeGameModule::Charge(const Ref<ActionBase>& action) {
    auto state = StateOf(action->UserId);
    if (!state) return nullptr;
    const int left = state->TimeLimitSecondsLeft - SecondsUsed(action);
    if (left <= 0) state->PenaltyScore = PenaltyFor(left);
    const bool isOut = left <= -OverTimeSeconds();
    if (action.Is<CheckOverTimeAction>() && !isOut) {
        action->StopPropagation = true;  // the action only asked whether the time is up
        return nullptr;
    }
    state->TimeLimitSecondsLeft = left;
    return isOut
        ? Penalty<OverTimeScoreCalculationAction>(action->UserId, state->PenaltyScore, action->TurnDate)
        : nullptr;
}

Ref<ActionBase> OverTimeGameModule::LoseOnTime(const ActionBase& action) {
    for (auto& [userId, state] : _time->PlayerOverTimeState) {
        state->PenaltyScore = PenaltyFor(state->TimeLimitSecondsLeft);
        if (userId == action.UserId) state->TimeLimitSecondsLeft = -OverTimeSeconds();
    }
    auto over = Make<GameOverAction>();
    over->UserId = OtherThan(action.UserId);
    over->ResultingStatus = GameStatus::Won;
    over->Reason = GameOverReason::RAN_OUT_OF_TIME;
    over->TurnDate = action.TurnDate;
    return over;
}

// If a game ended on the board, penalties count for the result, too.
void OverTimeGameModule::ReviewWinner(GameOverAction& over) const {
    using enum GameOverReason;
    if (over.Reason != LAST_TILE_PLAYED && over.Reason != NO_MORE_VALID_MOVES &&
        over.Reason != SIX_ZERO_RULE_GAME_OVER) {
        return;
    }
    auto total = [&](int seat) {
        auto player = _game->Players.at(seat).As<LexaroPlayerStateDataParcel>();
        return _game->TotalScore(player->UserId) + GetOverTimePenalty(player->UserId) +
            player->RackTilesOffset;
    };
    const int first = total(0);
    const int second = total(1);
    if (first == second) over.ResultingStatus = GameStatus::Tied;
    over.UserId = first == second ? 0 : _game->Players[second > first]->UserId;
}

// Returns the penalty of one player at a time. Each penalty is an action of its own, for which ProcessAction
// calls this function again.
Ref<ActionBase> OverTimeGameModule::SettlePenalties(const Ref<ActionBase>& action) {
    for (auto& player : _game->Players) {
        const int userId = player->UserId;
        auto state = StateOf(userId);
        if (!state || (action.Is<OverTimeLimitAction>() && userId == action->UserId)) continue;
        if (userId == CurrentPlayer()) {
            auto now = Make<CheckOverTimeAction>();
            now->TurnDate = action->TurnDate;
            state->TimeLimitSecondsLeft -= SecondsUsed(now);
        }
        state->PenaltyScore = PenaltyFor(state->TimeLimitSecondsLeft);
        int change = state->PenaltyScore;
        for (auto& earlier : _game->Actions) {
            auto penalty = earlier.As<OverTimeLimitAction>();
            if (penalty && penalty->UserId == userId) change -= penalty->PenaltyScore;
        }
        if (change) return Penalty<OverTimeLimitAction>(userId, change, action->TurnDate);
    }
    auto over = action.As<GameOverAction>();
    for (auto& earlier : _game->Actions) {
        if (!over) over = earlier.As<GameOverAction>();
    }
    return over ? AddExtraPenalty(*over, action->TurnDate) : nullptr;
}

// A player who has lost on time must not be ahead on points.
Ref<ActionBase> OverTimeGameModule::AddExtraPenalty(const GameOverAction& over, DateTime at) {
    const int loser = OtherThan(over.UserId);
    auto state = StateOf(loser);
    if (over.Reason != GameOverReason::RAN_OUT_OF_TIME || !state) return nullptr;
    const int lead = _game->TotalScore(loser) - _game->TotalScore(over.UserId);
    if (lead < 0) return nullptr;
    const int extra = -std::max(LeastExtraPenalty, lead + 1);
    state->PenaltyScore += extra;
    return Penalty<ExtraOverTimeLimitAction>(loser, extra, at);
}

}
