// Records for gifts and invitations to friends. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

// Named just inside Ref here, so its definition isn't needed in this header.
struct LineItemAdjustmentDto;

// Identifies users by int, while the cooldown and send records key their maps by Text, so an id
// needs converting before it can be looked up there.
struct FacebookGiftingClaimRequest : Record {
    std::vector<int> UserIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Derives from Response, so it also carries whatever that base holds. ServerTime comes with the
// dates in the map, which lets a reader compare them with the server's clock.
struct FacebookGiftingCooldownResponse : Response {
    OrderedMap<Text, DateTime> FriendsOnCooldown;
    DateTime ServerTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Each friend's key maps to a single Text, so one request holds one gift per friend.
struct FacebookGiftingSendRequest : Record {
    OrderedMap<Text, Text> FriendsAndGifts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReceivedGiftDto : Record {
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    DateTime Date;
    Text Id;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialInviteLinkRequest : Record {
    Text SocialApp;
    Text InteractionContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialInviteResponse : Record {
    Text InviteUrl;
    Text Message;
    Text MessageSubject;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialInvitesCampaignDto : Record {
    Text Id;
    // Both ends are optional, so a campaign can lack a start, an end or both; test each before
    // comparing it with a date.
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;
    // Three separate lists: one for sending an invitation, and one each for the sender and the
    // receiver once it is accepted.
    std::vector<Ref<LineItemAdjustmentDto>> InviteSentRewards;
    std::vector<Ref<LineItemAdjustmentDto>> InviteAcceptedSenderRewards;
    std::vector<Ref<LineItemAdjustmentDto>> InviteAcceptedReceiverRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds one reward, not a list. IsFeatureActive starts as false, so a record that was never filled
// in reads as inactive.
struct SocialInvitesLimitedTimeRewardResponse : Record {
    Ref<LineItemAdjustmentDto> Reward;
    std::optional<DateTime> EndTime;
    bool IsFeatureActive = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialInvitesResponse : Record {
    Ref<SocialInvitesCampaignDto> ActiveCampaign;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
