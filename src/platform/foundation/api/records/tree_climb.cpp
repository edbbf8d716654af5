/*
 * Assigns the serialization numbers of the TreeClimb records, with the ladder itself in
 * TreeClimbDto and its rewards in records of their own.
 */
#include "platform/foundation/api/records/tree_climb.h"

#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(TreeClimbFixedRewardDto, Key = 1, Score = 2, Rewards = 3, Claimed = 4);
// The numbers 1 to 4 match those of TreeClimbFixedRewardDto, but neither record extends the other,
// so a change to one doesn't reach the other.
RECORD(TreeClimbTimedRewardDto, Key = 1, Score = 2, Rewards = 3, Claimed = 4, Expiration = 5, ClaimedAt = 6, ActivationTime = 7);
RECORD(TreeClimbDto, Key = 1, StartDate = 2, EndDate = 3, WarningDate = 4, GracePeriodEndDate = 5, NextEntryDate = 6,
    EntryCost = 7, CurrentScore = 8, AcknowledgedScore = 9, Goal = 10, CompletionRewards = 11, Complete = 12, FixedRewards = 13,
    TimedRewards = 14, Name = 15, LossThreshold = 16, LossConsequence = 17, Losses = 18, WinStreak = 19);
RECORD(TreeClimbRewardResponse, Rewards = 1);

}
