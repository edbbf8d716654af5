#include "rules/play/posted_actions.h"

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/game_kinds.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

static constexpr double SecondsAhead = 60;  // that a client's clock may be

static bool NamesItsPlayers(const StartGameAction& start, const GameDetailDto& game) {
    return std::ranges::equal(start.Players, game.Players, {}, {}, [](auto& player) { return player->UserId; });
}

Ref<Error> WhyRefused(const GameDetailDto& game, const ActionBase& action, int userId) {
    auto* over = dynamic_cast<const GameOverAction*>(&action);
    auto* start = dynamic_cast<const StartGameAction*>(&action);
    const bool isTurn = dynamic_cast<const CompleteTurnActionBase*>(&action);
    if (game.IsGameOver()) return Errors::Turns::GameNotPlayable;
    // Players may give up, which names the other as the winner. All other ends follow from turns.
    bool givesUp = over && over->ResultingStatus != GameStatus::Won && over->UserId != userId;
    auto isRival = [&](auto& player) { return player->UserId != userId && Constants::UserConstants::IsRealUser(player->UserId); };
    const bool isTimeUp = over && over->Reason == GameOverReason::RAN_OUT_OF_TIME && game.GameMode == GameMode::SIT_N_GO;
    givesUp |= over && (over->Reason == GameOverReason::USER_RESIGNED || isTimeUp) && std::ranges::none_of(game.Players, isRival);  // alone, he names himself
    if (over ? !givesUp : action.UserId != userId) return Errors::Turns::NotYourTurn;
    if (isTurn && game.CurrentPlayerId != userId) return Errors::Turns::NotYourTurn;
    // Points come from turns, which the rules count themselves. What else scores follows from them.
    if (!isTurn && action.Score() != 0) return Errors::Turns::InvalidStateTransition;
    if (start && !NamesItsPlayers(*start, game)) return Errors::Turns::InvalidStateTransition;
    // Others draw from the same bag.
    if (dynamic_cast<const RackReshuffleAction*>(&action) && IsPvP(game.GameMode)) return Errors::Turns::InvalidStateTransition;
    if (action.TurnDate > Clock::Instance()->ServerTime().AddSeconds(SecondsAhead)) return Errors::Turns::InvalidStateTransition;
    return nullptr;
}

}
