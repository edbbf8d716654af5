#include "rules/play/api/records/limit_parcels.h"

#include "modes/api/enums/leagues.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

const RecordType RewardThreshold::record = RecordType::Of<RewardThreshold>("RewardThreshold", nullptr, {
    {1, "RewardLevel", &RewardThreshold::RewardLevel},
    {2, "Rewards", &RewardThreshold::Rewards},
});

const RecordType ScoreThreshold::record = RecordType::Of<ScoreThreshold>("ScoreThreshold", nullptr, {
    {1, "RewardLevel", &ScoreThreshold::RewardLevel},
    {2, "Score", &ScoreThreshold::Score},
});

const RecordType BlitzTimerDataParcel::record = RecordType::Of<BlitzTimerDataParcel>("BlitzTimerDataParcel", &DataParcel::record, {
    {101, "TimeLimitSeconds", &BlitzTimerDataParcel::TimeLimitSeconds},
    {102, "UserTimeLeft", &BlitzTimerDataParcel::UserTimeLeft},
    {103, "CurrentTurnExpiration", &BlitzTimerDataParcel::CurrentTurnExpiration},
});

const RecordType DailyPointsDataParcel::record = RecordType::Of<DailyPointsDataParcel>("DailyPointsDataParcel", &DataParcel::record, {
    {101, "ScoreScalar", &DailyPointsDataParcel::ScoreScalar},
});

const RecordType OverTimeDataParcel::record = RecordType::Of<OverTimeDataParcel>("OverTimeDataParcel", &DataParcel::record, {
    {101, "TimeLimitSeconds", &OverTimeDataParcel::TimeLimitSeconds},
    {102, "PlayerOverTimeState", &OverTimeDataParcel::PlayerOverTimeState},
    {104, "OverTimeType", &OverTimeDataParcel::OverTimeType},
});

const RecordType SitNGoDataParcel::record = RecordType::Of<SitNGoDataParcel>("SitNGoDataParcel", &DataParcel::record, {
    {101, "TierId", &SitNGoDataParcel::TierId},
    {102, "RoomId", &SitNGoDataParcel::RoomId},
    {103, "StaleTime", &SitNGoDataParcel::StaleTime},
    {104, "ExtensionsRemaining", &SitNGoDataParcel::ExtensionsRemaining},
    {105, "UpdateRule", &SitNGoDataParcel::UpdateRule},
});

const RecordType ThresholdRewardsDataParcel::record = RecordType::Of<ThresholdRewardsDataParcel>("ThresholdRewardsDataParcel", &DataParcel::record, {
    {101, "RewardThresholds", &ThresholdRewardsDataParcel::RewardThresholds},
    {102, "ScoreThresholds", &ThresholdRewardsDataParcel::ScoreThresholds},
});

const RecordType TimeLimitDataParcel::record = RecordType::Of<TimeLimitDataParcel>("TimeLimitDataParcel", &DataParcel::record, {
    {101, "Expiration", &TimeLimitDataParcel::Expiration},
    {102, "TimeLimit", &TimeLimitDataParcel::TimeLimit},
    {103, "StatusOnExpire", &TimeLimitDataParcel::StatusOnExpire},
    {104, "TimeLimitConfirmationBuffer", &TimeLimitDataParcel::TimeLimitConfirmationBuffer},
    {105, "PassOnExpireTurnLimit", &TimeLimitDataParcel::PassOnExpireTurnLimit},
    {106, "LastTurnSubmission", &TimeLimitDataParcel::LastTurnSubmission},
});

const RecordType TournamentDataParcel::record = RecordType::Of<TournamentDataParcel>("TournamentDataParcel", &DataParcel::record, {
    {101, "TournamentId", &TournamentDataParcel::TournamentId},
    {102, "StaleTime", &TournamentDataParcel::StaleTime},
    {103, "ExtensionsRemaining", &TournamentDataParcel::ExtensionsRemaining},
    {104, "TournamentEnd", &TournamentDataParcel::TournamentEnd},
});

const RecordType TurnLimitDataParcel::record = RecordType::Of<TurnLimitDataParcel>("TurnLimitDataParcel", &DataParcel::record, {
    {101, "TurnLimit", &TurnLimitDataParcel::TurnLimit},
    {102, "StatusOnExpire", &TurnLimitDataParcel::StatusOnExpire},
});

const RecordType EloDataParcel::record = RecordType::Of<EloDataParcel>("EloDataParcel", &DataParcel::record, {
    {101, "PreGamePlayersElo", &EloDataParcel::PreGamePlayersElo},
    {102, "PostGamePlayersElo", &EloDataParcel::PostGamePlayersElo},
});

}
