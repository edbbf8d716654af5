/*
 * Defines the field tables for draws, their state and results, and for the events that group them.
 * Event and manifest are template specializations, so their tables are spelled out without RECORD.
 */
#include "platform/foundation/api/records/gacha.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/schedules.h"

namespace Kindrel {

RECORD(GachaDrawDto, Key = 1, Cost = 2, Bonus = 3, MultiDraw = 4, DrawLimit = 5, DrawLimitReset = 6, DrawLimitEpoch = 7,
    CoolDownBetweenDraws = 8, AlternativeCost = 9);
RECORD(GachaDrawStateDto, ResetDate = 1, DrawCount = 2, FreeDrawTokens = 3, ResetCooldownDate = 4);
RECORD(GachaResultDto, Results = 1, Inventory = 2, DrawState = 3);

const RecordType GachaEventDto<GachaDrawDto>::record = RecordType::Of<GachaEventDto>("GachaEventDto", {
    RECORD_FIELDS(GachaEventDto, Key = 1, DrawConfigs = 2, EnableDate = 3, DisableDate = 4, ScheduledDates = 5)
});

// The qualified name needs both template arguments, but the bare name in the initializer already
// means this specialization.
const RecordType GachaEventManifestResponse<GachaEventDto<GachaDrawDto>, GachaDrawDto>::record = RecordType::Of<GachaEventManifestResponse>("GachaEventManifestResponse", {
    RECORD_FIELDS(GachaEventManifestResponse, Events = 1)
});

}
