#include "rules/play/api/records/action.h"

#include "metagame/api/records/metagame_state.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

const RecordType SubActionBase::record = RecordType::Of<SubActionBase>("SubActionBase", nullptr, {}, {
    {100, &ClearGoldenTileSubAction::record},
    {101, &ClearSpecialBlankTileSubAction::record},
});

const RecordType ActionBase::record = RecordType::Of<ActionBase>("ActionBase", nullptr, {
    {1, "UserId", &ActionBase::UserId},
    {2, "TurnDate", &ActionBase::TurnDate},
    {3, "Id", &ActionBase::Id},
    {4, "OrdId", &ActionBase::OrdId},
    {5, "SubActions", &ActionBase::SubActions},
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

const RecordType ClearGoldenTileSubAction::record = RecordType::Of<ClearGoldenTileSubAction>("ClearGoldenTileSubAction", &SubActionBase::record, {
    {101, "GoldenTileSourceBoardIds", &ClearGoldenTileSubAction::GoldenTileSourceBoardIds},
});

const RecordType ClearSpecialBlankTileSubAction::record = RecordType::Of<ClearSpecialBlankTileSubAction>("ClearSpecialBlankTileSubAction", &SubActionBase::record, {
    {101, "BlankTilesPlayed", &ClearSpecialBlankTileSubAction::BlankTilesPlayed},
});

}
