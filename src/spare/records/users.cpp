/*
 * Sets up the field tables for user, friend, message and token records, plus one record in the
 * Harbix namespace. Each table is built by RecordType::Of and handed out by that type's
 * recordType(). The tables are written out in full: a name for the record, then one row per field
 * with its number, name and member pointer. Adding a member to a struct doesn't add it to the
 * table; it needs a row here as well.
 */
#include "spare/records/users.h"

#include "platform/foundation/api/records/messages.h"
#include "platform/foundation/api/records/users.h"
#include "spare/records/commodities.h"
#include "spare/records/community_events.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

// A row ties a number and a name to a member. The pointer gives the member's type, so the row
// doesn't state it: row 5 makes Created a DateTime field. The compiler checks the pointer but not
// the string, so renaming a member means changing the string by hand if the two are to match.
const RecordType BlockListItem::record = RecordType::Of<BlockListItem>("BlockListItem", nullptr, {
    {1, "Id", &BlockListItem::Id},
    {2, "Name", &BlockListItem::Name},
    {3, "PictureUrlSmall", &BlockListItem::PictureUrlSmall},
    {4, "PictureUrlMedium", &BlockListItem::PictureUrlMedium},
    {5, "Created", &BlockListItem::Created},
});

const RecordType BlockListItemsResponse::record = RecordType::Of<BlockListItemsResponse>("BlockListItemsResponse", nullptr, {
    {1, "Items", &BlockListItemsResponse::Items},
});

// Much like FriendDto but numbered differently: DisplayName is 3 here and 11 there, Level is 10
// here and 9 there. Rows can't be copied between the two without renumbering.
const RecordType BuddyListItem::record = RecordType::Of<BuddyListItem>("BuddyListItem", nullptr, {
    {1, "Id", &BuddyListItem::Id},
    {2, "Name", &BuddyListItem::Name},
    {3, "DisplayName", &BuddyListItem::DisplayName},
    {4, "PictureUrlSmall", &BuddyListItem::PictureUrlSmall},
    {5, "PictureUrlMedium", &BuddyListItem::PictureUrlMedium},
    {6, "PictureUrlLarge", &BuddyListItem::PictureUrlLarge},
    {7, "LastPlayed", &BuddyListItem::LastPlayed},
    {8, "LastPlayedTogether", &BuddyListItem::LastPlayedTogether},
    {9, "PlayerType", &BuddyListItem::PlayerType},
    {10, "Level", &BuddyListItem::Level},
    {11, "EquippedVanityItems", &BuddyListItem::EquippedVanityItems},
    {12, "Presence", &BuddyListItem::Presence},
});

const RecordType BuddyListItemsResponse::record = RecordType::Of<BuddyListItemsResponse>("BuddyListItemsResponse", nullptr, {
    {1, "Items", &BuddyListItemsResponse::Items},
});

// FacebookUid and UserId are separate fields, 1 and 3, and only UserId is optional, so an entry
// can hold the first without the second.
const RecordType FriendDto::record = RecordType::Of<FriendDto>("FriendDto", nullptr, {
    {1, "FacebookUid", &FriendDto::FacebookUid},
    {2, "FacebookName", &FriendDto::FacebookName},
    {3, "UserId", &FriendDto::UserId},
    {4, "Name", &FriendDto::Name},
    {5, "AddedDate", &FriendDto::AddedDate},
    {6, "LastActiveDate", &FriendDto::LastActiveDate},
    {7, "HasDevice", &FriendDto::HasDevice},
    {8, "PictureUrlLarge", &FriendDto::PictureUrlLarge},
    {9, "Level", &FriendDto::Level},
    {10, "EquippedVanityItems", &FriendDto::EquippedVanityItems},
    {11, "DisplayName", &FriendDto::DisplayName},
    {12, "Presence", &FriendDto::Presence},
});

const RecordType FriendListRequest::record = RecordType::Of<FriendListRequest>("FriendListRequest", nullptr, {
    {1, "FacebookAccessToken", &FriendListRequest::FacebookAccessToken},
    {2, "IncludeInvitableFriends", &FriendListRequest::IncludeInvitableFriends},
});

