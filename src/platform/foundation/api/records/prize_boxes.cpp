/*
 * Registers the prize box records with the numbers and names of their members.
 */
#include "platform/foundation/api/records/prize_boxes.h"

namespace Kindrel {

RECORD(PrizeBoxContentDto, CommodityKey = 1, Quantity = 2, Tag = 3, Tags = 4);
RECORD(PrizeBoxDto, Id = 1, PrizeBoxTypeId = 2, Date = 3, Claimed = 4, Contents = 5);
RECORD(PrizeBoxesResponse, PrizeBoxes = 1);

// Spelled out because Chance isn't a member but a getter and setter pair: the stored number is
// private and in hundredths.
const RecordType PrizeBoxLootDto::record = RecordType::Of<PrizeBoxLootDto>("PrizeBoxLootDto", {
    {1, "CommodityKey", &PrizeBoxLootDto::CommodityKey},
    {2, "Min", &PrizeBoxLootDto::Min},
    {3, "Max", &PrizeBoxLootDto::Max},
    {4, "OverlayPath", &PrizeBoxLootDto::OverlayPath},
    {5, "Chance", Computed<&PrizeBoxLootDto::Chance, &PrizeBoxLootDto::SetChance>()},
});

}
