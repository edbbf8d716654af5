#include "platform/foundation/api/records/prize_boxes.h"

namespace Kindrel {

const RecordType PrizeBoxContentDto::record = RecordType::Of<PrizeBoxContentDto>("PrizeBoxContentDto", nullptr, {
    {1, "CommodityKey", &PrizeBoxContentDto::CommodityKey},
    {2, "Quantity", &PrizeBoxContentDto::Quantity},
    {3, "Tag", &PrizeBoxContentDto::Tag},
    {4, "Tags", &PrizeBoxContentDto::Tags},
});

const RecordType PrizeBoxDto::record = RecordType::Of<PrizeBoxDto>("PrizeBoxDto", nullptr, {
    {1, "Id", &PrizeBoxDto::Id},
    {2, "PrizeBoxTypeId", &PrizeBoxDto::PrizeBoxTypeId},
    {3, "Date", &PrizeBoxDto::Date},
    {4, "Claimed", &PrizeBoxDto::Claimed},
    {5, "Contents", &PrizeBoxDto::Contents},
});

const RecordType PrizeBoxesResponse::record = RecordType::Of<PrizeBoxesResponse>("PrizeBoxesResponse", nullptr, {
    {1, "PrizeBoxes", &PrizeBoxesResponse::PrizeBoxes},
});

const RecordType PrizeBoxLootDto::record = RecordType::Of<PrizeBoxLootDto>("PrizeBoxLootDto", nullptr, {
    {1, "CommodityKey", &PrizeBoxLootDto::CommodityKey},
    {2, "Min", &PrizeBoxLootDto::Min},
    {3, "Max", &PrizeBoxLootDto::Max},
    {4, "OverlayPath", &PrizeBoxLootDto::OverlayPath},
    {5, "Chance", Computed<&PrizeBoxLootDto::Chance, &PrizeBoxLootDto::SetChance>()},
});

const RecordType PrizeBoxSnapshotDto::record = RecordType::Of<PrizeBoxSnapshotDto>("PrizeBoxSnapshotDto", nullptr, {
    {1, "Id", &PrizeBoxSnapshotDto::Id},
    {2, "PrizeBoxTypeId", &PrizeBoxSnapshotDto::PrizeBoxTypeId},
    {3, "Contents", &PrizeBoxSnapshotDto::Contents},
    {4, "Signature", &PrizeBoxSnapshotDto::Signature},
});

const RecordType PrizeBoxTypeDto::record = RecordType::Of<PrizeBoxTypeDto>("PrizeBoxTypeDto", nullptr, {
    {1, "Id", &PrizeBoxTypeDto::Id},
    {2, "Name", &PrizeBoxTypeDto::Name},
    {3, "Loot", &PrizeBoxTypeDto::Loot},
    {4, "ClosedImage", &PrizeBoxTypeDto::ClosedImage},
    {5, "OpenedImage", &PrizeBoxTypeDto::OpenedImage},
    {6, "PluralName", &PrizeBoxTypeDto::PluralName},
    {7, "Description", &PrizeBoxTypeDto::Description},
});

const RecordType PrizeBoxTypeResponse::record = RecordType::Of<PrizeBoxTypeResponse>("PrizeBoxTypeResponse", nullptr, {
    {1, "PrizeBoxType", &PrizeBoxTypeResponse::PrizeBoxType},
});

const RecordType PrizeBoxTypesResponse::record = RecordType::Of<PrizeBoxTypesResponse>("PrizeBoxTypesResponse", nullptr, {
    {1, "PrizeBoxTypes", &PrizeBoxTypesResponse::PrizeBoxTypes},
});

}
