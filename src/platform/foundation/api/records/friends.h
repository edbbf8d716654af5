#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct EquippedVanityItems;
struct IncentiveModel;
struct PresenceDto;

struct BlockListIdsResponse : Record {
    std::vector<int> Ids;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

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

struct BlockListRequest : Record {
    std::optional<int> BuddyId;
    Text BuddyName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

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

}
