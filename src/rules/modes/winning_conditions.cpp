/*
 * Checks after an action whether a player has reached a goal, and creates the action that ends the
 * game. The two goal tests only read the parcels and the action. A game uses them in one of two
 * ways: SingleGoalModule returns the result of its test directly, while WinningConditionsModule
 * merely asks whether a goal was reached and collects the answers as bits in its parcel.
 * GeneratedGameOver on the action keeps several modules from ending the game twice.
 */
#include "rules/modes/winning_conditions.h"

#include "rules/board/api/records/board.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

// Returns null if the action has already ended the game.
static Ref<ReachWinningConditionAction> MakeVictory(
    ActionBase& action, int winnerId, WinningCondition condition, GameOverReason reason) {
    if (action.GeneratedGameOver) return nullptr;
    auto over = Make<ReachWinningConditionAction>();
    over->UserId = winnerId;
    over->TurnDate = action.TurnDate;
    over->ResultingStatus = GameStatus::Won;
    over->Reason = reason;
    over->Condition = condition;
    return over;
}

Ref<ReachWinningConditionAction> CheckTargetScore(const DataParcels& parcels, const Ref<ActionBase>& action) {
    auto target = GetParcel<TargetScoreDataParcel>(parcels);
    // A target below 1 means that the game has no target score.
    if (action.Is<GameOverAction>() || action.Is<StartGameAction>() || !target || target->TargetScore < 1) {
        return nullptr;
    }
    auto rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    // The current turn isn't among the game's actions yet.
    const int turnScore = action.Is<CompleteTurnActionBase>() ? std::max(0, action->Score()) : 0;
    static constexpr size_t CompetingPlayers = 2;
    // All competing players are checked, not just the one who acts. If both have reached the
    // target, the earlier seat wins.
    for (size_t seat = 0; seat < std::min(CompetingPlayers, rules->Players.size()); ++seat) {
        const int userId = rules->Players[seat]->UserId;
        // With a target of 100, a stored total of 90 and a turn of 12, the player has 102 and wins
        // now, not one action later.
        const int total = rules->TotalScore(userId) + (userId == action->UserId ? turnScore : 0);
        if (total >= target->TargetScore) {
            return MakeVictory(
                *action, userId, WinningCondition::TARGET_SCORE, GameOverReason::TARGET_SCORE_REACHED);
        }
    }
    return nullptr;
}

Ref<ReachWinningConditionAction> ReachFinishLine(const DataParcels& parcels, const Ref<ActionBase>& action) {
    auto play = action.As<PlayTilesAction>();
    auto finish = GetParcel<FinishLineDataParcel>(parcels);
    if (!play || !finish) return nullptr;
    // Tiles without a board index are passed over. One tile on a finish square is enough.
    const bool reachesFinishLine = std::ranges::any_of(play->Tiles, [&](auto& tile) {
        return tile->BoardIndex && std::ranges::count(finish->FinishLines, *tile->BoardIndex) > 0;
    });
    if (!reachesFinishLine) return nullptr;
    return MakeVictory(
        *action, action->UserId, WinningCondition::FINISH_LINE, GameOverReason::FINISH_LINE_REACHED);
}

template <GoalTest Test>
Ref<ActionBase> SingleGoalModule<Test>::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    auto over = GetParcel<WinningConditionsDataParcel>(_parcels) ? nullptr : Test(_parcels, action);
    // Marks the action only when it is processed without flags; otherwise the result is returned
    // but the action stays unmarked. This can't clear an earlier mark, since MakeVictory returns
    // null for marked actions.
    if (over) action->GeneratedGameOver = flags == Flags::None;
    return over;
}
// The template's body is visible only here, so each test needs its instantiation here, or its
// module won't link.
template class SingleGoalModule<CheckTargetScore>;
template class SingleGoalModule<ReachFinishLine>;

void WinningConditionsModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _parcels = parcels;
    _conditions = GetParcelOrFail<WinningConditionsDataParcel>(parcels);
}

Ref<ActionBase> WinningConditionsModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool isStartOrEnd = action.Is<StartGameAction>() || action.Is<GameOverAction>();
    // A simulated action must not get further, because reached goals are stored below and would
    // outlast the simulation.
    if (isStartOrEnd || HasFlag(flags, Flags::Simulate) || action->GeneratedGameOver) return nullptr;

    const int targetConditions = int(_conditions->TargetConditions);
    int reachedConditions = int(_conditions->ReachedConditions);
    auto check = [&](WinningCondition condition, GoalTest& test) {
        const bool isTarget = (targetConditions & int(condition)) != 0;
        // Bits are only added, so a goal from an earlier turn still counts.
        if (isTarget && test(_parcels, action)) reachedConditions |= int(condition);
    };
    check(WinningCondition::TARGET_SCORE, CheckTargetScore);
    check(WinningCondition::FINISH_LINE, ReachFinishLine);
    _conditions->ReachedConditions = WinningCondition(reachedConditions);

    const int reachedTargets = reachedConditions & targetConditions;
    // If both goals are required, reaching the target score in one turn just sets its bit; the
    // game ends when a later turn reaches the finish line. Otherwise the first goal is enough.
    const bool isOver = _conditions->AllConditions ? reachedTargets == targetConditions : reachedTargets != 0;
    if (!isOver) return nullptr;
    return EndGame(*action, GameOverReason::WINNING_CONDITIONS_REACHED, GameStatus::Won, action->UserId,
        action->TurnDate, flags);
}

}
