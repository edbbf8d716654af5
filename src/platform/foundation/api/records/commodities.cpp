#include "platform/foundation/api/records/commodities.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/records/session.h"

namespace Kindrel {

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

const RecordType CommodityManifestResponse<CommodityDto>::record = RecordType::Of<CommodityManifestResponse<CommodityDto>>("CommodityManifestResponse", nullptr, {
    {1, "AllCommodities", &CommodityManifestResponse<CommodityDto>::AllCommodities},
    {2, "Version", &CommodityManifestResponse<CommodityDto>::Version},
});

}
