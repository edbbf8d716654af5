// Records for commodities, for what players own, and for card packs, chests and scratchers. This game doesn't
// use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct CollectionsOwnedItemPackDto;
struct CollectionsPlayerAlbumDto;
struct GachaDrawStateDto;
struct InventoryAdjustmentDto;
struct LineItemAdjustmentDto;
struct PrizeBoxContentDto;
struct PrizeBoxLootDto;
struct RewardInboxEntryDto;
struct TimeLimitedSaleModel;
struct UserBuffDto;

// Carries the server's time beside the buff, so a reader can measure the buff's times against that
// clock instead of the device's own.
struct UserBuffResponse : Record {
    Ref<UserBuffDto> UserBuff;
    DateTime CurrentServerTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsOwnedItemPacksResponse : Record {
    std::vector<Ref<CollectionsOwnedItemPackDto>> OwnedPacks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsPlayerAlbumResponse : Record {
    Ref<CollectionsPlayerAlbumDto> Album;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Identifies a commodity by Text keys and has no numeric id, unlike BasicCommodityInfo and
// CommodityInfoDto. Two of its fields are keys of further commodities, one for the cap and one for
// the recharge amount.
struct BaseCommodityDto : Record {
    Text Key;
    Text CategoryKey;
    Text Name;
    Text PluralName;
    bool HardCapped = false;
    // Optional, so a missing cap is distinct from a cap of 0. HardCapped and SoftCapped are
    // separate flags, and nothing in the struct ties them to whether Cap is set; check the
    // optional before reading it.
    std::optional<int> Cap;
    Text CapIncreaseCommodityKey;
    // The amount, the time and the epoch are optional one by one, so code must be ready for one to
    // be set without the others.
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool SoftCapped = false;
    Text DlcKey;
    std::optional<DateTime> RechargeEpoch;
    Text RechargeAmountIncreaseCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Serves as a record in its own right and as the base of InventoryInfo. A field added here
// therefore also appears in each inventory entry, and its number must stay clear of those that
// InventoryInfo uses.
struct BasicCommodityInfo : Record {
    int CommodityId = 0;
    Text CommodityName;
    Text CommodityMappedType;
    std::optional<int> CommodityMappedValue;
    Text CommodityKey;
    Text CategoryKey;
    bool IsConsumable = false;
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    Text DlcKey;
    Text PluralName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommoditiesResponse : Record {
    std::vector<Ref<BasicCommodityInfo>> Commodities;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes one offer: what is sold, how many, and which commodity it is priced in. The
// Denomination fields repeat the id, name, key and category key for the commodity that pays, so
// the two sets are easy to mix up.
struct CommodityInfoDto : Record {
    std::optional<int> MappedValue;
    Text MappedType;
    int PriceCategoryId = 0;
    int CommodityPriceId = 0;
    int CommodityId = 0;
    Text CommodityKey;
    Text CategoryKey;
    int CommodityCategoryId = 0;
    Text CommodityCategoryName;
    Text Name;
    int Quantity = 0;
    int SortOrder = 0;
    int DenominationCommodityId = 0;
    Text DenominationCommodityName;
    Text DenominationCommodityKey;
    Text DenominationCommodityCategoryKey;
    // A Decimal, whereas Quantity is an int, so the price can have a fractional part that would be
    // lost if it were copied into an int.
    Decimal Price;
    Text IAPSku;
    std::optional<int> ABVariantId;
    // An optional int and not an enum, unlike ItemType below, so the type puts no limit on the
    // values and leaves their meaning to the reader.
    std::optional<int> BannerType;
    Text BannerText;
    bool IsOnSale = false;
    Text Subtitle;
    CommodityItemType ItemType{};
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool IsConsumable = false;
    // Unset and 0 are different states here; testing the value without first testing the optional
    // would merge them.
    std::optional<int> MaxPurchasesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Groups the offers in a map from an int to a list. CommodityListResponse has the same kind of
// offers in one flat list, so code that walks both needs an extra loop here.
struct CommodityListAllResponse : Record {
    OrderedMap<int, std::vector<Ref<CommodityInfoDto>>> PriceCategories;
    Ref<TimeLimitedSaleModel> ActiveSale;
    // Plain counts keyed by int. Since an id may have no entry, a lookup has to cope with an
    // absent key as well as with a stored 0.
    OrderedMap<int, int> UserPurchaseCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityListResponse : Record {
    std::vector<Ref<CommodityInfoDto>> Commodities;
    Ref<TimeLimitedSaleModel> ActiveSale;
    OrderedMap<int, int> UserPurchaseCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Keys the commodities by Text, and each BaseCommodityDto also carries a Key of its own. The
// struct doesn't enforce that the two agree.
struct CommodityManifestV2Response : Record {
    OrderedMap<Text, Ref<BaseCommodityDto>> AllCommodities;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityMetadata : Record {
    Text Key;
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaDrawRequest : Record {
    std::vector<Ref<LineItemAdjustmentDto>> ExpectedCost;
    // An unset value can be told apart from an explicit 0 or 1, so a sender that leaves it out
    // hasn't asked for any particular number.
    std::optional<int> Times;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The inner half of a two-level state. GachaStateResponse maps a Text to one of these, and
// DrawState maps another Text to a draw state, so reaching a single state takes two keys.
struct GachaEventStateDto : Record {
    OrderedMap<Text, Ref<GachaDrawStateDto>> DrawState;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaStateResponse : Record {
    OrderedMap<Text, Ref<GachaEventStateDto>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The one record in this header that extends another data record: an entry has all the fields of
// BasicCommodityInfo plus the quantity and dates that are added here.
struct InventoryInfo : BasicCommodityInfo {
    int Quantity = 0;
    std::optional<DateTime> RechargeStartTime;
    std::optional<DateTime> ModifiedDate;
    std::optional<DateTime> CreationDate;

    // Hides the record inherited from BasicCommodityInfo. Without this member and the override
    // below it, an InventoryInfo would report its base's description, which doesn't list the four
    // fields above.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Gifts and items are kept apart in two lists of the same entry type. An entry has no field that
// says which list it came from, so merging them loses that.
struct InventoryGetResponse : Record {
    std::vector<Ref<InventoryInfo>> Gifts;
    std::vector<Ref<InventoryInfo>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Refers to its box type by a Text id instead of holding a PrizeBoxTypeDto, whose Id is also a
// Text. The contents are PrizeBoxContentDto entries, a different type from the PrizeBoxLootDto
// entries of the box type.
struct PrizeBoxSnapshotDto : Record {
    Text Id;
    Text PrizeBoxTypeId;
    std::vector<Ref<PrizeBoxContentDto>> Contents;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypeDto : Record {
    Text Id;
    Text Name;
    std::vector<Ref<PrizeBoxLootDto>> Loot;
    Text ClosedImage;
    Text OpenedImage;
    Text PluralName;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypeResponse : Record {
    Ref<PrizeBoxTypeDto> PrizeBoxType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypesResponse : Record {
    std::vector<Ref<PrizeBoxTypeDto>> PrizeBoxTypes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddRewardInboxRequest : Record {
    Ref<RewardInboxEntryDto> Entry;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedeemScratcherResponse : Record {
    Ref<InventoryAdjustmentDto> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Entries are RewardInboxEntryDto, the type that AddRewardInboxRequest sends, and not the
// RewardInboxEntryModel of calendar_events.h.
struct RewardInboxResponse : Record {
    std::vector<Ref<RewardInboxEntryDto>> UnclaimedRewards;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Maps each Text key to one InventoryAdjustmentDto, the same type that RedeemScratcherResponse
// holds singly.
struct ScratcherManifestResponse : Record {
    OrderedMap<Text, Ref<InventoryAdjustmentDto>> ScratcherInventoryAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A map of maps: an entry with outer key a, inner key b and value 2 means 2 is stored for b within
// a. The same inner key may occur under several outer keys, so a total for one inner key has to be
// summed over all of them.
struct LocalGameCommodityDeductions : Record {
    OrderedMap<Text, OrderedMap<Text, int>> CommodityDeductions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
