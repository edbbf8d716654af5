// Records for challenges that are repeated regularly. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Members that are a Ref, or a vector of them, need only these declarations. The .cpp includes the
// platform record headers for its RECORD lines.
struct PrizeBoxDto;
struct UserInfo;

struct RecurringChallengeBuddyDto : Record {
    Ref<UserInfo> User;
    int Progress = 0;

    // Only declared here. The RECORD line for the struct in the .cpp supplies the definition, and
    // without that line recordType() would fail to link.
    static const RecordType record;
    // Virtual, so code that holds only a Record reference still gets the description of the actual
    // struct.
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeBuddiesResponse : Record {
    std::vector<Ref<RecurringChallengeBuddyDto>> Buddies;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeFeaturedItemDto : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeMilestoneDto : Record {
    int Score = 0;
    Text PrizeBoxTypeId;
    Text PrizeBoxId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeDto : Record {
    int Id = 0;
    DateTime PeriodStartDate;
    DateTime PeriodEndDate;
    // Optional, so a challenge without a warning date can be told from one with a default date.
    // The two period dates can't make that distinction.
    std::optional<DateTime> WarningDate;
    int CurrentScore = 0;
    int Goal = 0;
    Ref<RecurringChallengeFeaturedItemDto> FeaturedItem;
    // Nothing here sorts the milestones or ties their scores to Goal, so a reader that needs them
    // in ascending order has to see to it.
    std::vector<Ref<RecurringChallengeMilestoneDto>> Milestones;
    Text GoalTitle;
    Text GoalMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds both values, so a reader gets the change without remembering earlier state: from 30 to 45
// is a gain of 15.
struct RecurringChallengeProgressEvent : Record {
    using ServerEventData = RecurringChallengeProgressEvent;
    int OldProgress = 0;
    int NewProgress = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeResponse : Record {
    Ref<RecurringChallengeDto> Challenge;
    // Comes with the challenge, so the period dates can be compared with this time and not only
    // with the local clock.
    DateTime CurrentTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengeRewardClaimed : Record {
    using ServerEventData = RecurringChallengeRewardClaimed;
    Ref<PrizeBoxDto> PrizeBox;
    int RecurringChallengeId = 0;
    int MilestoneScore = 0;
    int UserScore = 0;
    int LastUserScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecurringChallengesResponse : Record {
    std::vector<Ref<RecurringChallengeDto>> Challenges;
    DateTime CurrentTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
