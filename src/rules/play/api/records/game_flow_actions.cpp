/*
 * Lists the numbered fields of the actions that start, time and extend a game, and ties the
 * overtime actions to their common base.
 */
#include "rules/play/api/records/game_flow_actions.h"

namespace Lexaro {

RECORD(ExtendGameAction, CommodityKey = 101, PurchasedListing = 102, PurchasedStorefrontContext = 103);
RECORD(GameOverWaitingAction);
RECORD(PlayerJoinGameAction, GameId = 101);
RECORD(ResetTimerAction);
RECORD(StartGameAction, Players = 101, GameId = 102);
RECORD(StartTimerAction);
RECORD(AcceptGameAction);
RECORD(CheckOverTimeAction);

// Both derived actions are listed here by number, because a reference to OverTimeLimitAction may
// hold either of them.
const RecordType OverTimeLimitAction::record = RecordType::Of<OverTimeLimitAction>("OverTimeLimitAction", {
    RECORD_FIELDS(OverTimeLimitAction, PenaltyScore = 101)
}, {
    {600, &OverTimeScoreCalculationAction::record},
    {700, &ExtraOverTimeLimitAction::record},
});

RECORD(ExtraOverTimeLimitAction);
RECORD(OverTimeScoreCalculationAction);
RECORD(PlayerReadyAction);
RECORD(ScoreCalculationAction);
RECORD(GameListedAction);

}
