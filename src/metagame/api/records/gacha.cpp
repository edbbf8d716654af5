#include "metagame/api/records/gacha.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/schedules.h"

namespace Kindrel {

const RecordType GachaEventManifestResponse<Lexaro::CardCollectionsGachaEventDto, Lexaro::CardCollectionsGachaDrawDto>::record = RecordType::Of<GachaEventManifestResponse<Lexaro::CardCollectionsGachaEventDto, Lexaro::CardCollectionsGachaDrawDto>>("GachaEventManifestResponse", nullptr, {
    {1, "Events", &GachaEventManifestResponse<Lexaro::CardCollectionsGachaEventDto, Lexaro::CardCollectionsGachaDrawDto>::Events},
});

}

namespace Lexaro {

const RecordType CardCollectionsGachaDrawDto::record = RecordType::Of<CardCollectionsGachaDrawDto>("CardCollectionsGachaDrawDto", &GachaDrawDto::record, {});

const RecordType CardCollectionsGachaEventDto::record = RecordType::Of<CardCollectionsGachaEventDto>("CardCollectionsGachaEventDto", nullptr, {
    {1, "Key", &CardCollectionsGachaEventDto::Key},
    {2, "DrawConfigs", &CardCollectionsGachaEventDto::DrawConfigs},
    {3, "EnableDate", &CardCollectionsGachaEventDto::EnableDate},
    {4, "DisableDate", &CardCollectionsGachaEventDto::DisableDate},
    {5, "ScheduledDates", &CardCollectionsGachaEventDto::ScheduledDates},
    {101, "GachaType", &CardCollectionsGachaEventDto::GachaType},
});

const RecordType MasterGachaDto::record = RecordType::Of<MasterGachaDto>("MasterGachaDto", nullptr, {
    {1, "Id", &MasterGachaDto::Id},
    {2, "Name", &MasterGachaDto::Name},
    {3, "Description", &MasterGachaDto::Description},
    {4, "StartTime", &MasterGachaDto::StartTime},
    {5, "EndTime", &MasterGachaDto::EndTime},
    {6, "Cost", &MasterGachaDto::Cost},
    {7, "MaxReRollTimes", &MasterGachaDto::MaxReRollTimes},
    {8, "ReRollCost", &MasterGachaDto::ReRollCost},
    {9, "ReRollIncrement", &MasterGachaDto::ReRollIncrement},
    {10, "ExtraTiles", &MasterGachaDto::ExtraTiles},
});

Ref<LineItemAdjustmentDto> MasterGachaDto::ReRollCostAfter(int reRolls) const {
    auto cost = Make<LineItemAdjustmentDto>();
    cost->CommodityKey = ReRollCost->CommodityKey;
    cost->Quantity = ReRollCost->Quantity + reRolls * ReRollIncrement.value_or(0);
    return cost;
}

const RecordType MasterGachaDrawRequest::record = RecordType::Of<MasterGachaDrawRequest>("MasterGachaDrawRequest", nullptr, {
    {1, "ExpectedCost", &MasterGachaDrawRequest::ExpectedCost},
    {2, "ReRollNumber", &MasterGachaDrawRequest::ReRollNumber},
});

const RecordType MasterGachaPickRequest::record = RecordType::Of<MasterGachaPickRequest>("MasterGachaPickRequest", nullptr, {
    {1, "PickedCommodityKey", &MasterGachaPickRequest::PickedCommodityKey},
});

const RecordType MasterGachaDrawResponse::record = RecordType::Of<MasterGachaDrawResponse>("MasterGachaDrawResponse", nullptr, {
    {1, "GachaId", &MasterGachaDrawResponse::GachaId},
    {2, "LootResultOptions", &MasterGachaDrawResponse::LootResultOptions},
    {3, "Inventory", &MasterGachaDrawResponse::Inventory},
    {4, "CanReRoll", &MasterGachaDrawResponse::CanReRoll},
    {5, "CurrentReRollNumber", &MasterGachaDrawResponse::CurrentReRollNumber},
});

const RecordType MasterGachaPendingResponse::record = RecordType::Of<MasterGachaPendingResponse>("MasterGachaPendingResponse", nullptr, {
    {1, "EventId", &MasterGachaPendingResponse::EventId},
    {2, "DrawDate", &MasterGachaPendingResponse::DrawDate},
    {3, "LootResultOptions", &MasterGachaPendingResponse::LootResultOptions},
    {4, "ReRollNumber", &MasterGachaPendingResponse::ReRollNumber},
    {5, "CanReRoll", &MasterGachaPendingResponse::CanReRoll},
});

}
