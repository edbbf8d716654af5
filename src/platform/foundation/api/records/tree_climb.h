// Records for TreeClimb, the ladder that players climb in duels, gauntlets and adventures.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/tree_climb.h"

namespace Kindrel {

// Two separate types: the ladder lists its rewards as LineItemAdjustmentDto, whereas
// TreeClimbRewardResponse returns GrantedLineItemAdjustmentDto.
struct GrantedLineItemAdjustmentDto;
struct LineItemAdjustmentDto;

struct TreeClimbFixedRewardDto : Record {
    Text Key;
    int Score = 0;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    bool Claimed = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TreeClimbTimedRewardDto : Record {
    Text Key;
    int Score = 0;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    bool Claimed = false;
    std::optional<DateTime> Expiration;
    // Stored apart from Claimed, and nothing here keeps the two in step, so whoever sets one has
    // to think of the other.
    std::optional<DateTime> ClaimedAt;
    // Like Expiration, absent if there is no such time; test it before comparing.
    std::optional<DateTime> ActivationTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TreeClimbDto : Record {
    Text Key;
    DateTime StartDate;
    DateTime EndDate;
    // This and the next two dates can be absent, unlike StartDate and EndDate, which always hold a
    // value.
    std::optional<DateTime> WarningDate;
    std::optional<DateTime> GracePeriodEndDate;
    std::optional<DateTime> NextEntryDate;
    // A single item, in contrast to the lists of rewards, and null if no cost is given.
    Ref<LineItemAdjustmentDto> EntryCost;
    int CurrentScore = 0;
    // Kept beside CurrentScore, so the progress that is still to be shown is the difference: with
    // 7 here and a CurrentScore of 10, it is 3.
    int AcknowledgedScore = 0;  // the one that the player has last seen
    int Goal = 0;
    std::vector<Ref<LineItemAdjustmentDto>> CompletionRewards;
    bool Complete = false;
    // Fixed and timed rewards are in separate lists because only the timed ones carry dates. Code
    // that looks for all rewards must also read CompletionRewards.
    std::vector<Ref<TreeClimbFixedRewardDto>> FixedRewards;
    std::vector<Ref<TreeClimbTimedRewardDto>> TimedRewards;
    Text Name;
    int LossThreshold = 0;
    // The braces make the enum start at its zero value instead of an indeterminate one.
    LossConsequenceType LossConsequence{};
    int Losses = 0;
    int WinStreak = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TreeClimbRewardResponse : Record {
    std::vector<Ref<GrantedLineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
