#include "rules/play/posted_actions.h"

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/puzzle_boost_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

// ---- Lists ----

template <class... Kinds>
static bool IsExactly(const ActionBase& action) {
    return ((&action.recordType() == &Kinds::record) || ...);
}

static bool IsTurnOnABoard(const ActionBase& action) {
    return IsExactly<PlayTilesAction, SwapTilesAction, PassTurnAction>(action);
}

static bool IsBoostOnABoard(const ActionBase& action) {
    return IsExactly<SwapTilesBoostAction, SwapTilesV2BoostAction, BlankTileBoostAction, QuickWordAction,
        QuickWordV2Action, QuickWordV3Action, WordHintAction, WordRadarAction, WordSpyAction,
        VadiRiveerRadarAction, VadiRiveerSelectAction, ScholarBoostAction>(action);
}

namespace Posted {

bool OnBoards(const ActionBase& action) {
    return IsTurnOnABoard(action) ||
        IsExactly<AcceptGameAction, RejectGameAction, ResignAction, OutOfTurnResignAction,
            PlayerLeaveByRejectAction, PlayerLeaveByResignAction, PlayerLeaveByResignOutOfTurnAction>(action);
}

bool WithBoosts(const ActionBase& action) {
    return OnBoards(action) || IsBoostOnABoard(action);
}
bool WithChallenges(const ActionBase& action) {
    return OnBoards(action) || IsExactly<ChallengeWordAction>(action);
}

bool InCoachedGames(const ActionBase& action) {
    return OnBoards(action) ||
        IsExactly<AssessMoveAction, EducationQuickWordBoostAction, EducationUndoBoostAction,
            EducationWordSpyBoostAction>(action);
}

bool InDuels(const ActionBase& action) {
    return WithBoosts(action) || IsExactly<AnteUpAction, AutoPassAction>(action);
}

bool InRushes(const ActionBase& action) {
    return IsTurnOnABoard(action) || IsBoostOnABoard(action) ||
        IsExactly<GameOverAction, ExtendGameAction>(action);
}

bool InGauntlets(const ActionBase& action) {
    return InRushes(action) || IsExactly<SwapBoardAction>(action);
}
bool InAdventures(const ActionBase& action) {
    return InRushes(action) || IsExactly<RackReshuffleAction>(action);
}

bool InMinigames(const ActionBase& action) {
    return IsExactly<WordSubmitAction, BoardResetAction, GameOverAction, ExtendGameAction,
        RaradidHintBoostAction, RaradidRespinBoostAction, RaradidUpgradeBoostAction, VadiRiveHintBoostAction,
        VadiRiveUpgradeBoostAction, VadiRiveVortexBoostAction>(action);
}

bool InDailyPuzzles(const ActionBase& action) {
    return IsExactly<WordSubmitAction, DailyPuzzleHintBoostAction, SkipBoostVariablePriceAction>(action);
}

}

// ---- Actions that must not be repeated ----

// Whether the player may select one of the squares that the word finder has highlighted. If the finder has
// no word to show for the selected square, the player selects another one.
static bool CanSelectSquare(const GameRulesDataParcel& rules, int userId) {
    static constexpr int MaxSelections = 10;  // a limit, because each selection searches for all words again
    int selectionCount = 0;
    for (auto& action : std::views::reverse(rules.Actions)) {
        if (action.Is<CompleteTurnActionBase>()) break;
        if (action.Is<VadiRiveerRadarAction>() && action->UserId == userId) {
            return selectionCount < MaxSelections;
        }
        if (action.Is<VadiRiveerSelectAction>()) ++selectionCount;
    }
    return false;
}

static bool CanAnteUp(const GameRulesDataParcel& rules, int userId) {
    return std::ranges::none_of(rules.Actions, [&](auto& action) {
        return action.template Is<ResolveAntesAction>() ||
            (action.template Is<AnteUpAction>() && action->UserId == userId);
    });
}

static bool IsInvited(const GameDetailDto& game, int userId) {
    const auto player = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), userId);
    return player && player->Status == LexaroPlayerStatus::Pending;
}

// Whether the action comes at the right time. A repeated ante would restart the clock, and a repeated
// acceptance would bring back a player who has left.
static bool IsAllowedNow(const GameDetailDto& game, const ActionBase& action) {
    if (IsExactly<AcceptGameAction>(action)) return IsInvited(game, action.UserId);
    const auto rules = GetParcelOrFail<GameRulesDataParcel>(game.Data);
    if (IsExactly<AnteUpAction>(action)) return CanAnteUp(*rules, action.UserId);
    return !IsExactly<VadiRiveerSelectAction>(action) || CanSelectSquare(*rules, action.UserId);
}

