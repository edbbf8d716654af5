/*
 * Keeps a clock for each real player and takes points from those who need more than their time.
 * Clocks are created by the StartGameAction and charged with the time between actions. They may
 * run below zero until the overtime is used up, which ends the game. ProcessAction answers an
 * action with at most one further action, and handling that one leads to the next step, so the end
 * of a game is settled in a chain. Penalties are zero or negative numbers throughout, so they are
 * added to scores.
 */
#include "rules/modes/overtime.h"

#include "rules/board/api/constants/user_ids.h"
#include "rules/board/game_options.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;
using Constants::UserConstants::IsRealUser;

static constexpr int PenaltyPerMinute = 10;
static constexpr int MinExtraPenalty = 100;  // more, if the loser would still be ahead

// The type decides how ProcessAction goes on. All of these types derive from OverTimeLimitAction,
// so the more special ones have to be checked first.
template <std::derived_from<OverTimeLimitAction> A>
static Ref<ActionBase> MakePenalty(int userId, int score, DateTime date) {
    auto penalty = Make<A>();
    penalty->UserId = userId;
    penalty->PenaltyScore = score;
    penalty->TurnDate = date;
    return penalty;
}

void OverTimeGameModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _overtime = GetParcelOrFail<OverTimeDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
}

// ---- Clocks ----

Ref<OverTimeLimitCurrentState> OverTimeGameModule::StateOf(int userId) const {
    return _overtime->PlayerOverTimeState.Get(userId);
}

// Zero or negative. Players without a clock, such as bots, have no penalty.
int OverTimeGameModule::GetOverTimePenalty(int userId) const {
    auto state = StateOf(userId);
    return state ? state->PenaltyScore : 0;
}

int OverTimeGameModule::OverTimeSeconds() const {
    return int(GetOverTime(_overtime->OverTimeType).TotalSeconds());
}

// The points for each minute of overtime that has begun. There is no penalty beyond the overtime.
int OverTimeGameModule::PenaltyFor(int secondsLeft) const {
    if (secondsLeft >= 0) return 0;
    const int overTimeUsed = std::max(secondsLeft, -OverTimeSeconds());  // negative, like the penalty
    // floor rounds away from zero here, which makes a started minute count in full: 1 second over
    // costs 10 points, 60 seconds still 10, and 61 seconds 20.
    return PenaltyPerMinute * int(std::floor(overTimeUsed / 60.0));
}

// The seconds since the previous action, or 0 if the action takes no time.
int OverTimeGameModule::SecondsUsed(const Ref<ActionBase>& action) const {
    // Other kinds of actions are free, whatever their date is.
    if (!IsAny<PassTurnAction, PlayTilesAction, ScoreCalculationAction, OverTimeLimitAction,
            ChallengeWordAction, SwapTilesAction, CheckOverTimeAction>(action)) {
        return 0;
    }
    // Looks for the latest action with a date. The action being measured must not be in the list
    // yet, or it would be compared with itself. The start is skipped, so the time between the
    // start and the first dated action after it costs nothing.
    for (auto earlier = _game->Actions.rbegin(); earlier != _game->Actions.rend(); ++earlier) {
        if ((*earlier)->TurnDate == DateTime::Min() || earlier->Is<StartGameAction>()) continue;
        return int((action->TurnDate - (*earlier)->TurnDate).TotalSeconds());
    }
    return 0;
}

// Meant for two players: it returns the first one with another id, or 0 if there is none.
int OverTimeGameModule::OpponentOf(int userId) const {
    auto opponent =
        std::ranges::find_if(_game->Players, [&](auto& player) { return player->UserId != userId; });
    return opponent == _game->Players.end() ? 0 : (*opponent)->UserId;
}

int OverTimeGameModule::CurrentPlayer() const {
    int starter = 0;
    bool isReady = false;
    for (auto action = _game->Actions.rbegin(); action != _game->Actions.rend(); ++action) {
        // After a completed turn, it is the other player's turn. The newest such action decides,
        // so the search can stop there.
        if (action->Is<CompleteTurnActionBase>()) return OpponentOf((*action)->UserId);
        if (action->Is<StartGameAction>()) starter = (*action)->UserId;
        isReady |= (*action)->ActionType() == ActionType::SYNCHRONIZATION;
    }
    // Reached only if nobody has completed a turn. In a random match that has been synchronized,
    // the opponent of the starter is then the current player.
    return _header->StartContext == StartContext::Random && isReady ? OpponentOf(starter) : starter;
}

