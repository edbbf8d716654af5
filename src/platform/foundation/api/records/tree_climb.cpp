#include "platform/foundation/api/records/tree_climb.h"

#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType TreeClimbFixedRewardDto::record = RecordType::Of<TreeClimbFixedRewardDto>("TreeClimbFixedRewardDto", nullptr, {
    {1, "Key", &TreeClimbFixedRewardDto::Key},
    {2, "Score", &TreeClimbFixedRewardDto::Score},
    {3, "Rewards", &TreeClimbFixedRewardDto::Rewards},
    {4, "Claimed", &TreeClimbFixedRewardDto::Claimed},
});

const RecordType TreeClimbTimedRewardDto::record = RecordType::Of<TreeClimbTimedRewardDto>("TreeClimbTimedRewardDto", nullptr, {
    {1, "Key", &TreeClimbTimedRewardDto::Key},
    {2, "Score", &TreeClimbTimedRewardDto::Score},
    {3, "Rewards", &TreeClimbTimedRewardDto::Rewards},
    {4, "Claimed", &TreeClimbTimedRewardDto::Claimed},
    {5, "Expiration", &TreeClimbTimedRewardDto::Expiration},
    {6, "ClaimedAt", &TreeClimbTimedRewardDto::ClaimedAt},
    {7, "ActivationTime", &TreeClimbTimedRewardDto::ActivationTime},
});

const RecordType TreeClimbDto::record = RecordType::Of<TreeClimbDto>("TreeClimbDto", nullptr, {
    {1, "Key", &TreeClimbDto::Key},
    {2, "StartDate", &TreeClimbDto::StartDate},
    {3, "EndDate", &TreeClimbDto::EndDate},
    {4, "WarningDate", &TreeClimbDto::WarningDate},
    {5, "GracePeriodEndDate", &TreeClimbDto::GracePeriodEndDate},
    {6, "NextEntryDate", &TreeClimbDto::NextEntryDate},
    {7, "EntryCost", &TreeClimbDto::EntryCost},
    {8, "CurrentScore", &TreeClimbDto::CurrentScore},
    {9, "AcknowledgedScore", &TreeClimbDto::AcknowledgedScore},
    {10, "Goal", &TreeClimbDto::Goal},
    {11, "CompletionRewards", &TreeClimbDto::CompletionRewards},
    {12, "Complete", &TreeClimbDto::Complete},
    {13, "FixedRewards", &TreeClimbDto::FixedRewards},
    {14, "TimedRewards", &TreeClimbDto::TimedRewards},
    {15, "Name", &TreeClimbDto::Name},
    {16, "LossThreshold", &TreeClimbDto::LossThreshold},
    {17, "LossConsequence", &TreeClimbDto::LossConsequence},
    {18, "Losses", &TreeClimbDto::Losses},
    {19, "WinStreak", &TreeClimbDto::WinStreak},
});

const RecordType TreeClimbRewardResponse::record = RecordType::Of<TreeClimbRewardResponse>("TreeClimbRewardResponse", nullptr, {
    {1, "Rewards", &TreeClimbRewardResponse::Rewards},
});

}