const RecordType InvitableFriendDto::record = RecordType::Of<InvitableFriendDto>("InvitableFriendDto", nullptr, {
    {1, "InviteToken", &InvitableFriendDto::InviteToken},
    {2, "Name", &InvitableFriendDto::Name},
    {3, "PictureUrl", &InvitableFriendDto::PictureUrl},
    {4, "Incentives", &InvitableFriendDto::Incentives},
});

// Two lists with different element types, so an entry can't simply move from one to the other:
// InvitableFriendDto has an InviteToken and no user id, while FriendDto has a UserId and no token.
const RecordType FriendListResponse::record = RecordType::Of<FriendListResponse>("FriendListResponse", nullptr, {
    {1, "Friends", &FriendListResponse::Friends},
    {2, "InvitableFriends", &FriendListResponse::InvitableFriends},
});

const RecordType AttachmentCreateRequest::record = RecordType::Of<AttachmentCreateRequest>("AttachmentCreateRequest", nullptr, {
    {1, "Base64Payload", &AttachmentCreateRequest::Base64Payload},
    {2, "MimeType", &AttachmentCreateRequest::MimeType},
});

// Field 1 is a Message record here, while Message in MessageCreateRequest is plain text under
// number 3; the shared name doesn't make them the same type.
const RecordType ChatMessageEvent::record = RecordType::Of<ChatMessageEvent>("ChatMessageEvent", nullptr, {
    {1, "Message", &ChatMessageEvent::Message},
    {2, "ConversationWithUserId", &ChatMessageEvent::ConversationWithUserId},
});

// Attachment is a nested record, field 4, whose own table numbers its fields from 1 again. A
// number identifies a field only within its own table.
const RecordType MessageCreateRequest::record = RecordType::Of<MessageCreateRequest>("MessageCreateRequest", nullptr, {
    {1, "ConverationId", &MessageCreateRequest::ConverationId},
    {2, "RecipientUserId", &MessageCreateRequest::RecipientUserId},
    {3, "Message", &MessageCreateRequest::Message},
    {4, "Attachment", &MessageCreateRequest::Attachment},
});

const RecordType CorvaneIdentityUpdateRequest::record = RecordType::Of<CorvaneIdentityUpdateRequest>("CorvaneIdentityUpdateRequest", nullptr, {
    {1, "SsoToken", &CorvaneIdentityUpdateRequest::SsoToken},
});

const RecordType GetLoadTestUsersResponse::record = RecordType::Of<GetLoadTestUsersResponse>("GetLoadTestUsersResponse", nullptr, {
    {1, "UserIds", &GetLoadTestUsersResponse::UserIds},
});

const RecordType TokenRequest::record = RecordType::Of<TokenRequest>("TokenRequest", nullptr, {
    {1, "Currency", &TokenRequest::Currency},
    {2, "IsSandbox", &TokenRequest::IsSandbox},
    {3, "CustomParameters", &TokenRequest::CustomParameters},
    {4, "ReturnUrl", &TokenRequest::ReturnUrl},
});

const RecordType TokenResponse::record = RecordType::Of<TokenResponse>("TokenResponse", nullptr, {
    {1, "Token", &TokenResponse::Token},
});

const RecordType DemographicInfo::record = RecordType::Of<DemographicInfo>("DemographicInfo", nullptr, {
    {1, "Lat", &DemographicInfo::Lat},
    {2, "Lng", &DemographicInfo::Lng},
    {3, "Gender", &DemographicInfo::Gender},
    {4, "Age", &DemographicInfo::Age},
    {5, "Ethnicity", &DemographicInfo::Ethnicity},
    {6, "Segment", &DemographicInfo::Segment},
});

const RecordType SuggestedNameDto::record = RecordType::Of<SuggestedNameDto>("SuggestedNameDto", nullptr, {
    {1, "SuggestedName", &SuggestedNameDto::SuggestedName},
});

// Describes the values of BanStatuses, field 21 of UserGetResponse.
const RecordType UserBanStatus::record = RecordType::Of<UserBanStatus>("UserBanStatus", nullptr, {
    {1, "IsBanned", &UserBanStatus::IsBanned},
    {2, "ExpiryDate", &UserBanStatus::ExpiryDate},
});

