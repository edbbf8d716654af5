#include "platform/foundation/api/records/commodities.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/records/session.h"

namespace Kindrel {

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

const RecordType Commodity::record = RecordType::Of<Commodity>("Commodity", nullptr, {
    {1, "Id", &Commodity::Id},
    {2, "Name", &Commodity::Name},
    {3, "PluralName", &Commodity::PluralName},
    {4, "CategoryId", &Commodity::CategoryId},
    {5, "IsExternal", &Commodity::IsExternal},
    {6, "MappedType", &Commodity::MappedType},
    {7, "MappedValue", &Commodity::MappedValue},
    {8, "Key", &Commodity::Key},
    {9, "Cap", &Commodity::Cap},
    {10, "RechargeAmount", &Commodity::RechargeAmount},
    {11, "RechargeTime", &Commodity::RechargeTime},
    {12, "Metadata", &Commodity::Metadata},
    {13, "System", &Commodity::System},
    {14, "Active", &Commodity::Active},
    {15, "Consumable", &Commodity::Consumable},
    {16, "CapIncreaseCommodityId", &Commodity::CapIncreaseCommodityId},
    {17, "HardCapped", &Commodity::HardCapped},
    {18, "CategoryKey", &Commodity::CategoryKey},
    {19, "CapIncreaseCommodityKey", &Commodity::CapIncreaseCommodityKey},
    {20, "SoftCapped", &Commodity::SoftCapped},
    {21, "DlcKey", &Commodity::DlcKey},
    {22, "RechargeEpoch", &Commodity::RechargeEpoch},
    {23, "RechargeAmountIncreaseCommodityKey", &Commodity::RechargeAmountIncreaseCommodityKey},
});

const RecordType CommodityCategory::record = RecordType::Of<CommodityCategory>("CommodityCategory", nullptr, {
    {1, "Id", &CommodityCategory::Id},
    {2, "Name", &CommodityCategory::Name},
    {3, "Key", &CommodityCategory::Key},
    {4, "System", &CommodityCategory::System},
    {5, "Ttl", &CommodityCategory::Ttl},
});

const RecordType CommodityDto::record = RecordType::Of<CommodityDto>("CommodityDto", nullptr, {
    {1, "Key", &CommodityDto::Key},
    {2, "CategoryKey", &CommodityDto::CategoryKey},
    {3, "Name", &CommodityDto::Name},
    {4, "Cap", &CommodityDto::Cap},
    {5, "RechargeAmount", &CommodityDto::RechargeAmount},
    {6, "RechargeTime", &CommodityDto::RechargeTime},
    {7, "CapIncreaseCommodityKey", &CommodityDto::CapIncreaseCommodityKey},
    {8, "IsExternal", &CommodityDto::IsExternal},
    {9, "Targets", &CommodityDto::Targets},
    {10, "PluralName", &CommodityDto::PluralName},
    {11, "HardCapped", &CommodityDto::HardCapped},
    {12, "SoftCapped", &CommodityDto::SoftCapped},
    {13, "DlcKey", &CommodityDto::DlcKey},
    {14, "RechargeEpoch", &CommodityDto::RechargeEpoch},
    {15, "RechargeAmountIncreaseCommodityKey", &CommodityDto::RechargeAmountIncreaseCommodityKey},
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

const RecordType TimeLimitedSaleModel::record = RecordType::Of<TimeLimitedSaleModel>("TimeLimitedSaleModel", nullptr, {
    {1, "StartTime", &TimeLimitedSaleModel::StartTime},
    {2, "DurationSeconds", &TimeLimitedSaleModel::DurationSeconds},
    {3, "SaleMessage", &TimeLimitedSaleModel::SaleMessage},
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

const RecordType IncentiveModel::record = RecordType::Of<IncentiveModel>("IncentiveModel", nullptr, {
    {1, "CommodityKey", &IncentiveModel::CommodityKey},
    {2, "CategoryKey", &IncentiveModel::CategoryKey},
    {3, "Quantity", &IncentiveModel::Quantity},
});

const RecordType CommodityManifestResponse<CommodityDto>::record = RecordType::Of<CommodityManifestResponse<CommodityDto>>("CommodityManifestResponse", nullptr, {
    {1, "AllCommodities", &CommodityManifestResponse<CommodityDto>::AllCommodities},
    {2, "Version", &CommodityManifestResponse<CommodityDto>::Version},
});

}
