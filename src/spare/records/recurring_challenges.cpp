/*
 * Gives the recurring challenge structs their static record descriptions, which recordType() in
 * the header returns. Each RECORD line pairs the members of one struct with numbers that are
 * unique within that struct.
 */
#include "spare/records/recurring_challenges.h"

#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

RECORD(RecurringChallengeBuddyDto, User = 1, Progress = 2);
RECORD(RecurringChallengeBuddiesResponse, Buddies = 1);
RECORD(RecurringChallengeFeaturedItemDto, CommodityKey = 1, Quantity = 2);
RECORD(RecurringChallengeMilestoneDto, Score = 1, PrizeBoxTypeId = 2, PrizeBoxId = 3);
// Covers all ten members of the struct. A member added there needs an entry here too, with a
// number not yet in the list, such as 11.
RECORD(RecurringChallengeDto, Id = 1, PeriodStartDate = 2, PeriodEndDate = 3, WarningDate = 4,
    CurrentScore = 5, Goal = 6, FeaturedItem = 7, Milestones = 8, GoalTitle = 9, GoalMessage = 10);
RECORD(RecurringChallengeProgressEvent, OldProgress = 1, NewProgress = 2);
RECORD(RecurringChallengeResponse, Challenge = 1, CurrentTime = 2);
RECORD(RecurringChallengeRewardClaimed, PrizeBox = 1, RecurringChallengeId = 2, MilestoneScore = 3,
    UserScore = 4, LastUserScore = 5);
RECORD(RecurringChallengesResponse, Challenges = 1, CurrentTime = 2);

}
