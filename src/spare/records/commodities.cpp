#include "spare/records/commodities.h"

#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/gacha.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "spare/records/purchases.h"

namespace Kindrel {

const RecordType UserBuffResponse::record = RecordType::Of<UserBuffResponse>("UserBuffResponse", nullptr, {
    {1, "UserBuff", &UserBuffResponse::UserBuff},
    {2, "CurrentServerTime", &UserBuffResponse::CurrentServerTime},
});

const RecordType CollectionsOwnedItemPacksResponse::record = RecordType::Of<CollectionsOwnedItemPacksResponse>("CollectionsOwnedItemPacksResponse", nullptr, {
    {1, "OwnedPacks", &CollectionsOwnedItemPacksResponse::OwnedPacks},
});

const RecordType CollectionsPlayerAlbumResponse::record = RecordType::Of<CollectionsPlayerAlbumResponse>("CollectionsPlayerAlbumResponse", nullptr, {
    {1, "Album", &CollectionsPlayerAlbumResponse::Album},
});

const RecordType BaseCommodityDto::record = RecordType::Of<BaseCommodityDto>("BaseCommodityDto", nullptr, {
    {1, "Key", &BaseCommodityDto::Key},
    {2, "CategoryKey", &BaseCommodityDto::CategoryKey},
    {3, "Name", &BaseCommodityDto::Name},
    {4, "PluralName", &BaseCommodityDto::PluralName},
    {5, "HardCapped", &BaseCommodityDto::HardCapped},
    {6, "Cap", &BaseCommodityDto::Cap},
    {7, "CapIncreaseCommodityKey", &BaseCommodityDto::CapIncreaseCommodityKey},
    {8, "RechargeAmount", &BaseCommodityDto::RechargeAmount},
    {9, "RechargeTime", &BaseCommodityDto::RechargeTime},
    {10, "SoftCapped", &BaseCommodityDto::SoftCapped},
    {11, "DlcKey", &BaseCommodityDto::DlcKey},
    {12, "RechargeEpoch", &BaseCommodityDto::RechargeEpoch},
    {13, "RechargeAmountIncreaseCommodityKey", &BaseCommodityDto::RechargeAmountIncreaseCommodityKey},
});

const RecordType BasicCommodityInfo::record = RecordType::Of<BasicCommodityInfo>("BasicCommodityInfo", nullptr, {
    {1, "CommodityId", &BasicCommodityInfo::CommodityId},
    {2, "CommodityName", &BasicCommodityInfo::CommodityName},
    {3, "CommodityMappedType", &BasicCommodityInfo::CommodityMappedType},
    {4, "CommodityMappedValue", &BasicCommodityInfo::CommodityMappedValue},
    {5, "CommodityKey", &BasicCommodityInfo::CommodityKey},
    {6, "CategoryKey", &BasicCommodityInfo::CategoryKey},
    {7, "IsConsumable", &BasicCommodityInfo::IsConsumable},
    {8, "Cap", &BasicCommodityInfo::Cap},
    {9, "RechargeAmount", &BasicCommodityInfo::RechargeAmount},
    {10, "RechargeTime", &BasicCommodityInfo::RechargeTime},
    {12, "DlcKey", &BasicCommodityInfo::DlcKey},
    {13, "PluralName", &BasicCommodityInfo::PluralName},
});

const RecordType CommoditiesResponse::record = RecordType::Of<CommoditiesResponse>("CommoditiesResponse", nullptr, {
    {1, "Commodities", &CommoditiesResponse::Commodities},
});

const RecordType CommodityInfoDto::record = RecordType::Of<CommodityInfoDto>("CommodityInfoDto", nullptr, {
    {1, "MappedValue", &CommodityInfoDto::MappedValue},
    {2, "MappedType", &CommodityInfoDto::MappedType},
    {3, "PriceCategoryId", &CommodityInfoDto::PriceCategoryId},
    {4, "CommodityPriceId", &CommodityInfoDto::CommodityPriceId},
    {5, "CommodityId", &CommodityInfoDto::CommodityId},
    {6, "CommodityKey", &CommodityInfoDto::CommodityKey},
    {7, "CategoryKey", &CommodityInfoDto::CategoryKey},
    {8, "CommodityCategoryId", &CommodityInfoDto::CommodityCategoryId},
    {9, "CommodityCategoryName", &CommodityInfoDto::CommodityCategoryName},
    {10, "Name", &CommodityInfoDto::Name},
    {11, "Quantity", &CommodityInfoDto::Quantity},
    {12, "SortOrder", &CommodityInfoDto::SortOrder},
    {13, "DenominationCommodityId", &CommodityInfoDto::DenominationCommodityId},
    {14, "DenominationCommodityName", &CommodityInfoDto::DenominationCommodityName},
    {15, "DenominationCommodityKey", &CommodityInfoDto::DenominationCommodityKey},
    {16, "DenominationCommodityCategoryKey", &CommodityInfoDto::DenominationCommodityCategoryKey},
    {17, "Price", &CommodityInfoDto::Price},
    {18, "IAPSku", &CommodityInfoDto::IAPSku},
    {19, "ABVariantId", &CommodityInfoDto::ABVariantId},
    {20, "BannerType", &CommodityInfoDto::BannerType},
    {21, "BannerText", &CommodityInfoDto::BannerText},
    {22, "IsOnSale", &CommodityInfoDto::IsOnSale},
    {23, "Subtitle", &CommodityInfoDto::Subtitle},
    {24, "ItemType", &CommodityInfoDto::ItemType},
    {26, "Cap", &CommodityInfoDto::Cap},
    {27, "RechargeAmount", &CommodityInfoDto::RechargeAmount},
    {28, "RechargeTime", &CommodityInfoDto::RechargeTime},
    {30, "IsConsumable", &CommodityInfoDto::IsConsumable},
    {31, "MaxPurchasesPerUser", &CommodityInfoDto::MaxPurchasesPerUser},
});

const RecordType CommodityListAllResponse::record = RecordType::Of<CommodityListAllResponse>("CommodityListAllResponse", nullptr, {
    {1, "PriceCategories", &CommodityListAllResponse::PriceCategories},
    {2, "ActiveSale", &CommodityListAllResponse::ActiveSale},
    {3, "UserPurchaseCounts", &CommodityListAllResponse::UserPurchaseCounts},
});

const RecordType CommodityListResponse::record = RecordType::Of<CommodityListResponse>("CommodityListResponse", nullptr, {
    {1, "Commodities", &CommodityListResponse::Commodities},
    {2, "ActiveSale", &CommodityListResponse::ActiveSale},
    {3, "UserPurchaseCounts", &CommodityListResponse::UserPurchaseCounts},
});

const RecordType CommodityManifestV2Response::record = RecordType::Of<CommodityManifestV2Response>("CommodityManifestV2Response", nullptr, {
    {1, "AllCommodities", &CommodityManifestV2Response::AllCommodities},
    {2, "Version", &CommodityManifestV2Response::Version},
});

const RecordType CommodityMetadata::record = RecordType::Of<CommodityMetadata>("CommodityMetadata", nullptr, {
    {1, "Key", &CommodityMetadata::Key},
    {2, "Value", &CommodityMetadata::Value},
});

const RecordType GachaDrawRequest::record = RecordType::Of<GachaDrawRequest>("GachaDrawRequest", nullptr, {
    {1, "ExpectedCost", &GachaDrawRequest::ExpectedCost},
    {2, "Times", &GachaDrawRequest::Times},
});

const RecordType GachaEventStateDto::record = RecordType::Of<GachaEventStateDto>("GachaEventStateDto", nullptr, {
    {1, "DrawState", &GachaEventStateDto::DrawState},
});

const RecordType GachaStateResponse::record = RecordType::Of<GachaStateResponse>("GachaStateResponse", nullptr, {
    {1, "Events", &GachaStateResponse::Events},
});

const RecordType InventoryInfo::record = RecordType::Of<InventoryInfo>("InventoryInfo", &BasicCommodityInfo::record, {
    {101, "Quantity", &InventoryInfo::Quantity},
    {102, "RechargeStartTime", &InventoryInfo::RechargeStartTime},
    {103, "ModifiedDate", &InventoryInfo::ModifiedDate},
    {104, "CreationDate", &InventoryInfo::CreationDate},
});

const RecordType InventoryGetResponse::record = RecordType::Of<InventoryGetResponse>("InventoryGetResponse", nullptr, {
    {1, "Gifts", &InventoryGetResponse::Gifts},
    {2, "Items", &InventoryGetResponse::Items},
});

const RecordType PrizeBoxSnapshotDto::record = RecordType::Of<PrizeBoxSnapshotDto>("PrizeBoxSnapshotDto", nullptr, {
    {1, "Id", &PrizeBoxSnapshotDto::Id},
    {2, "PrizeBoxTypeId", &PrizeBoxSnapshotDto::PrizeBoxTypeId},
    {3, "Contents", &PrizeBoxSnapshotDto::Contents},
    {4, "Signature", &PrizeBoxSnapshotDto::Signature},
});

const RecordType PrizeBoxTypeDto::record = RecordType::Of<PrizeBoxTypeDto>("PrizeBoxTypeDto", nullptr, {
    {1, "Id", &PrizeBoxTypeDto::Id},
    {2, "Name", &PrizeBoxTypeDto::Name},
    {3, "Loot", &PrizeBoxTypeDto::Loot},
    {4, "ClosedImage", &PrizeBoxTypeDto::ClosedImage},
    {5, "OpenedImage", &PrizeBoxTypeDto::OpenedImage},
    {6, "PluralName", &PrizeBoxTypeDto::PluralName},
    {7, "Description", &PrizeBoxTypeDto::Description},
});

const RecordType PrizeBoxTypeResponse::record = RecordType::Of<PrizeBoxTypeResponse>("PrizeBoxTypeResponse", nullptr, {
    {1, "PrizeBoxType", &PrizeBoxTypeResponse::PrizeBoxType},
});

const RecordType PrizeBoxTypesResponse::record = RecordType::Of<PrizeBoxTypesResponse>("PrizeBoxTypesResponse", nullptr, {
    {1, "PrizeBoxTypes", &PrizeBoxTypesResponse::PrizeBoxTypes},
});

const RecordType AddRewardInboxRequest::record = RecordType::Of<AddRewardInboxRequest>("AddRewardInboxRequest", nullptr, {
    {1, "Entry", &AddRewardInboxRequest::Entry},
});

const RecordType RedeemScratcherResponse::record = RecordType::Of<RedeemScratcherResponse>("RedeemScratcherResponse", nullptr, {
    {1, "Adjustments", &RedeemScratcherResponse::Adjustments},
});

const RecordType RewardInboxResponse::record = RecordType::Of<RewardInboxResponse>("RewardInboxResponse", nullptr, {
    {1, "UnclaimedRewards", &RewardInboxResponse::UnclaimedRewards},
    {2, "Version", &RewardInboxResponse::Version},
});

const RecordType ScratcherManifestResponse::record = RecordType::Of<ScratcherManifestResponse>("ScratcherManifestResponse", nullptr, {
    {1, "ScratcherInventoryAdjustments", &ScratcherManifestResponse::ScratcherInventoryAdjustments},
});

const RecordType LocalGameCommodityDeductions::record = RecordType::Of<LocalGameCommodityDeductions>("LocalGameCommodityDeductions", nullptr, {
    {1, "CommodityDeductions", &LocalGameCommodityDeductions::CommodityDeductions},
});

}
