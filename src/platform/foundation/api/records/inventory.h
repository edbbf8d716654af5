// Records for what players own, for changes of it, and for the reasons of these changes.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/inventory.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/scrambled_int.h"

namespace Kindrel {

// A default object stands for a quantity of 0 that isn't consumable and has no mapped value.
struct CommodityCredit : Record {
    CommodityItemType ItemType{};
    int Quantity = 0;
    int CommodityId = 0;
    // Optional, so that a missing value can be told from a mapped value of 0.
    std::optional<int> MappedValue;
    Text MappedType;
    Text CommodityKey;
    Text CategoryKey;
    int CommodityCategoryId = 0;
    Text CommodityCategoryName;
    Text Name;
    Text PluralName;
    bool IsConsumable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same members as LedgerEntryType below, but is a separate type with its own table.
// CommodityCreditRequest takes this one, so the two can't be exchanged for each other.
struct LedgerEntryTypeDto : Record {
    Text InternalValue;
    Text QuellonTransactionType;
    std::optional<int> LegacyValue;
    // Refers to the same type, so a subtype can have a subtype in turn. Code that follows the
    // chain must stop at null.
    Ref<LedgerEntryTypeDto> QuellonTransactionSubType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReferenceType : Record {
    Text InternalValue;         // the name of the constant below
    Text QuellonReferenceType;  // its name in analytics
    // Optional, because 0 would otherwise look the same as no value.
    std::optional<int> LegacyValue;

    // The types of things that a ledger entry can refer to. They must not be used by the initialisers of
    // other static objects, which may run earlier.
    static const Ref<ReferenceType> Game, Invite, Offer, AchievementSet, OfferwallConversion,
        RewardedVideoPlacement, User, PromoLaunch, Tournament, AchievementV4, SinglePlayerLevel, Gift,
        CommoditySetExchange, StatSeason, SitAndGo, CommunityEvent, Tower, RankedPlaySeason, Team,
        TeamPrizeLeaderboard, GiftBox, TournamentSeason, RmsSeason, RankedPlaySeasonV2, StoreListingName,
        PvPWageringTier, PrizeBox, BossChallenge, TreeClimb, Maze, BuffId, ClubId, Scratcher, Pellion,
        Progression, InboxMessage, SocialInviteCampaign, Campaigns, DailyLoginBonus, PurchaseId, LevelUp,
        RotatingShop, GoalClimb, TownBuilding, Collections, CollectionsAlbum, CollectionsSet, Gacha, Arenas,
        Unknown;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Asks for a quantity of one commodity for one user, together with the ledger entry type and the
// reference that give the reason. The struct checks nothing itself: a default request has user 0
// and quantity 0.
struct CommodityCreditRequest : Record {
    int UserId = 0;
    Text CommodityKey;
    int Quantity = 0;
    Ref<LedgerEntryTypeDto> LedgerEntryType;
    Text Memo;
    // The type is written with its namespace because the member has the same name and hides the
    // type inside the struct. ReferenceAction below needs this too.
    Ref<::Kindrel::ReferenceType> ReferenceType;
    Text ReferenceId;
    // Absent if no action is given, which differs from the first value of the enum.
    std::optional<::Kindrel::ReferenceAction> ReferenceAction;
    InventoryItemType ItemType{};
    Text TransactionId;
    std::vector<Text> Tags;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameTransactionAnalyticsData : Record {
    Text ReferenceSubType;
    Text ReferenceSubType2;
    Text ReferenceSubType3;
    Text ReferencePlayId;
    Text ReferenceGlobalId;
    Text ItemInstanceId;
    Text PromoId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// One changed commodity with its quantity. It is also the base of GrantedLineItemAdjustmentDto, so
// a new member here appears there too and must keep its number below 101.
struct LineItemAdjustmentDto : Record {
    Text CommodityKey;
    // A ScrambledInt, not an int, so its entry in inventory.cpp has to use Scrambled. The same
    // holds for the other members of this type below.
    ScrambledInt Quantity;
    std::vector<Text> Tags;
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds the ids of the instances to the line item.
struct GrantedLineItemAdjustmentDto : LineItemAdjustmentDto {
    std::vector<Text> CommodityInstanceIds;

    static const RecordType record;
    // Must be overridden again here. With the one inherited from LineItemAdjustmentDto, the object
    // would present the table of its base, which doesn't have CommodityInstanceIds.
    const RecordType& recordType() const override { return record; }
};

// Similar to LineItemAdjustmentDto, but with a category and an item type, without tags, and with a
// plain int as the quantity.
struct RewardModel : Record {
    Text CommodityKey;
    Text CategoryKey;
    int Quantity = 0;
    CommodityItemType ItemType{};
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GrantedRewardDto : RewardModel {
    std::vector<Text> CommodityInstanceIds;

    static const RecordType record;
    // Overridden for the same reason as in GrantedLineItemAdjustmentDto: the table of RewardModel
    // lacks the instance ids.
    const RecordType& recordType() const override { return record; }
};

// Keeps both quantities of a commodity side by side, so that a reader can work out the difference:
// with 10 as the original and 7 as the actual quantity, it is 3. The struct itself doesn't
// calculate or check this.
struct PartialAdjustmentDto : Record {
    Text CommodityKey;
    ScrambledInt OriginalQuantity;
    ScrambledInt ActualQuantity;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Groups the line items of a change with the instance ids and the partial adjustments. The three
// collections are filled independently of each other, and nothing here keeps them in step.
struct InventoryAdjustmentDto : Record {
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;
    // One key can have several ids, hence a list for each key.
    OrderedMap<Text, std::vector<Text>> CommodityInstanceIds;
    std::vector<Ref<PartialAdjustmentDto>> PartialAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InventoryExtraData : Record {
    // The values are raw bytes. Their format isn't recorded here, so a reader has to know it for
    // the key in question.
    OrderedMap<Text, Bytes> Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserInventoryLineItemDto : Record {
    ScrambledInt Count;
    DateTime Modified;
    // Unlike Modified, the two dates below can be absent and must be tested before they are read.
    std::optional<DateTime> RechargeDate;
    std::optional<DateTime> Created;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The items are looked up by a text key. An item that isn't owned may have no entry at all, so a
// lookup has to allow for that as well as for a Count of 0.
struct InventoryResponse : Record {
    OrderedMap<Text, Ref<UserInventoryLineItemDto>> OwnedItems;
    int64_t Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Combines an inventory with the adjustments and extra data. The three are separate references, so
// test each for null: a null Inventory isn't the same as one without items.
struct InventoryTransactionResponse : Record {
    Ref<InventoryResponse> Inventory;
    Ref<InventoryAdjustmentDto> Adjustments;
    Ref<InventoryExtraData> ExtraData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The counterpart of LedgerEntryTypeDto, with a subtype of its own type. Keep the members and
// numbers of both alike when you change one.
struct LedgerEntryType : Record {
    Text InternalValue;
    Text QuellonTransactionType;
    std::optional<int> LegacyValue;
    Ref<LedgerEntryType> QuellonTransactionSubType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
