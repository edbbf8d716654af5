/*
 * Gives the fields of the prize box, refund and vanity records their numbers.
 */
#include "metagame/api/records/vanity.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

// The type extends PrizeBoxDto, so its own numbers start at 101 and not at 1.
RECORD(ClaimPrizeboxDto, RewardedAdId = 101, RewardedAdRewards = 102);
RECORD(ClaimPrizeBoxesRequest, PrizeBoxIds = 1);
RECORD(RefundDTO, Mode = 1, Type = 2, RefundedItems = 3, TierId = 4, StyleId = 5, RoomName = 6);
RECORD(RefundResponse, Data = 1);
RECORD(RemoveVanityItemRequest, VanityItem = 1);

}
