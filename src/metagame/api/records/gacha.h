// Draws in which players pay for random tiles.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/gacha.h"

namespace Kindrel {

// Declarations are enough for the Ref members below. Code that creates these records or reads
// their fields must include the full definitions.
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct ScheduledDatesDto;

}

namespace Lexaro {

struct CardCollectionsGachaDrawDto;
struct CardCollectionsGachaEventDto;

}

namespace Kindrel {

// The general template is only declared, so a pair of types without its own specialization fails
// to compile as soon as its fields are needed.
template <class...>
struct GachaEventManifestResponse;
template <>
struct GachaEventManifestResponse<Lexaro::CardCollectionsGachaEventDto, Lexaro::CardCollectionsGachaDrawDto>
    : Record {
    OrderedMap<Text, Ref<Lexaro::CardCollectionsGachaEventDto>> Events;

    static const RecordType record;
    // Lets code that holds a plain Record reference find the field table of the actual type.
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

// Adds no fields to GachaDrawDto, but has a record of its own, so the two remain distinct types at
// run time.
struct CardCollectionsGachaDrawDto : GachaDrawDto {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardCollectionsGachaEventDto : Record {
    Text Key;
    std::vector<Ref<CardCollectionsGachaDrawDto>> DrawConfigs;
    // Either date can be absent on its own, so check each before use.
    std::optional<DateTime> EnableDate;
    std::optional<DateTime> DisableDate;
    Ref<ScheduledDatesDto> ScheduledDates;
    Text GachaType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MasterGachaDto : Record {
    Text Id;
    Text Name;
    Text Description;
    DateTime StartTime;
    DateTime EndTime;
    Ref<LineItemAdjustmentDto> Cost;
    int MaxReRollTimes = 0;
    // The price at zero rerolls, from which ReRollCostAfter starts counting.
    Ref<LineItemAdjustmentDto> ReRollCost;
    // An absent value and 0 lead to the same price in ReRollCostAfter: every reroll costs the base
    // amount.
    std::optional<int> ReRollIncrement;
    std::vector<Text> ExtraTiles;

    Ref<LineItemAdjustmentDto> ReRollCostAfter(int reRolls) const;  // the price rises with each reroll

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MasterGachaDrawRequest : Record {
    // Has the type that ReRollCostAfter returns, so a computed reroll price can be put here
    // directly.
    Ref<LineItemAdjustmentDto> ExpectedCost;
    int ReRollNumber = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MasterGachaPickRequest : Record {
    Text PickedCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Overlaps with MasterGachaPendingResponse, but isn't interchangeable with it: LootResultOptions
// has number 2 here and 3 there, and the reroll counters have different names.
struct MasterGachaDrawResponse : Record {
    Text GachaId;
    std::vector<Text> LootResultOptions;
    Ref<InventoryTransactionResponse> Inventory;
    bool CanReRoll = false;
    int CurrentReRollNumber = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries a draw's options and reroll state without an inventory change, unlike
// MasterGachaDrawResponse.
struct MasterGachaPendingResponse : Record {
    Text EventId;
    DateTime DrawDate;
    std::vector<Text> LootResultOptions;
    int ReRollNumber = 0;
    bool CanReRoll = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
