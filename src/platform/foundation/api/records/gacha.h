// Draws, in which players pay for random prizes.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct ScheduledDatesDto;

// Cost, Bonus and AlternativeCost are lists, so one draw can involve several commodities at once.
struct GachaDrawDto : Record {
    Text Key;
    std::vector<Ref<LineItemAdjustmentDto>> Cost;
    std::vector<Ref<LineItemAdjustmentDto>> Bonus;
    std::optional<int> MultiDraw;
    // The limit, its reset time and its epoch are separate optionals, so a limit can come without
    // a reset. Test each before use.
    std::optional<int> DrawLimit;
    std::optional<TimeSpan> DrawLimitReset;
    std::optional<DateTime> DrawLimitEpoch;
    std::optional<TimeSpan> CoolDownBetweenDraws;
    std::vector<Ref<LineItemAdjustmentDto>> AlternativeCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaDrawStateDto : Record {
    // Separate from ResetCooldownDate, and either can be empty while the other is set.
    std::optional<DateTime> ResetDate;
    int DrawCount = 0;
    int FreeDrawTokens = 0;
    std::optional<DateTime> ResetCooldownDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Combines the results with the inventory transaction and the draw state, so one answer covers all
// three. The last two are Refs and can be null.
struct GachaResultDto : Record {
    std::vector<Ref<LineItemAdjustmentDto>> Results;
    Ref<InventoryTransactionResponse> Inventory;
    Ref<GachaDrawStateDto> DrawState;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Declared for any types but defined only for GachaDrawDto. The definition has to come before code
// that needs the complete type.
template <class...>
struct GachaEventDto;
template <>
struct GachaEventDto<GachaDrawDto> : Record {
    Text Key;
    std::vector<Ref<GachaDrawDto>> DrawConfigs;
    std::optional<DateTime> EnableDate;
    std::optional<DateTime> DisableDate;
    Ref<ScheduledDatesDto> ScheduledDates;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct GachaEventManifestResponse;
// The arguments must match exactly: the event type first, then its draw type. GachaDrawDto
// therefore appears twice.
template <>
struct GachaEventManifestResponse<GachaEventDto<GachaDrawDto>, GachaDrawDto> : Record {
    OrderedMap<Text, Ref<GachaEventDto<GachaDrawDto>>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