// A player's time begins to run only when the opponent is there.
bool OverTimeGameModule::IsClockRunning(const ActionBase& action) const {
    if (!IsRealUser(action.UserId)) return false;
    switch (_header->StartContext) {
        case StartContext::EndOfGameRematch:
        case StartContext::Username:
            return std::ranges::any_of(
                _game->Actions, [](auto& earlier) { return earlier.template Is<PlayerReadyAction>(); });
        case StartContext::Random:
            // In a random match, a seat may still lack a real user. Until both are taken, nobody
            // loses time.
            return std::ranges::all_of(
                _game->Players, [](auto& player) { return IsRealUser(player->UserId); });
        case StartContext::BotChallengeRequested: return true;
        default: return false;
    }
}

// ---- Actions ----

bool OverTimeGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    auto state = action.Is<CompleteTurnActionBase>() ? StateOf(action->UserId) : nullptr;
    // Refuses a turn that comes after the end of the overtime. With 30 seconds left and 120
    // seconds of overtime, a turn after 149 seconds is accepted and one after 150 is not.
    // ChargeTime uses the same limit.
    return !state || state->TimeLimitSecondsLeft - SecondsUsed(action) > -OverTimeSeconds();
}

Ref<ActionBase> OverTimeGameModule::ProcessAction(const Ref<ActionBase>& action, Flags) {
    auto gameOver = action.As<GameOverAction>();
    if (auto start = action.As<StartGameAction>()) {
        for (int userId : start->Players) {
            // A clock that already exists is kept, so a repeated start can't give a player the
            // full time again.
            if (!IsRealUser(userId) || StateOf(userId)) continue;
            auto state = Make<OverTimeLimitCurrentState>();
            state->TimeLimitSecondsLeft = _overtime->TimeLimitSeconds;
            _overtime->PlayerOverTimeState.Set(userId, state);
        }
        return nullptr;
    }
    // Ends the chain, since this is the last penalty that can follow. The check must come before
    // the one for OverTimeLimitAction, which is the base type and would settle everything once
    // more.
    if (action.Is<ExtraOverTimeLimitAction>()) return nullptr;
    if (action.Is<OverTimeScoreCalculationAction>()) return EndOnTime(*action);
    if (gameOver && IsRealUser(gameOver->UserId)) {
        // Must happen before the penalties are settled, because it can change the winner or turn
        // the result into a tie, and the code after it works with the same action.
        UpdateWinner(*gameOver);
    } else if (gameOver && gameOver->ResultingStatus == GameStatus::Tied) {
        // This penalty changes nothing, but it leads to SettlePenalties.
        return MakePenalty<OverTimeLimitAction>(
            _game->Players.at(0)->UserId, /*score=*/0, gameOver->TurnDate);
    }
    if (gameOver || action.Is<OverTimeLimitAction>()) return SettlePenalties(action);
    return IsClockRunning(*action) ? ChargeTime(action) : nullptr;
}

// Subtracts the time that the action took from the player's clock. If the overtime is used up, too, returns
// an OverTimeScoreCalculationAction, for which ProcessAction calls EndOnTime.
Ref<ActionBase> OverTimeGameModule::ChargeTime(const Ref<ActionBase>& action) {
    auto state = StateOf(action->UserId);
    if (!state) return nullptr;
    const int secondsLeft = state->TimeLimitSecondsLeft - SecondsUsed(action);
    // Runs for a mere check of the clock, too, so the penalty is up to date even if no time is
    // subtracted.
    if (secondsLeft <= 0) state->PenaltyScore = PenaltyFor(secondsLeft);
    const bool isOutOfTime = secondsLeft <= -OverTimeSeconds();
    // Returns before the clock is changed. Asking for the time must not cost the player any.
    if (action.Is<CheckOverTimeAction>() && !isOutOfTime) {
        action->StopPropagation = true;  // the action only asked whether the time is up
        return nullptr;
    }
    state->TimeLimitSecondsLeft = secondsLeft;
    return isOutOfTime
        ? MakePenalty<OverTimeScoreCalculationAction>(action->UserId, state->PenaltyScore, action->TurnDate)
        : nullptr;
}

Ref<ActionBase> OverTimeGameModule::EndOnTime(const ActionBase& action) {
    for (auto& [userId, state] : _overtime->PlayerOverTimeState) {
        // Calculated for both players, as the winner may have used overtime, too. The loser's
        // clock is then set to exactly the end of the overtime, even if the last action came much
        // later.
        state->PenaltyScore = PenaltyFor(state->TimeLimitSecondsLeft);
        if (userId == action.UserId) state->TimeLimitSecondsLeft = -OverTimeSeconds();
    }
    auto gameOver = Make<GameOverAction>();
    gameOver->UserId = OpponentOf(action.UserId);
    gameOver->ResultingStatus = GameStatus::Won;
    // AddExtraPenalty recognizes a loss on time by this reason, and UpdateWinner leaves such a
    // result alone.
    gameOver->Reason = GameOverReason::RAN_OUT_OF_TIME;
    gameOver->TurnDate = action.TurnDate;
    return gameOver;
}

