#include "rules/play/api/records/player_actions.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/action.h"

namespace Lexaro {

const RecordType ChallengeWordAction::record = RecordType::Of<ChallengeWordAction>("ChallengeWordAction", &ActionBase::record, {});

const RecordType DailyPointsEarnedAction::record = RecordType::Of<DailyPointsEarnedAction>("DailyPointsEarnedAction", &ActionBase::record, {
    {101, "DailyPointsEarned", &DailyPointsEarnedAction::DailyPointsEarned},
});

const RecordType RackReshuffleAction::record = RecordType::Of<RackReshuffleAction>("RackReshuffleAction", &ActionBase::record, {});

const RecordType RevertLastTurnAction::record = RecordType::Of<RevertLastTurnAction>("RevertLastTurnAction", &ActionBase::record, {
    {101, "Tiles", &RevertLastTurnAction::Tiles},
    {102, "LastTurnScore", &RevertLastTurnAction::LastTurnScore},
    {103, "LastTurnActionId", &RevertLastTurnAction::LastTurnActionId},
});

const RecordType ThresholdRewardAction::record = RecordType::Of<ThresholdRewardAction>("ThresholdRewardAction", &ActionBase::record, {
    {101, "RewardLevel", &ThresholdRewardAction::RewardLevel},
    {102, "ScoreBonus", &ThresholdRewardAction::ScoreBonus},
    {103, "Rewards", &ThresholdRewardAction::Rewards},
});

const RecordType TurnChallengeRewardAction::record = RecordType::Of<TurnChallengeRewardAction>("TurnChallengeRewardAction", &ActionBase::record, {
    {101, "RewardScore", &TurnChallengeRewardAction::RewardScore},
});

const RecordType DailyPuzzlePiecesEarnedAction::record = RecordType::Of<DailyPuzzlePiecesEarnedAction>("DailyPuzzlePiecesEarnedAction", &ActionBase::record, {
    {101, "PiecesEarned", &DailyPuzzlePiecesEarnedAction::PiecesEarned},
});

const RecordType SkipBoostVariablePriceAction::record = RecordType::Of<SkipBoostVariablePriceAction>("SkipBoostVariablePriceAction", &ActionBase::record, {
    {101, "CommoditiesToSkip", &SkipBoostVariablePriceAction::CommoditiesToSkip},
});

const RecordType AnteUpAction::record = RecordType::Of<AnteUpAction>("AnteUpAction", &ActionBase::record, {});

const RecordType EnterLexaroDuelAction::record = RecordType::Of<EnterLexaroDuelAction>("EnterLexaroDuelAction", &ActionBase::record, {});

const RecordType PlayerLeaveAction::record = RecordType::Of<PlayerLeaveAction>("PlayerLeaveAction", &ActionBase::record, {
    {101, "LeaveType", &PlayerLeaveAction::LeaveType},
    {102, "IsAutoForfeit", &PlayerLeaveAction::IsAutoForfeit},
}, {
    {500, &PlayerLeaveByRejectAction::record},
    {501, &PlayerLeaveByResignAction::record},
});

const RecordType PlayerLeaveByRejectAction::record = RecordType::Of<PlayerLeaveByRejectAction>("PlayerLeaveByRejectAction", &PlayerLeaveAction::record, {});

const RecordType PlayerLeaveByResignAction::record = RecordType::Of<PlayerLeaveByResignAction>("PlayerLeaveByResignAction", &PlayerLeaveAction::record, {}, {
    {600, &PlayerLeaveByResignOutOfTurnAction::record},
});

const RecordType PlayerLeaveByResignOutOfTurnAction::record = RecordType::Of<PlayerLeaveByResignOutOfTurnAction>("PlayerLeaveByResignOutOfTurnAction", &PlayerLeaveByResignAction::record, {});

const RecordType ResolveAntesAction::record = RecordType::Of<ResolveAntesAction>("ResolveAntesAction", &ActionBase::record, {});

const RecordType VadiRiveerSelectAction::record = RecordType::Of<VadiRiveerSelectAction>("VadiRiveerSelectAction", &ActionBase::record, {
    {101, "SelectedTile", &VadiRiveerSelectAction::SelectedTile},
    {102, "WordTiles", &VadiRiveerSelectAction::WordTiles},
});

}
