/*
 * Describes commodities and their metadata to the record system. A commodity holds its metadata
 * through a reference to the base record, and a numbered table on that base lists the kinds it can
 * really be. The kinds add their own fields from 101 up, clear of the base's 1 to 3. A new kind
 * needs both a definition of its own and an entry in that table.
 */
#include "metagame/api/records/commodities.h"

#include "metagame/api/records/home_turf.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/session.h"

namespace Kindrel {

const RecordType CommodityManifestResponse<Lexaro::CommodityDto>::record = RecordType::Of<CommodityManifestResponse>("CommodityManifestResponse", {
    RECORD_FIELDS(CommodityManifestResponse, AllCommodities = 1, Version = 2)
});

}

namespace Lexaro {

// The second list maps a number to each derived record, and 10 to 19 don't clash with the field
// numbers above. Only addresses are taken, so it doesn't matter that several of these records are
// defined further down or in other source files.
const RecordType LexaroCommodityMetadata::record = RecordType::Of<LexaroCommodityMetadata>("LexaroCommodityMetadata", {
    RECORD_FIELDS(LexaroCommodityMetadata, AssetBundle = 1, AssetName = 2, StyleId = 3)
}, {
    {10, &HomeTurfCommodityMetadata::record},
    {11, &CollectibleCommodityMetadata::record},
    {12, &RoundExtension::record},
    {13, &CustomBoardsMetadata::record},
    {14, &MetagameObjectDto::record},
    {15, &VanityPortraitMetadata::record},
    {16, &PrizeBoxMetadata::record},
    {17, &VanityMetadata::record},
    {18, &InboxTokenMetadata::record},
    {19, &LexaroMastersCurrencyMetadataAdapter::record},
});

RECORD(CollectibleCommodityMetadata, Rarity = 101, Desc = 102, Index = 103, QuantityRequired = 104, WeightScale = 105);
RECORD(CustomBoardsMetadata, DoubleLetterPoints = 102, DoubleWordPoints = 103, TripleLetterPoints = 104, TripleWordPoints = 105);
RECORD(InboxTokenMetadata, RedemptionValueCommodityKey = 101, InboxTokenExpiration = 102, FallbackCommodityKey = 103);
RECORD(LexaroMastersCurrencyMetadataAdapter, AssetBundleCurrencyImage = 101, AssetNameCurrencyImage = 102);
RECORD(PrizeBoxMetadata, Loot = 101, Metadata = 102);
RECORD(RoundExtension, Time = 101, Turns = 102);
// Has the same single field and number as VanityPortraitMetadata, so it is the table entry, 17
// against 15, that tells the two apart.
RECORD(VanityMetadata, Order = 101);
RECORD(VanityPortraitMetadata, Order = 101);
RECORD(CommodityDto, Key = 1, CategoryKey = 2, Name = 3, Cap = 4, RechargeAmount = 5, RechargeTime = 6,
    CapIncreaseCommodityKey = 7, IsExternal = 8, Targets = 9, PluralName = 10, HardCapped = 11, SoftCapped = 12, DlcKey = 13,
    RechargeEpoch = 14, RechargeAmountIncreaseCommodityKey = 15, AssetBundle = 101, AssetName = 102, MetaData = 103,
    PluralName = 104);

}
