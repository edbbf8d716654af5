// Records for users, their friends and their messages. This game doesn't use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

// Held only through Ref below, so declarations are enough. EquippedVanityItems and Message are
// also member names, which is why the members that hold them write the type with its namespace in
// front.
struct EquippedVanityItems;
struct IncentiveModel;
struct InventoryInfo;
struct Message;
struct PresenceDto;
struct UserBehaviorDto;

struct BlockListItem : Record {
    int Id = 0;
    Text Name;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    DateTime Created;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlockListItemsResponse : Record {
    std::vector<Ref<BlockListItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// PlayerType names both a type and a member, so the type is qualified; unqualified, the name would
// mean one thing before the member's declaration and another after it, which C++ doesn't allow.
// The braces give the enum its zero value.
struct BuddyListItem : Record {
    int Id = 0;
    Text Name;
    Text DisplayName;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    DateTime LastPlayed;
    DateTime LastPlayedTogether;
    ::Kindrel::PlayerType PlayerType{};
    int Level = 0;
    Ref<::Kindrel::EquippedVanityItems> EquippedVanityItems;
    Ref<PresenceDto> Presence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuddyListItemsResponse : Record {
    std::vector<Ref<BuddyListItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendDto : Record {
    int64_t FacebookUid = 0;
    Text FacebookName;
    // Can be empty, so test it before use; FacebookUid has no empty state and is 0 until set.
    std::optional<int> UserId;
    Text Name;
    DateTime AddedDate;
    DateTime LastActiveDate;
    bool HasDevice = false;
    Text PictureUrlLarge;
    std::optional<int> Level;
    Ref<::Kindrel::EquippedVanityItems> EquippedVanityItems;
    Text DisplayName;
    Ref<PresenceDto> Presence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendListRequest : Record {
    Text FacebookAccessToken;
    bool IncludeInvitableFriends = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InvitableFriendDto : Record {
    Text InviteToken;
    Text Name;
    Text PictureUrl;
    std::vector<Ref<IncentiveModel>> Incentives;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendListResponse : Record {
    std::vector<Ref<FriendDto>> Friends;
    std::vector<Ref<InvitableFriendDto>> InvitableFriends;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AttachmentCreateRequest : Record {
    // Text rather than bytes, so the content must be encoded before it is put here. Base64 turns
    // every 3 bytes into 4 characters, with padding at the end: 100 bytes need 34 groups, or 136
    // characters.
    Text Base64Payload;
    Text MimeType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatMessageEvent : Record {
    // A reference to a whole record, whereas Message in MessageCreateRequest is only text.
    Ref<::Kindrel::Message> Message;
    int ConversationWithUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MessageCreateRequest : Record {
    Text ConverationId;
    int RecipientUserId = 0;
    Text Message;
    Ref<AttachmentCreateRequest> Attachment;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CorvaneIdentityUpdateRequest : Record {
    Text SsoToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetLoadTestUsersResponse : Record {
    std::vector<int> UserIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TokenRequest : Record {
    Text Currency;
    bool IsSandbox = false;
    OrderedMap<Text, Text> CustomParameters;
    Text ReturnUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TokenResponse : Record {
    Text Token;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DemographicInfo : Record {
    // Empty marks a coordinate that wasn't given. That matters because 0 is a real value, on the
    // equator for latitude and at the prime meridian for longitude. Lat and Lng are set
    // separately, so check both before using them as a point.
    std::optional<double> Lat;
    std::optional<double> Lng;
    Text Gender;
    std::optional<int> Age;
    Text Ethnicity;
    Text Segment;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedNameDto : Record {
    Text SuggestedName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserBanStatus : Record {
    bool IsBanned = false;
    // The record stores the date without comparing it to the clock: a date in the past leaves
    // IsBanned true until something sets it to false.
    std::optional<DateTime> ExpiryDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserGetResponse : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    Text Email;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    // Optional here but a plain int64_t in FriendDto, so a copy into FriendDto has to choose a
    // value, such as 0, when this is empty.
    std::optional<int64_t> FacebookUid;
    bool FacebookTimelineEnabled = false;
    int BonusRollCount = 0;
    bool IsGuest = false;
    bool IsNameAutoGenerated = false;
    bool PromotedBuddiesEnabled = false;
    std::vector<Ref<UserBehaviorDto>> Behaviors;
    bool PresenceEnabled = false;
    std::optional<DateTime> FirstLoginDate;
    bool PvPWageringInvitesEnabled = false;
    int OnboardingStep = 0;
    bool BanFromChatApplied = false;
    std::optional<DateTime> BanFromChatExpiryDate;
    // Keeps one status per text key. BanFromChatApplied and BanFromChatExpiryDate are members of
    // their own, and setting them doesn't update this map, nor the other way round.
    OrderedMap<Text, Ref<UserBanStatus>> BanStatuses;
    bool HasUserUploadedAvatar = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Doesn't derive from UserGetResponse, though it repeats many of its members, so a change to a
// shared member has to be made in both structs. Inventory is the only member that UserGetResponse
// lacks.
struct V3UserGetResponse : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    Text Email;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    std::optional<int64_t> FacebookUid;
    bool FacebookTimelineEnabled = false;
    bool IsGuest = false;
    bool IsNameAutoGenerated = false;
    std::vector<Ref<InventoryInfo>> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Harbix {

struct ProfilePictureUrlModel : Record {
    Text Url;
    Text CacheKey;
    // Empty when no expiry is given; test it before comparing dates.
    std::optional<DateTime> ExpiryDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
