/*
 * Defines the field tables for albums, cards and packs. They nest through Refs: the albums
 * response lists albums, a pack lists its rarity chances, and an exchange reward lists
 * adjustments.
 */
#include "platform/foundation/api/records/collections.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(CollectionsDuplicateExchangeRewardDto, Target = 1, Rewards = 2);
RECORD(CollectionsItemDto, Id = 1, CommodityKey = 2, Rarity = 3, DlcKey = 4, Name = 5, Description = 6);
RECORD(CollectionsRarityChanceDto, Rarity = 1, Chance = 2);
RECORD(CollectionsItemPackDto, ItemPackId = 1, CommodityKeySuffix = 2, Name = 3, DlcKey = 4, PublishedRarityChances = 5,
    ItemCount = 6);
// Numbers 1 to 3 match those of CollectionsOwnedItemPackDto; an opened pack adds only ItemIds.
RECORD(CollectionsOpenedItemPackDto, OwnedItemPackId = 1, ItemPackId = 2, CommodityKey = 3, ItemIds = 4);
RECORD(CollectionsOwnedItemPackDto, OwnedItemPackId = 1, ItemPackId = 2, CommodityKey = 3);
RECORD(CollectionsPlayerAlbumDto, AlbumId = 1, ClaimedAlbumRewards = 2, ClaimedSetRewardsSetIds = 3,
    ClaimedDuplicatesExchangeRewards = 4);
RECORD(CollectionsPlayerAlbumsResponse, Albums = 1);

}
