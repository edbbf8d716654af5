#include "rules/play/api/records/game_over_actions.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

const RecordType GameOverAction::record = RecordType::Of<GameOverAction>("GameOverAction", &ActionBase::record, {
    {101, "ResultingStatus", &GameOverAction::ResultingStatus},
    {102, "Reason", &GameOverAction::Reason},
    {103, "BonusScore", &GameOverAction::BonusScore},
    {104, "IsAutoForfeit", &GameOverAction::IsAutoForfeit},
    {105, "CloseGame", &GameOverAction::CloseGame},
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

const RecordType ChallengeLastWordAction::record = RecordType::Of<ChallengeLastWordAction>("ChallengeLastWordAction", &GameOverAction::record, {});

const RecordType DisconnectAction::record = RecordType::Of<DisconnectAction>("DisconnectAction", &GameOverAction::record, {
    {201, "DisconnectedUserId", &DisconnectAction::DisconnectedUserId},
});

const RecordType OpponentDisconnectAction::record = RecordType::Of<OpponentDisconnectAction>("OpponentDisconnectAction", &GameOverAction::record, {
    {201, "DisconnectedUserId", &OpponentDisconnectAction::DisconnectedUserId},
});

const RecordType ResignAction::record = RecordType::Of<ResignAction>("ResignAction", &GameOverAction::record, {
    {201, "TimedModeSyncFailed", &ResignAction::TimedModeSyncFailed},
}, {
    {100, &OutOfTurnResignAction::record},
});

const RecordType OutOfTurnResignAction::record = RecordType::Of<OutOfTurnResignAction>("OutOfTurnResignAction", &ResignAction::record, {});

const RecordType ReachWinningConditionAction::record = RecordType::Of<ReachWinningConditionAction>("ReachWinningConditionAction", &GameOverAction::record, {
    {201, "Condition", &ReachWinningConditionAction::Condition},
});

const RecordType RejectGameAction::record = RecordType::Of<RejectGameAction>("RejectGameAction", &GameOverAction::record, {});

const RecordType TechnicalIssueGameOverAction::record = RecordType::Of<TechnicalIssueGameOverAction>("TechnicalIssueGameOverAction", &GameOverAction::record, {});

const RecordType ShowdownGameOverAction::record = RecordType::Of<ShowdownGameOverAction>("ShowdownGameOverAction", &GameOverAction::record, {
    {201, "WordHighScore", &ShowdownGameOverAction::WordHighScore},
    {202, "RoundScore", &ShowdownGameOverAction::RoundScore},
});

}
