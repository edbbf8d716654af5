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

}