// Whether the player has already taken this turn. This happens when a device that had no connection sends
// its turn late, and the player has gone on playing on another device.
static bool IsOfEarlierTurn(const GameDetailDto& game, const CompleteTurnActionBase& turn) {
    if (!turn.TurnNumber) return false;
    const auto rules = GetParcelOrFail<GameRulesDataParcel>(game.Data);
    const auto turnsTaken = std::ranges::count_if(rules->Actions, [&](auto& action) {
        return action->UserId == turn.UserId && action.template Is<CompleteTurnActionBase>();
    });
    return *turn.TurnNumber < turnsTaken;
}

// ---- Ends ----

static bool HasTakenTurn(const GameDetailDto& game, int userId) {
    return std::ranges::any_of(GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions, [&](auto& action) {
        return action->UserId == userId && action.template Is<CompleteTurnActionBase>();
    });
}

// Whether the player may end the game in this way. A player may resign, decline a game before taking a turn
// in it, and report that the time is up. All other ends follow from turns.
static bool CanEndGame(const GameDetailDto& game, const GameOverAction& over, int userId) {
    int opponentId = 0;
    for (auto& player : game.Players) {
        if (player->UserId == userId || !Constants::UserConstants::IsRealUser(player->UserId)) continue;
        if (opponentId != 0) return false;  // the others can play on without this player
        opponentId = player->UserId;
    }
    if (over.BonusScore != 0 || over.IsAutoForfeit) return false;
    const bool hasClock = GetParcel<TimeLimitDataParcel>(game.Data) != nullptr;
    const bool isTimeUp = hasClock && over.Reason == GameOverReason::RAN_OUT_OF_TIME;
    if (!opponentId) {
        return over.UserId == userId && over.ResultingStatus == GameStatus::Won &&
            (isTimeUp || over.Reason == GameOverReason::USER_RESIGNED);
    }

    if (auto* resigned = dynamic_cast<const ResignAction*>(&over)) {
        // The client couldn't start a timed game. Then nobody wins.
        const bool hasFailedToStart =
            hasClock && resigned->TimedModeSyncFailed && over.Reason == GameOverReason::UNKNOWN;
        const int winner = hasFailedToStart ? 0 : opponentId;
        const auto usualReason = IsExactly<OutOfTurnResignAction>(over)
            ? GameOverReason::USER_RESIGNED_OUT_OF_TURN
            : GameOverReason::USER_RESIGNED;
        const bool isUsualResignation = over.Reason == usualReason && !resigned->TimedModeSyncFailed;
        return over.ResultingStatus == GameStatus::Resigned && over.UserId == winner &&
            (hasFailedToStart || isTimeUp || isUsualResignation);
    }
    return IsExactly<RejectGameAction>(over) && over.UserId == opponentId &&
        over.ResultingStatus == GameStatus::Rejected && over.Reason == GameOverReason::USER_REJECTED &&
        !HasTakenTurn(game, userId);
}

// Whether the player may leave a game in which the others play on.
static bool CanLeaveGame(const GameDetailDto& game, const PlayerLeaveAction& leave, int userId) {
    const bool isDeclining = IsExactly<PlayerLeaveByRejectAction>(leave);
    auto type = PlayerLeaveType::Resign;
    if (isDeclining) {
        type = PlayerLeaveType::Reject;
    } else if (IsExactly<PlayerLeaveByResignOutOfTurnAction>(leave)) {
        type = PlayerLeaveType::ResignOutOfTurn;
    }
    return game.Players.size() > 2 && leave.LeaveType == type && !leave.IsAutoForfeit &&
        !(isDeclining && HasTakenTurn(game, userId));
}

Ref<Error> WhyRefused(
    const GameDetailDto& game, const ActionBase& action, int userId, ActionFilter isPosted) {
    static constexpr double MaxSecondsAhead = 60;  // tolerance for clients whose clock is fast
    if (game.IsGameOver()) return Errors::Turns::GameNotPlayable;
    if (!isPosted(action)) return Errors::Turns::InvalidStateTransition;
    auto* over = dynamic_cast<const GameOverAction*>(&action);
    auto* leave = dynamic_cast<const PlayerLeaveAction*>(&action);
    auto* turn = dynamic_cast<const CompleteTurnActionBase*>(&action);
    const bool isTurn = turn || IsExactly<ChallengeWordAction>(action);
    if (over && !CanEndGame(game, *over, userId)) return Errors::Turns::NotYourTurn;
    // Every other action must be the sender's own. The UserId of a GameOverAction is the winner.
    if (!over && action.UserId != userId) return Errors::Turns::NotYourTurn;
    if (isTurn && game.CurrentPlayerId != userId) return Errors::Turns::NotYourTurn;
    if (turn && IsOfEarlierTurn(game, *turn)) return Errors::Turns::NotYourTurn;
    if (leave && !CanLeaveGame(game, *leave, userId)) return Errors::Turns::InvalidStateTransition;
    if (!IsAllowedNow(game, action)) return Errors::Turns::InvalidStateTransition;
    if (action.TurnDate > Clock::Instance()->ServerTime().AddSeconds(MaxSecondsAhead)) {
        return Errors::Turns::InvalidStateTransition;
    }
    return nullptr;
}

}
