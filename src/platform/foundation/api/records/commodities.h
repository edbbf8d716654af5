#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/commodities.h"

namespace Kindrel {

struct TargetDto;

struct BaseCommodityDto : Record {
    Text Key;
    Text CategoryKey;
    Text Name;
    Text PluralName;
    bool HardCapped = false;
    std::optional<int> Cap;
    Text CapIncreaseCommodityKey;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool SoftCapped = false;
    Text DlcKey;
    std::optional<DateTime> RechargeEpoch;
    Text RechargeAmountIncreaseCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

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

struct Commodity : Record {
    int Id = 0;
    Text Name;
    Text PluralName;
    int CategoryId = 0;
    bool IsExternal = false;
    Text MappedType;
    std::optional<int> MappedValue;
    Text Key;
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    Text Metadata;
    bool System = false;
    bool Active = false;
    bool Consumable = false;
    std::optional<int> CapIncreaseCommodityId;
    bool HardCapped = false;
    Text CategoryKey;
    Text CapIncreaseCommodityKey;
    bool SoftCapped = false;
    Text DlcKey;
    std::optional<DateTime> RechargeEpoch;
    Text RechargeAmountIncreaseCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityCategory : Record {
    int Id = 0;
    Text Name;
    Text Key;
    bool System = false;
    std::optional<TimeSpan> Ttl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityDto : Record {
    Text Key;
    Text CategoryKey;
    Text Name;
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

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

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
    Decimal Price;
    Text IAPSku;
    std::optional<int> ABVariantId;
    std::optional<int> BannerType;
    Text BannerText;
    bool IsOnSale = false;
    Text Subtitle;
    CommodityItemType ItemType{};
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool IsConsumable = false;
    std::optional<int> MaxPurchasesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TimeLimitedSaleModel : Record {
    DateTime StartTime;
    int DurationSeconds = 0;
    Text SaleMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityListAllResponse : Record {
    OrderedMap<int, std::vector<Ref<CommodityInfoDto>>> PriceCategories;
    Ref<TimeLimitedSaleModel> ActiveSale;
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

struct IncentiveModel : Record {
    Text CommodityKey;
    Text CategoryKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...> struct CommodityManifestResponse;
template <> struct CommodityManifestResponse<CommodityDto> : Record {
    OrderedMap<Text, Ref<CommodityDto>> AllCommodities;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
