// An entry in the player's inbox, such as a gift, a result, a message or an invitation.
#pragma once
#include "base/culture.h"
#include "base/order.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/commodity_model.h"

namespace Kindrel {
struct LedgerEntryType;
}

namespace Lexaro {

struct GameRoomModel;

enum class InboxTemplateType : int32_t {
    DEFAULT = 0,
    AVATAR = 2,
    FACEBOOK = 3,
    ARENA = 20,
    DUELS,
    MOTD,
    DAILY,
    LEAGUE,
    UNCLAIMED_PRIZE_BOX,
    DAILY_REWARD,
    DPC_REWARD,
    ADS_REWARD,
    CUSTOMER_SERVICE_CREDIT,
    QUEST,
    FREE_WELCOME_GIFT,
    DAILY_PUZZLE_EXTRA_REWARD,
    LEXARO_MASTERS_TILE,
    GAMEROOMS_MOTD,
    GAMEROOMS_INVITE,
    CARD_PACK,
};
ENUM_NAMES(InboxTemplateType, DEFAULT, AVATAR, FACEBOOK, ARENA, DUELS, MOTD, DAILY, LEAGUE,
    UNCLAIMED_PRIZE_BOX, DAILY_REWARD, DPC_REWARD, ADS_REWARD, CUSTOMER_SERVICE_CREDIT, QUEST,
    FREE_WELCOME_GIFT, DAILY_PUZZLE_EXTRA_REWARD, LEXARO_MASTERS_TILE, GAMEROOMS_MOTD, GAMEROOMS_INVITE,
    CARD_PACK)

struct InboxModel : Object {
    Text Id;
    InboxTemplateType TemplateType{};
    Ref<LedgerEntryType> LedgerType;  // the reason for the entry
    DateTime CreatedOn;
    int SortIndex = 0;
    int64_t SecondarySortIndex = 0;
    std::vector<Ref<HarbixRewardModel>> Rewards;

    int AvatarId = 0;  // the sender's user id
    Text Message, SubMessage, StyleId;
    AssetConfig Image, AssetBackground, AssetMaterial;
    Ref<CompressedImageDto> Logo;

    // Only for the results of arenas and leagues.
    int ArenaTierId = 0, ArenaRank = 0, ArenaTrophyQuantity = 0, LeagueTierId = 0;
    Text ArenaInstanceId;
    std::optional<DateTime> ArenaCreateDate;

    bool IsMessage = false;  // there is nothing to claim
    bool IsCollected = false;  // the server has accepted the claim, or hasn't answered yet

    // Only for invitations to game rooms.
    bool IsInvite = false, IsInviteDeclined = false;
    Text GameRoomId;
    Ref<Lexaro::GameRoomModel> GameRoomModel;

    bool CanCollectAll() const { return TemplateType != InboxTemplateType::ARENA && !IsInvite; }
    bool HasChest() const {
        return std::ranges::any_of(Rewards, [](auto& reward) { return reward->IsChest(); });
    }

    bool Equals(const InboxModel& other) const { return Id == other.Id; }
    // With equal indexes, newer entries come first.
    int CompareTo(const InboxModel& other) const {
        auto order = std::tie(SortIndex, SecondarySortIndex, other.CreatedOn) <=>
            std::tie(other.SortIndex, other.SecondarySortIndex, CreatedOn);
        return order != 0 ? Sign(order) : Sign(Culture::Current().Compare(Id, other.Id));
    }
};

struct InboxUpdatedEvent : SingletonEvent<InboxUpdatedEvent> {};

struct InboxSubscriberEvent : SingletonEvent<InboxSubscriberEvent> {
    int Tickets = 0;  // that the player can claim in the inbox
};

}
