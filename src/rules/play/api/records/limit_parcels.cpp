/*
 * Gives the records for clocks, turn limits, tournaments, rewards and ratings their field tables,
 * in which the number beside a field ties it to the stored and sent data. Plain records count from
 * 1, and the parcels derived from DataParcel count from 101. A field added to a struct is left out
 * of that data until it gets a number here that its record doesn't use yet.
 */
#include "rules/play/api/records/limit_parcels.h"

#include "modes/api/enums/leagues.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

RECORD(RewardThreshold, RewardLevel = 1, Rewards = 2);
RECORD(ScoreThreshold, RewardLevel = 1, Score = 2);
RECORD(BlitzTimerDataParcel, TimeLimitSeconds = 101, UserTimeLeft = 102, CurrentTurnExpiration = 103);
RECORD(DailyPointsDataParcel, ScoreScalar = 101);
// There is no field with the number 103, so the numbers don't show how many fields there are.
RECORD(OverTimeDataParcel, TimeLimitSeconds = 101, PlayerOverTimeState = 102, OverTimeType = 104);
RECORD(SitNGoDataParcel, TierId = 101, RoomId = 102, StaleTime = 103, ExtensionsRemaining = 104, UpdateRule = 105);
RECORD(ThresholdRewardsDataParcel, RewardThresholds = 101, ScoreThresholds = 102);
RECORD(TimeLimitDataParcel, Expiration = 101, TimeLimit = 102, StatusOnExpire = 103, TimeLimitConfirmationBuffer = 104,
    PassOnExpireTurnLimit = 105, LastTurnSubmission = 106);
RECORD(TournamentDataParcel, TournamentId = 101, StaleTime = 102, ExtensionsRemaining = 103, TournamentEnd = 104);
RECORD(TurnLimitDataParcel, TurnLimit = 101, StatusOnExpire = 102);
RECORD(EloDataParcel, PreGamePlayersElo = 101, PostGamePlayersElo = 102);

}
