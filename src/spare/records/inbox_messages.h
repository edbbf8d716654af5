// Records for an inbox with messages and rewards. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Forward declarations are enough because the records below hold these types only through Ref.
// Code that reads their members needs the full definitions.
struct GrantedRewardDto;
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct RewardInboxItemTypeV2;

struct CallToActionDto : Record {
    Text Title;
    Text Link;

    // Defined by the matching RECORD line in the source file. A type without that definition fails
    // to link, because recordType() refers to it.
    static const RecordType record;
    // Being virtual, this gives the table of the actual type even when the caller holds only a
    // Record reference.
    const RecordType& recordType() const override { return record; }
};

struct DeeplinkMessageDto : Record {
    Text Id;
    DateTime Timestamp;
    Text Title;
    Text Description;
    Text ThumbnailUrl;
    bool IsRead = false;
    Ref<CallToActionDto> Deeplink;
    // Not optional, so a date that was never set is a default DateTime and can't be told apart by
    // an empty state.
    DateTime ExpirationDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has neither the IsRead flag nor the expiry date that the mail and deeplink records carry.
struct RewardMessageDto : Record {
    Text Id;
    DateTime Timestamp;
    Text Title;
    Text Description;
    Text ThumbnailUrl;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    OrderedMap<Text, Text> DisplayDetails;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MailMessageDto : Record {
    Text Id;
    DateTime Timestamp;
    Text Title;
    Text Description;
    Text ThumbnailUrl;
    bool IsRead = false;
    Text BannerUrl;
    Text Body;
    Ref<CallToActionDto> Action;
    DateTime ExpirationDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InboxResponse : Record {
    std::vector<Ref<RewardMessageDto>> Rewards;
    std::vector<Ref<MailMessageDto>> Mail;
    std::vector<Ref<DeeplinkMessageDto>> Deeplinks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardMessageDtoV2 : Record {
    Text Id;
    DateTime Timestamp;
    Text Title;
    Text Description;
    Text ThumbnailUrl;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Ref<RewardInboxItemTypeV2> ItemType;
    OrderedMap<Text, Text> DisplayDetails;
    // Optional, unlike ExpirationDate in the other messages, so test it before reading the date.
    std::optional<DateTime> ExpiresOn;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Only Rewards changes its element type from InboxResponse; mail and deeplinks share their record
// types with it.
struct InboxResponseV2 : Record {
    std::vector<Ref<RewardMessageDtoV2>> Rewards;
    std::vector<Ref<MailMessageDto>> Mail;
    std::vector<Ref<DeeplinkMessageDto>> Deeplinks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BatchClaimRewardsRequest : Record {
    std::vector<Text> RewardIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BatchClaimRewardsResponse : Record {
    // A list of its own, apart from the one in the request. Nothing here ties its positions to
    // those in RewardsReceived.
    std::vector<Text> RewardIds;
    std::vector<Ref<GrantedRewardDto>> RewardsReceived;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
