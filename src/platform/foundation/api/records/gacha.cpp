#include "platform/foundation/api/records/gacha.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/schedules.h"

namespace Kindrel {

const RecordType GachaDrawDto::record = RecordType::Of<GachaDrawDto>("GachaDrawDto", nullptr, {
    {1, "Key", &GachaDrawDto::Key},
    {2, "Cost", &GachaDrawDto::Cost},
    {3, "Bonus", &GachaDrawDto::Bonus},
    {4, "MultiDraw", &GachaDrawDto::MultiDraw},
    {5, "DrawLimit", &GachaDrawDto::DrawLimit},
    {6, "DrawLimitReset", &GachaDrawDto::DrawLimitReset},
    {7, "DrawLimitEpoch", &GachaDrawDto::DrawLimitEpoch},
    {8, "CoolDownBetweenDraws", &GachaDrawDto::CoolDownBetweenDraws},
    {9, "AlternativeCost", &GachaDrawDto::AlternativeCost},
});

const RecordType GachaDrawStateDto::record = RecordType::Of<GachaDrawStateDto>("GachaDrawStateDto", nullptr, {
    {1, "ResetDate", &GachaDrawStateDto::ResetDate},
    {2, "DrawCount", &GachaDrawStateDto::DrawCount},
    {3, "FreeDrawTokens", &GachaDrawStateDto::FreeDrawTokens},
    {4, "ResetCooldownDate", &GachaDrawStateDto::ResetCooldownDate},
});

const RecordType GachaResultDto::record = RecordType::Of<GachaResultDto>("GachaResultDto", nullptr, {
    {1, "Results", &GachaResultDto::Results},
    {2, "Inventory", &GachaResultDto::Inventory},
    {3, "DrawState", &GachaResultDto::DrawState},
});

const RecordType GachaEventDto<GachaDrawDto>::record = RecordType::Of<GachaEventDto<GachaDrawDto>>("GachaEventDto", nullptr, {
    {1, "Key", &GachaEventDto<GachaDrawDto>::Key},
    {2, "DrawConfigs", &GachaEventDto<GachaDrawDto>::DrawConfigs},
    {3, "EnableDate", &GachaEventDto<GachaDrawDto>::EnableDate},
    {4, "DisableDate", &GachaEventDto<GachaDrawDto>::DisableDate},
    {5, "ScheduledDates", &GachaEventDto<GachaDrawDto>::ScheduledDates},
});

const RecordType GachaEventManifestResponse<GachaEventDto<GachaDrawDto>, GachaDrawDto>::record = RecordType::Of<GachaEventManifestResponse<GachaEventDto<GachaDrawDto>, GachaDrawDto>>("GachaEventManifestResponse", nullptr, {
    {1, "Events", &GachaEventManifestResponse<GachaEventDto<GachaDrawDto>, GachaDrawDto>::Events},
});

}
