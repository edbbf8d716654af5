/*
 * Registers the field tables of the players' actions and arranges the actions for leaving a game
 * as a tree of types. A type with subtypes is written out with RecordType::Of, whose last list
 * gives a number to each direct subtype. The other types need only RECORD.
 */
#include "rules/play/api/records/player_actions.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/action.h"

namespace Lexaro {

RECORD(ChallengeWordAction);
RECORD(DailyPointsEarnedAction, DailyPointsEarned = 101);
RECORD(RackReshuffleAction);
RECORD(RevertLastTurnAction, Tiles = 101, LastTurnScore = 102, LastTurnActionId = 103);
RECORD(ThresholdRewardAction, RewardLevel = 101, ScoreBonus = 102, Rewards = 103);
RECORD(TurnChallengeRewardAction, RewardScore = 101);
RECORD(DailyPuzzlePiecesEarnedAction, PiecesEarned = 101);
RECORD(SkipBoostVariablePriceAction, CommoditiesToSkip = 101);
RECORD(AnteUpAction);
RECORD(EnterLexaroDuelAction);

// Resigning out of turn isn't in this list because it hangs below PlayerLeaveByResignAction. The
// list holds addresses, which may be taken before the records themselves are defined further down.
const RecordType PlayerLeaveAction::record = RecordType::Of<PlayerLeaveAction>("PlayerLeaveAction", {
    RECORD_FIELDS(PlayerLeaveAction, LeaveType = 101, IsAutoForfeit = 102)
}, {
    {500, &PlayerLeaveByRejectAction::record},
    {501, &PlayerLeaveByResignAction::record},
});

RECORD(PlayerLeaveByRejectAction);

const RecordType PlayerLeaveByResignAction::record = RecordType::Of<PlayerLeaveByResignAction>("PlayerLeaveByResignAction", {}, {
    {600, &PlayerLeaveByResignOutOfTurnAction::record},
});

RECORD(PlayerLeaveByResignOutOfTurnAction);
RECORD(ResolveAntesAction);
RECORD(VadiRiveerSelectAction, SelectedTile = 101, WordTiles = 102);

}
