#include "metagame/api/records/commodities.h"

#include "metagame/api/records/home_turf.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/session.h"

namespace Kindrel {

const RecordType CommodityManifestResponse<Lexaro::CommodityDto>::record = RecordType::Of<CommodityManifestResponse<Lexaro::CommodityDto>>("CommodityManifestResponse", nullptr, {
    {1, "AllCommodities", &CommodityManifestResponse<Lexaro::CommodityDto>::AllCommodities},
    {2, "Version", &CommodityManifestResponse<Lexaro::CommodityDto>::Version},
});

}

namespace Lexaro {

const RecordType LexaroCommodityMetadata::record = RecordType::Of<LexaroCommodityMetadata>("LexaroCommodityMetadata", nullptr, {
    {1, "AssetBundle", &LexaroCommodityMetadata::AssetBundle},
    {2, "AssetName", &LexaroCommodityMetadata::AssetName},
    {3, "StyleId", &LexaroCommodityMetadata::StyleId},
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

const RecordType CollectibleCommodityMetadata::record = RecordType::Of<CollectibleCommodityMetadata>("CollectibleCommodityMetadata", &LexaroCommodityMetadata::record, {
    {101, "Rarity", &CollectibleCommodityMetadata::Rarity},
    {102, "Desc", &CollectibleCommodityMetadata::Desc},
    {103, "Index", &CollectibleCommodityMetadata::Index},
    {104, "QuantityRequired", &CollectibleCommodityMetadata::QuantityRequired},
    {105, "WeightScale", &CollectibleCommodityMetadata::WeightScale},
});

const RecordType CustomBoardsMetadata::record = RecordType::Of<CustomBoardsMetadata>("CustomBoardsMetadata", &LexaroCommodityMetadata::record, {
    {102, "DoubleLetterPoints", &CustomBoardsMetadata::DoubleLetterPoints},
    {103, "DoubleWordPoints", &CustomBoardsMetadata::DoubleWordPoints},
    {104, "TripleLetterPoints", &CustomBoardsMetadata::TripleLetterPoints},
    {105, "TripleWordPoints", &CustomBoardsMetadata::TripleWordPoints},
});

const RecordType InboxTokenMetadata::record = RecordType::Of<InboxTokenMetadata>("InboxTokenMetadata", &LexaroCommodityMetadata::record, {
    {101, "RedemptionValueCommodityKey", &InboxTokenMetadata::RedemptionValueCommodityKey},
    {102, "InboxTokenExpiration", &InboxTokenMetadata::InboxTokenExpiration},
    {103, "FallbackCommodityKey", &InboxTokenMetadata::FallbackCommodityKey},
});

const RecordType LexaroMastersCurrencyMetadataAdapter::record = RecordType::Of<LexaroMastersCurrencyMetadataAdapter>("LexaroMastersCurrencyMetadataAdapter", &LexaroCommodityMetadata::record, {
    {101, "AssetBundleCurrencyImage", &LexaroMastersCurrencyMetadataAdapter::AssetBundleCurrencyImage},
    {102, "AssetNameCurrencyImage", &LexaroMastersCurrencyMetadataAdapter::AssetNameCurrencyImage},
});

const RecordType PrizeBoxMetadata::record = RecordType::Of<PrizeBoxMetadata>("PrizeBoxMetadata", &LexaroCommodityMetadata::record, {
    {101, "Loot", &PrizeBoxMetadata::Loot},
    {102, "Metadata", &PrizeBoxMetadata::Metadata},
});

const RecordType RoundExtension::record = RecordType::Of<RoundExtension>("RoundExtension", &LexaroCommodityMetadata::record, {
    {101, "Time", &RoundExtension::Time},
    {102, "Turns", &RoundExtension::Turns},
});

const RecordType VanityMetadata::record = RecordType::Of<VanityMetadata>("VanityMetadata", &LexaroCommodityMetadata::record, {
    {101, "Order", &VanityMetadata::Order},
});

const RecordType VanityPortraitMetadata::record = RecordType::Of<VanityPortraitMetadata>("VanityPortraitMetadata", &LexaroCommodityMetadata::record, {
    {101, "Order", &VanityPortraitMetadata::Order},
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
    {101, "AssetBundle", &CommodityDto::AssetBundle},
    {102, "AssetName", &CommodityDto::AssetName},
    {103, "MetaData", &CommodityDto::MetaData},
    {104, "PluralName", &CommodityDto::PluralName},
});

}
