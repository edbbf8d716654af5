// Commodities: everything that players can own or pay with. Some kinds have metadata of their own.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Held just through Ref below, so the full definitions aren't needed in this header.
struct PrizeBoxLootDto;
struct TargetDto;

}

namespace Lexaro {

struct CommodityDto;

}

namespace Kindrel {

template <class...>
struct CommodityManifestResponse;
template <>
struct CommodityManifestResponse<Lexaro::CommodityDto> : Record {
    // Stored as a map from text to commodity, so a commodity can be found by key without a search
    // through a list.
    OrderedMap<Text, Ref<Lexaro::CommodityDto>> AllCommodities;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

// The base of all the metadata kinds, and also usable by itself when a commodity needs no more
// than these three fields.
struct LexaroCommodityMetadata : Record {
    Text AssetBundle;
    Text AssetName;
    Text StyleId;

    static const RecordType record;
    // Virtual, so a Ref to this base still reports the record of the real object. A derived kind
    // that left out its override would describe itself as the plain base and leave out its own
    // fields.
    const RecordType& recordType() const override { return record; }
};

// Rarity is text here, unlike the MetagameRarity enum of the card packs, so the two can't be
// compared directly.
struct CollectibleCommodityMetadata : LexaroCommodityMetadata {
    Text Rarity;
    Text Desc;
    int Index = 0;
    int QuantityRequired = 0;
    int WeightScale = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CustomBoardsMetadata : LexaroCommodityMetadata {
    int DoubleLetterPoints = 0;
    int DoubleWordPoints = 0;
    int TripleLetterPoints = 0;
    int TripleWordPoints = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InboxTokenMetadata : LexaroCommodityMetadata {
    Text RedemptionValueCommodityKey;
    int InboxTokenExpiration = 0;
    Text FallbackCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds a second bundle and asset name for the currency image, beside the pair inherited from the
// base.
struct LexaroMastersCurrencyMetadataAdapter : LexaroCommodityMetadata {
    Text AssetBundleCurrencyImage;
    Text AssetNameCurrencyImage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxMetadata : LexaroCommodityMetadata {
    std::vector<Ref<PrizeBoxLootDto>> Loot;
    // Plain text that belongs to the box; it isn't a nested metadata record like
    // CommodityDto::MetaData.
    Text Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Time and Turns are independent and both start at 0, so an extension can fill in either one or
// both.
struct RoundExtension : LexaroCommodityMetadata {
    int Time = 0;
    int Turns = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VanityMetadata : LexaroCommodityMetadata {
    int Order = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A type of its own rather than an alias of VanityMetadata, which lets code tell a portrait from
// other vanity items by record type.
struct VanityPortraitMetadata : LexaroCommodityMetadata {
    int Order = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityDto : Record {
    Text Key;
    Text CategoryKey;
    Text Name;
    // An empty Cap means that none was given, which isn't the same as a cap of 0. The optional
    // recharge fields follow the same rule, so check each one before using it.
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    Text CapIncreaseCommodityKey;
    bool IsExternal = false;
    std::vector<Ref<TargetDto>> Targets;
    Text PluralName;
    bool HardCapped = false;
    bool SoftCapped = false;
    Text DlcKey;
    std::optional<DateTime> RechargeEpoch;
    Text RechargeAmountIncreaseCommodityKey;
    // These names sit on the commodity itself and are separate from the pair with the same names
    // inside MetaData. Setting one pair doesn't change the other.
    Text AssetBundle;
    Text AssetName;
    // Points to the base type, but the object can be one of the derived kinds. Check which kind it
    // is before reading fields beyond the base's three.
    Ref<LexaroCommodityMetadata> MetaData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
