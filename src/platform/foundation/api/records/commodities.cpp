/*
 * Defines the field tables for commodities, their categories and the manifest. Commodity and
 * CommodityDto share many fields but number them differently, so a change to one table doesn't
 * carry over to the other.
 */
#include "platform/foundation/api/records/commodities.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/records/session.h"

namespace Kindrel {

RECORD(Commodity, Id = 1, Name = 2, PluralName = 3, CategoryId = 4, IsExternal = 5, MappedType = 6, MappedValue = 7, Key = 8,
    Cap = 9, RechargeAmount = 10, RechargeTime = 11, Metadata = 12, System = 13, Active = 14, Consumable = 15,
    CapIncreaseCommodityId = 16, HardCapped = 17, CategoryKey = 18, CapIncreaseCommodityKey = 19, SoftCapped = 20, DlcKey = 21,
    RechargeEpoch = 22, RechargeAmountIncreaseCommodityKey = 23);
RECORD(CommodityCategory, Id = 1, Name = 2, Key = 3, System = 4, Ttl = 5);
// Key is 1 here but 8 in Commodity, and Cap is 4 here but 9 there.
RECORD(CommodityDto, Key = 1, CategoryKey = 2, Name = 3, Cap = 4, RechargeAmount = 5, RechargeTime = 6,
    CapIncreaseCommodityKey = 7, IsExternal = 8, Targets = 9, PluralName = 10, HardCapped = 11, SoftCapped = 12, DlcKey = 13,
    RechargeEpoch = 14, RechargeAmountIncreaseCommodityKey = 15);

// Spelled out because the qualified name needs its template argument. Within the initializer the
// bare name means this specialization.
const RecordType CommodityManifestResponse<CommodityDto>::record = RecordType::Of<CommodityManifestResponse>("CommodityManifestResponse", {
    RECORD_FIELDS(CommodityManifestResponse, AllCommodities = 1, Version = 2)
});

}
