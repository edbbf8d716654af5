#include "metagame/api/records/vanity.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

const RecordType ClaimPrizeboxDto::record = RecordType::Of<ClaimPrizeboxDto>("ClaimPrizeboxDto", &PrizeBoxDto::record, {
    {101, "RewardedAdId", &ClaimPrizeboxDto::RewardedAdId},
    {102, "RewardedAdRewards", &ClaimPrizeboxDto::RewardedAdRewards},
});

const RecordType ClaimPrizeBoxesRequest::record = RecordType::Of<ClaimPrizeBoxesRequest>("ClaimPrizeBoxesRequest", nullptr, {
    {1, "PrizeBoxIds", &ClaimPrizeBoxesRequest::PrizeBoxIds},
});

const RecordType RefundDTO::record = RecordType::Of<RefundDTO>("RefundDTO", nullptr, {
    {1, "Mode", &RefundDTO::Mode},
    {2, "Type", &RefundDTO::Type},
    {3, "RefundedItems", &RefundDTO::RefundedItems},
    {4, "TierId", &RefundDTO::TierId},
    {5, "StyleId", &RefundDTO::StyleId},
    {6, "RoomName", &RefundDTO::RoomName},
});

const RecordType RefundResponse::record = RecordType::Of<RefundResponse>("RefundResponse", nullptr, {
    {1, "Data", &RefundResponse::Data},
});

const RecordType RemoveVanityItemRequest::record = RecordType::Of<RemoveVanityItemRequest>("RemoveVanityItemRequest", nullptr, {
    {1, "VanityItem", &RemoveVanityItemRequest::VanityItem},
});

}
