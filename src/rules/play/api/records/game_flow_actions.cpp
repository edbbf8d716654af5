#include "rules/play/api/records/game_flow_actions.h"

namespace Lexaro {

const RecordType ExtendGameAction::record = RecordType::Of<ExtendGameAction>("ExtendGameAction", &ActionBase::record, {
    {101, "CommodityKey", &ExtendGameAction::CommodityKey},
    {102, "PurchasedListing", &ExtendGameAction::PurchasedListing},
    {103, "PurchasedStorefrontContext", &ExtendGameAction::PurchasedStorefrontContext},
});

const RecordType GameOverWaitingAction::record = RecordType::Of<GameOverWaitingAction>("GameOverWaitingAction", &ActionBase::record, {});

const RecordType PlayerJoinGameAction::record = RecordType::Of<PlayerJoinGameAction>("PlayerJoinGameAction", &ActionBase::record, {
    {101, "GameId", &PlayerJoinGameAction::GameId},
});

const RecordType ResetTimerAction::record = RecordType::Of<ResetTimerAction>("ResetTimerAction", &ActionBase::record, {});

const RecordType StartGameAction::record = RecordType::Of<StartGameAction>("StartGameAction", &ActionBase::record, {
    {101, "Players", &StartGameAction::Players},
    {102, "GameId", &StartGameAction::GameId},
});

const RecordType StartTimerAction::record = RecordType::Of<StartTimerAction>("StartTimerAction", &ActionBase::record, {});

const RecordType AcceptGameAction::record = RecordType::Of<AcceptGameAction>("AcceptGameAction", &ActionBase::record, {});

const RecordType CheckOverTimeAction::record = RecordType::Of<CheckOverTimeAction>("CheckOverTimeAction", &ActionBase::record, {});

const RecordType OverTimeLimitAction::record = RecordType::Of<OverTimeLimitAction>("OverTimeLimitAction", &ActionBase::record, {
    {101, "PenaltyScore", &OverTimeLimitAction::PenaltyScore},
}, {
    {600, &OverTimeScoreCalculationAction::record},
    {700, &ExtraOverTimeLimitAction::record},
});

const RecordType ExtraOverTimeLimitAction::record = RecordType::Of<ExtraOverTimeLimitAction>("ExtraOverTimeLimitAction", &OverTimeLimitAction::record, {});

const RecordType OverTimeScoreCalculationAction::record = RecordType::Of<OverTimeScoreCalculationAction>("OverTimeScoreCalculationAction", &OverTimeLimitAction::record, {});

const RecordType PlayerReadyAction::record = RecordType::Of<PlayerReadyAction>("PlayerReadyAction", &ActionBase::record, {});

const RecordType ScoreCalculationAction::record = RecordType::Of<ScoreCalculationAction>("ScoreCalculationAction", &ActionBase::record, {});

const RecordType GameListedAction::record = RecordType::Of<GameListedAction>("GameListedAction", &ActionBase::record, {});

}
