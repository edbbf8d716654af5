/*
 * Defines the record descriptors of the action and sub-action bases and of two sub-actions. A
 * base's descriptor pairs its fields with numbers and lists its direct subclasses under numbers of
 * their own. Those subclasses' descriptors are only referred to by address here. An action class
 * derived straight from ActionBase belongs in the second list.
 */
#include "rules/play/api/records/action.h"

#include "metagame/api/records/metagame_state.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

const RecordType SubActionBase::record = RecordType::Of<SubActionBase>("SubActionBase", {}, {
    {100, &ClearGoldenTileSubAction::record},
    {101, &ClearSpecialBlankTileSubAction::record},
});

// StopPropagation and GeneratedGameOver are left out of the fields, which keeps them out of stored
// and sent records. The subclass numbers have gaps, such as 104 and 114 to 116, so a class's
// number can't be worked out from its position.
const RecordType ActionBase::record = RecordType::Of<ActionBase>("ActionBase", {
    RECORD_FIELDS(ActionBase, UserId = 1, TurnDate = 2, Id = 3, OrdId = 4, SubActions = 5)
}, {
    {100, &StartGameAction::record},
    {101, &CompleteTurnActionBase::record},
    {102, &BoostUsageAction::record},
    {103, &GameOverAction::record},
    {105, &StartTimerAction::record},
    {106, &ExtendGameAction::record},
    {107, &SwitchMetaViewAction::record},
    {108, &ResetTimerAction::record},
    {109, &EnterLexaroDuelAction::record},
    {110, &AnteUpAction::record},
    {111, &ResolveAntesAction::record},
    {112, &ThresholdRewardAction::record},
    {113, &DailyPointsEarnedAction::record},
    {117, &SkipBoostVariablePriceAction::record},
    {118, &DailyPuzzlePiecesEarnedAction::record},
    {119, &RackReshuffleAction::record},
    {120, &VadiRiveerSelectAction::record},
    {121, &PlayerLeaveAction::record},
    {122, &RevertLastTurnAction::record},
    {123, &ChallengeWordAction::record},
    {124, &PlayerReadyAction::record},
    {125, &OverTimeLimitAction::record},
    {126, &ScoreCalculationAction::record},
    {127, &CheckOverTimeAction::record},
    {128, &AcceptGameAction::record},
    {129, &AssessMoveAction::record},
    {130, &TurnChallengeRewardAction::record},
    {131, &GameOverWaitingAction::record},
    {132, &PlayerJoinGameAction::record},
});

// Both sub-actions can use field number 101, since each numbers the fields of its own class.
RECORD(ClearGoldenTileSubAction, GoldenTileSourceBoardIds = 101);
RECORD(ClearSpecialBlankTileSubAction, BlankTilesPlayed = 101);

}