// If a game ended on the board, penalties count for the result, too.
void OverTimeGameModule::UpdateWinner(GameOverAction& gameOver) const {
    using enum GameOverReason;
    if (gameOver.Reason != LAST_TILE_PLAYED && gameOver.Reason != NO_MORE_VALID_MOVES &&
        gameOver.Reason != SIX_ZERO_RULE_GAME_OVER) {
        return;
    }
    // Penalties are negative, so adding them lowers the total. With 300 points and a penalty of
    // 20, a player loses to an opponent with 285, if there are no rack offsets.
    auto totalOf = [&](int seat) {
        auto player = _game->Players.at(seat).As<LexaroPlayerStateDataParcel>();
        return _game->TotalScore(player->UserId) + GetOverTimePenalty(player->UserId) +
            player->RackTilesOffset;
    };
    const int firstTotal = totalOf(0);
    const int secondTotal = totalOf(1);
    if (firstTotal == secondTotal) gameOver.ResultingStatus = GameStatus::Tied;
    // The comparison serves as the index: false is the first seat and true the second. A tie has
    // no winner, which is shown by the id 0.
    gameOver.UserId = firstTotal == secondTotal ? 0 : _game->Players[secondTotal > firstTotal]->UserId;
}

// Returns the penalty of one player at a time. Each penalty is an action of its own, for which ProcessAction
// calls this function again.
Ref<ActionBase> OverTimeGameModule::SettlePenalties(const Ref<ActionBase>& action) {
    for (auto& player : _game->Players) {
        const int userId = player->UserId;
        auto state = StateOf(userId);
        // The player whose penalty was just handled is skipped, so the chain moves on to the other
        // one.
        if (!state || (action.Is<OverTimeLimitAction>() && userId == action->UserId)) continue;
        if (userId == CurrentPlayer()) {
            // The current player's clock has run since the last action, and that time isn't
            // charged yet. This action is never sent. It exists because SecondsUsed needs a date
            // and a type that takes time.
            auto clockCheck = Make<CheckOverTimeAction>();
            clockCheck->TurnDate = action->TurnDate;
            state->TimeLimitSecondsLeft -= SecondsUsed(clockCheck);
        }
        state->PenaltyScore = PenaltyFor(state->TimeLimitSecondsLeft);
        // Only the part that earlier actions haven't covered is charged. If the penalty is now -30
        // and -20 was already taken, the new action takes -10. A difference of 0 adds no action,
        // which lets the chain end.
        int penaltyChange = state->PenaltyScore;
        for (auto& earlier : _game->Actions) {
            auto penalty = earlier.As<OverTimeLimitAction>();
            if (penalty && penalty->UserId == userId) penaltyChange -= penalty->PenaltyScore;
        }
        if (penaltyChange) return MakePenalty<OverTimeLimitAction>(userId, penaltyChange, action->TurnDate);
    }
    // When a penalty led here, the end of the game is looked up among the earlier actions. If
    // there is none, the game goes on and no extra penalty is due.
    auto gameOver = action.As<GameOverAction>();
    for (auto& earlier : _game->Actions) {
        if (!gameOver) gameOver = earlier.As<GameOverAction>();
    }
    return gameOver ? AddExtraPenalty(*gameOver, action->TurnDate) : nullptr;
}

// A player who has lost on time must not be ahead on points.
Ref<ActionBase> OverTimeGameModule::AddExtraPenalty(const GameOverAction& gameOver, DateTime date) {
    const int loser = OpponentOf(gameOver.UserId);
    auto state = StateOf(loser);
    if (gameOver.Reason != GameOverReason::RAN_OUT_OF_TIME || !state) return nullptr;
    const int lead = _game->TotalScore(loser) - _game->TotalScore(gameOver.UserId);
    // A loser who is already behind pays nothing more. With equal scores, the extra penalty still
    // applies.
    if (lead < 0) return nullptr;
    // A lead of 40 costs the minimum of 100 points. A lead of 140 costs 141, which leaves the
    // loser one point behind.
    const int extraPenalty = -std::max(MinExtraPenalty, lead + 1);
    state->PenaltyScore += extraPenalty;
    return MakePenalty<ExtraOverTimeLimitAction>(loser, extraPenalty, date);
}

}
