/*
 * Describes the actions that end a game as a tree of numbered types. GameOverAction lists its
 * direct subtypes, and ResignAction lists one more below itself, so an out-of-turn resignation is
 * found in two steps: 400, then 100.
 */
#include "rules/play/api/records/game_over_actions.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

const RecordType GameOverAction::record = RecordType::Of<GameOverAction>("GameOverAction", {
    RECORD_FIELDS(GameOverAction, ResultingStatus = 101, Reason = 102, BonusScore = 103, IsAutoForfeit = 104, CloseGame = 105)
}, {
    {400, &ResignAction::record},
    {401, &RejectGameAction::record},
    {402, &ShowdownGameOverAction::record},
    {403, &ReachWinningConditionAction::record},
    {404, &TechnicalIssueGameOverAction::record},
    {405, &OpponentDisconnectAction::record},
    {406, &ChallengeLastWordAction::record},
    {407, &DisconnectAction::record},
});

RECORD(ChallengeLastWordAction);
// The base already uses 101 to 105, so the fields of the subtypes start at 201. Siblings may share
// a number, as here, since an action is only one of them.
RECORD(DisconnectAction, DisconnectedUserId = 201);
RECORD(OpponentDisconnectAction, DisconnectedUserId = 201);

const RecordType ResignAction::record = RecordType::Of<ResignAction>("ResignAction", {
    RECORD_FIELDS(ResignAction, TimedModeSyncFailed = 201)
}, {
    {100, &OutOfTurnResignAction::record},
});

RECORD(OutOfTurnResignAction);
RECORD(ReachWinningConditionAction, Condition = 201);
RECORD(RejectGameAction);
RECORD(TechnicalIssueGameOverAction);
RECORD(ShowdownGameOverAction, WordHighScore = 201, RoundScore = 202);

}
