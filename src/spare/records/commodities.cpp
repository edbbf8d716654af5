/*
 * Gives the records for commodities, inventory, packs, prize boxes and scratchers their
 * descriptions. Most are thin responses around one map, list or Ref; the detail sits in the
 * commodity records, which exist in three separate shapes. Those shapes share field names but not
 * numbers: Cap, for example, is 6 in BaseCommodityDto, 8 in BasicCommodityInfo and 26 in
 * CommodityInfoDto. A number therefore has a meaning just within its own record.
 */
#include "spare/records/commodities.h"

#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/gacha.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "spare/records/purchases.h"

namespace Kindrel {

RECORD(UserBuffResponse, UserBuff = 1, CurrentServerTime = 2);
RECORD(CollectionsOwnedItemPacksResponse, OwnedPacks = 1);
RECORD(CollectionsPlayerAlbumResponse, Album = 1);
RECORD(BaseCommodityDto, Key = 1, CategoryKey = 2, Name = 3, PluralName = 4, HardCapped = 5, Cap = 6,
    CapIncreaseCommodityKey = 7, RechargeAmount = 8, RechargeTime = 9, SoftCapped = 10, DlcKey = 11,
    RechargeEpoch = 12, RechargeAmountIncreaseCommodityKey = 13);
// Goes from RechargeTime = 10 to DlcKey = 12; number 11 is not used.
RECORD(BasicCommodityInfo, CommodityId = 1, CommodityName = 2, CommodityMappedType = 3,
    CommodityMappedValue = 4, CommodityKey = 5, CategoryKey = 6, IsConsumable = 7, Cap = 8,
    RechargeAmount = 9, RechargeTime = 10, DlcKey = 12, PluralName = 13);
RECORD(CommoditiesResponse, Commodities = 1);
// Numbers 25 and 29 are not used, so the highest number, 31, is larger than the count of 29
// fields.
RECORD(CommodityInfoDto, MappedValue = 1, MappedType = 2, PriceCategoryId = 3, CommodityPriceId = 4,
    CommodityId = 5, CommodityKey = 6, CategoryKey = 7, CommodityCategoryId = 8, CommodityCategoryName = 9,
    Name = 10, Quantity = 11, SortOrder = 12, DenominationCommodityId = 13, DenominationCommodityName = 14,
    DenominationCommodityKey = 15, DenominationCommodityCategoryKey = 16, Price = 17, IAPSku = 18,
    ABVariantId = 19, BannerType = 20, BannerText = 21, IsOnSale = 22, Subtitle = 23, ItemType = 24, Cap = 26,
    RechargeAmount = 27, RechargeTime = 28, IsConsumable = 30, MaxPurchasesPerUser = 31);
// ActiveSale and UserPurchaseCounts have the same numbers in CommodityListResponse; number 1
// differs in name and in type.
RECORD(CommodityListAllResponse, PriceCategories = 1, ActiveSale = 2, UserPurchaseCounts = 3);
RECORD(CommodityListResponse, Commodities = 1, ActiveSale = 2, UserPurchaseCounts = 3);
RECORD(CommodityManifestV2Response, AllCommodities = 1, Version = 2);
RECORD(CommodityMetadata, Key = 1, Value = 2);
RECORD(GachaDrawRequest, ExpectedCost = 1, Times = 2);
RECORD(GachaEventStateDto, DrawState = 1);
RECORD(GachaStateResponse, Events = 1);
// InventoryInfo derives from BasicCommodityInfo, whose fields use numbers from 1 to 13. Starting
// at 101 keeps its own four clear of them and leaves room for the base to grow.
RECORD(InventoryInfo, Quantity = 101, RechargeStartTime = 102, ModifiedDate = 103, CreationDate = 104);
RECORD(InventoryGetResponse, Gifts = 1, Items = 2);
RECORD(PrizeBoxSnapshotDto, Id = 1, PrizeBoxTypeId = 2, Contents = 3, Signature = 4);
RECORD(PrizeBoxTypeDto, Id = 1, Name = 2, Loot = 3, ClosedImage = 4, OpenedImage = 5, PluralName = 6,
    Description = 7);
RECORD(PrizeBoxTypeResponse, PrizeBoxType = 1);
RECORD(PrizeBoxTypesResponse, PrizeBoxTypes = 1);
RECORD(AddRewardInboxRequest, Entry = 1);
RECORD(RedeemScratcherResponse, Adjustments = 1);
RECORD(RewardInboxResponse, UnclaimedRewards = 1, Version = 2);
RECORD(ScratcherManifestResponse, ScratcherInventoryAdjustments = 1);
RECORD(LocalGameCommodityDeductions, CommodityDeductions = 1);

}
