#include "platform/foundation/api/records/friends.h"

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

const RecordType BlockListIdsResponse::record = RecordType::Of<BlockListIdsResponse>("BlockListIdsResponse", nullptr, {
    {1, "Ids", &BlockListIdsResponse::Ids},
});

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

const RecordType BlockListRequest::record = RecordType::Of<BlockListRequest>("BlockListRequest", nullptr, {
    {1, "BuddyId", &BlockListRequest::BuddyId},
    {2, "BuddyName", &BlockListRequest::BuddyName},
});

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

const RecordType FriendListResponse::record = RecordType::Of<FriendListResponse>("FriendListResponse", nullptr, {
    {1, "Friends", &FriendListResponse::Friends},
    {2, "InvitableFriends", &FriendListResponse::InvitableFriends},
});

}