// Numbers run from 1 to 22 in step with the member order of the struct. A new field can take 23
// and leave the others alone; putting it in the middle and renumbering would shift those after it,
// so a new row at 10 would move BonusRollCount to 11.
const RecordType UserGetResponse::record = RecordType::Of<UserGetResponse>("UserGetResponse", nullptr, {
    {1, "UserId", &UserGetResponse::UserId},
    {2, "Name", &UserGetResponse::Name},
    {3, "DisplayName", &UserGetResponse::DisplayName},
    {4, "Email", &UserGetResponse::Email},
    {5, "PictureUrlSmall", &UserGetResponse::PictureUrlSmall},
    {6, "PictureUrlMedium", &UserGetResponse::PictureUrlMedium},
    {7, "PictureUrlLarge", &UserGetResponse::PictureUrlLarge},
    {8, "FacebookUid", &UserGetResponse::FacebookUid},
    {9, "FacebookTimelineEnabled", &UserGetResponse::FacebookTimelineEnabled},
    {10, "BonusRollCount", &UserGetResponse::BonusRollCount},
    {11, "IsGuest", &UserGetResponse::IsGuest},
    {12, "IsNameAutoGenerated", &UserGetResponse::IsNameAutoGenerated},
    {13, "PromotedBuddiesEnabled", &UserGetResponse::PromotedBuddiesEnabled},
    {14, "Behaviors", &UserGetResponse::Behaviors},
    {15, "PresenceEnabled", &UserGetResponse::PresenceEnabled},
    {16, "FirstLoginDate", &UserGetResponse::FirstLoginDate},
    {17, "PvPWageringInvitesEnabled", &UserGetResponse::PvPWageringInvitesEnabled},
    {18, "OnboardingStep", &UserGetResponse::OnboardingStep},
    {19, "BanFromChatApplied", &UserGetResponse::BanFromChatApplied},
    {20, "BanFromChatExpiryDate", &UserGetResponse::BanFromChatExpiryDate},
    {21, "BanStatuses", &UserGetResponse::BanStatuses},
    {22, "HasUserUploadedAvatar", &UserGetResponse::HasUserUploadedAvatar},
});

// Agrees with UserGetResponse only for fields 1 to 9. From there the numbers part: 10 is
// BonusRollCount there and IsGuest here, 11 is IsGuest there and IsNameAutoGenerated here, 12 is
// IsNameAutoGenerated there and Inventory here. Numbers from one table must not be looked up in
// the other.
const RecordType V3UserGetResponse::record = RecordType::Of<V3UserGetResponse>("V3UserGetResponse", nullptr, {
    {1, "UserId", &V3UserGetResponse::UserId},
    {2, "Name", &V3UserGetResponse::Name},
    {3, "DisplayName", &V3UserGetResponse::DisplayName},
    {4, "Email", &V3UserGetResponse::Email},
    {5, "PictureUrlSmall", &V3UserGetResponse::PictureUrlSmall},
    {6, "PictureUrlMedium", &V3UserGetResponse::PictureUrlMedium},
    {7, "PictureUrlLarge", &V3UserGetResponse::PictureUrlLarge},
    {8, "FacebookUid", &V3UserGetResponse::FacebookUid},
    {9, "FacebookTimelineEnabled", &V3UserGetResponse::FacebookTimelineEnabled},
    {10, "IsGuest", &V3UserGetResponse::IsGuest},
    {11, "IsNameAutoGenerated", &V3UserGetResponse::IsNameAutoGenerated},
    {12, "Inventory", &V3UserGetResponse::Inventory},
});

}

namespace Harbix {

// This definition sits in Harbix because the struct does; inside Kindrel the unqualified name
// wouldn't find it. The name passed to Of carries no namespace, so by itself it can't tell this
// record from one with the same name in Kindrel.
const RecordType ProfilePictureUrlModel::record = RecordType::Of<ProfilePictureUrlModel>("ProfilePictureUrlModel", nullptr, {
    {1, "Url", &ProfilePictureUrlModel::Url},
    {2, "CacheKey", &ProfilePictureUrlModel::CacheKey},
    {3, "ExpiryDate", &ProfilePictureUrlModel::ExpiryDate},
});

}
