// Records for a home that players can furnish.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/charms.h"
#include "metagame/api/records/commodities.h"

namespace Lexaro {

// A filter is one type plus a list of values, so several values of the same type fit in one
// record.
struct CharmFilterDto : Record {
    // The braces set the enum to its zero value; without them a new record would hold an
    // indeterminate one.
    CharmFilterType FilterType{};
    std::vector<Text> FilterValues;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The CharmEffect field has the same name as its type. The type is therefore written with its full
// namespace, which keeps the two apart inside the struct.
struct CharmDto : Record {
    int Id = 0;
    Text Name;
    Text Description;
    ::Lexaro::CharmEffect CharmEffect{};
    int64_t EffectAmount = 0;
    std::vector<Ref<CharmFilterDto>> Filters;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CharmsManifestResponse : Record {
    std::vector<Ref<CharmDto>> Charms;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeTurfCommodityMetadata : LexaroCommodityMetadata {
    Text Description;
    // An int like CharmDto::Id, with 0 as the value of a new record.
    int CharmId = 0;
    int64_t BaseCharge = 0;
    int Rows = 0;
    int Cols = 0;
    int MinPlayerLevel = 0;
    int MinTurfLevel = 0;
    std::vector<Text> RequiredCommodityKeys;
    CharmConsumeType ConsumeType{};
    CharmRechargeType RechargeType{};
    // Starts at 1, unlike the other numbers here, so a record in which nothing sets the cap has a
    // cap of one rather than zero.
    int CategoryItemEquipCap = 1;

    Text RequiredCommodityKeysString() const;  // "Flower.Rose,Flower.Tulip"

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeTurfConsumeRequest : Record {
    // As a map, it holds one amount for each key; to consume more of an item, raise its amount
    // instead of adding a second entry.
    OrderedMap<Text, int64_t> ConsumeItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeTurfEquipRequest : Record {
    // The two lists let one request put items on and take others off.
    std::vector<Text> EquipCommodityKeys;
    std::vector<Text> UnequipCommodityKeys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
