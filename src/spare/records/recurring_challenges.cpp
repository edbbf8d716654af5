#include "spare/records/recurring_challenges.h"

#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

const RecordType RecurringChallengeBuddyDto::record = RecordType::Of<RecurringChallengeBuddyDto>("RecurringChallengeBuddyDto", nullptr, {
    {1, "User", &RecurringChallengeBuddyDto::User},
    {2, "Progress", &RecurringChallengeBuddyDto::Progress},
});

const RecordType RecurringChallengeBuddiesResponse::record = RecordType::Of<RecurringChallengeBuddiesResponse>("RecurringChallengeBuddiesResponse", nullptr, {
    {1, "Buddies", &RecurringChallengeBuddiesResponse::Buddies},
});

const RecordType RecurringChallengeFeaturedItemDto::record = RecordType::Of<RecurringChallengeFeaturedItemDto>("RecurringChallengeFeaturedItemDto", nullptr, {
    {1, "CommodityKey", &RecurringChallengeFeaturedItemDto::CommodityKey},
    {2, "Quantity", &RecurringChallengeFeaturedItemDto::Quantity},
});

const RecordType RecurringChallengeMilestoneDto::record = RecordType::Of<RecurringChallengeMilestoneDto>("RecurringChallengeMilestoneDto", nullptr, {
    {1, "Score", &RecurringChallengeMilestoneDto::Score},
    {2, "PrizeBoxTypeId", &RecurringChallengeMilestoneDto::PrizeBoxTypeId},
    {3, "PrizeBoxId", &RecurringChallengeMilestoneDto::PrizeBoxId},
});

const RecordType RecurringChallengeDto::record = RecordType::Of<RecurringChallengeDto>("RecurringChallengeDto", nullptr, {
    {1, "Id", &RecurringChallengeDto::Id},
    {2, "PeriodStartDate", &RecurringChallengeDto::PeriodStartDate},
    {3, "PeriodEndDate", &RecurringChallengeDto::PeriodEndDate},
    {4, "WarningDate", &RecurringChallengeDto::WarningDate},
    {5, "CurrentScore", &RecurringChallengeDto::CurrentScore},
    {6, "Goal", &RecurringChallengeDto::Goal},
    {7, "FeaturedItem", &RecurringChallengeDto::FeaturedItem},
    {8, "Milestones", &RecurringChallengeDto::Milestones},
    {9, "GoalTitle", &RecurringChallengeDto::GoalTitle},
    {10, "GoalMessage", &RecurringChallengeDto::GoalMessage},
});

const RecordType RecurringChallengeProgressEvent::record = RecordType::Of<RecurringChallengeProgressEvent>("RecurringChallengeProgressEvent", nullptr, {
    {1, "OldProgress", &RecurringChallengeProgressEvent::OldProgress},
    {2, "NewProgress", &RecurringChallengeProgressEvent::NewProgress},
});

const RecordType RecurringChallengeResponse::record = RecordType::Of<RecurringChallengeResponse>("RecurringChallengeResponse", nullptr, {
    {1, "Challenge", &RecurringChallengeResponse::Challenge},
    {2, "CurrentTime", &RecurringChallengeResponse::CurrentTime},
});

const RecordType RecurringChallengeRewardClaimed::record = RecordType::Of<RecurringChallengeRewardClaimed>("RecurringChallengeRewardClaimed", nullptr, {
    {1, "PrizeBox", &RecurringChallengeRewardClaimed::PrizeBox},
    {2, "RecurringChallengeId", &RecurringChallengeRewardClaimed::RecurringChallengeId},
    {3, "MilestoneScore", &RecurringChallengeRewardClaimed::MilestoneScore},
    {4, "UserScore", &RecurringChallengeRewardClaimed::UserScore},
    {5, "LastUserScore", &RecurringChallengeRewardClaimed::LastUserScore},
});

const RecordType RecurringChallengesResponse::record = RecordType::Of<RecurringChallengesResponse>("RecurringChallengesResponse", nullptr, {
    {1, "Challenges", &RecurringChallengesResponse::Challenges},
    {2, "CurrentTime", &RecurringChallengesResponse::CurrentTime},
});

}
