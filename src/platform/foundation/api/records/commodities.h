// Commodities: everything that players can own or pay with.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/commodities.h"

namespace Kindrel {

struct TargetDto;

struct Commodity : Record {
    int Id = 0;
    Text Name;
    Text PluralName;
    int CategoryId = 0;
    bool IsExternal = false;
    Text MappedType;
    // Optional, so that a missing value can be told from 0.
    std::optional<int> MappedValue;
    Text Key;
    // Empty means that no cap is given, while 0 is a cap. HardCapped and SoftCapped are separate
    // flags that both start as false.
    std::optional<int> Cap;
    // The amount, the time and the epoch of recharging can each be empty on their own, so test
    // each one before calculating with it.
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    Text Metadata;
    bool System = false;
    bool Active = false;
    bool Consumable = false;
    // Refers to another commodity by number, and CapIncreaseCommodityKey does so by text.
    // CommodityDto has only the key.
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

// Identifies commodities by key alone. Compared with Commodity it lacks the numeric ids, Metadata
// and the System, Active and Consumable flags, but adds Targets.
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

// The general template is declared but not defined, so creating one with arguments other than
// CommodityDto doesn't compile.
template <class...>
struct CommodityManifestResponse;
template <>
struct CommodityManifestResponse<CommodityDto> : Record {
    OrderedMap<Text, Ref<CommodityDto>> AllCommodities;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
