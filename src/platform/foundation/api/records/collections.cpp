#include "platform/foundation/api/records/collections.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType CollectionsDuplicateExchangeRewardDto::record = RecordType::Of<CollectionsDuplicateExchangeRewardDto>("CollectionsDuplicateExchangeRewardDto", nullptr, {
    {1, "Target", &CollectionsDuplicateExchangeRewardDto::Target},
    {2, "Rewards", &CollectionsDuplicateExchangeRewardDto::Rewards},
});

const RecordType CollectionsItemDto::record = RecordType::Of<CollectionsItemDto>("CollectionsItemDto", nullptr, {
    {1, "Id", &CollectionsItemDto::Id},
    {2, "CommodityKey", &CollectionsItemDto::CommodityKey},
    {3, "Rarity", &CollectionsItemDto::Rarity},
    {4, "DlcKey", &CollectionsItemDto::DlcKey},
    {5, "Name", &CollectionsItemDto::Name},
    {6, "Description", &CollectionsItemDto::Description},
});

const RecordType CollectionsRarityChanceDto::record = RecordType::Of<CollectionsRarityChanceDto>("CollectionsRarityChanceDto", nullptr, {
    {1, "Rarity", &CollectionsRarityChanceDto::Rarity},
    {2, "Chance", &CollectionsRarityChanceDto::Chance},
});

const RecordType CollectionsItemPackDto::record = RecordType::Of<CollectionsItemPackDto>("CollectionsItemPackDto", nullptr, {
    {1, "ItemPackId", &CollectionsItemPackDto::ItemPackId},
    {2, "CommodityKeySuffix", &CollectionsItemPackDto::CommodityKeySuffix},
    {3, "Name", &CollectionsItemPackDto::Name},
    {4, "DlcKey", &CollectionsItemPackDto::DlcKey},
    {5, "PublishedRarityChances", &CollectionsItemPackDto::PublishedRarityChances},
    {6, "ItemCount", &CollectionsItemPackDto::ItemCount},
});

const RecordType CollectionsOpenedItemPackDto::record = RecordType::Of<CollectionsOpenedItemPackDto>("CollectionsOpenedItemPackDto", nullptr, {
    {1, "OwnedItemPackId", &CollectionsOpenedItemPackDto::OwnedItemPackId},
    {2, "ItemPackId", &CollectionsOpenedItemPackDto::ItemPackId},
    {3, "CommodityKey", &CollectionsOpenedItemPackDto::CommodityKey},
    {4, "ItemIds", &CollectionsOpenedItemPackDto::ItemIds},
});

const RecordType CollectionsOwnedItemPackDto::record = RecordType::Of<CollectionsOwnedItemPackDto>("CollectionsOwnedItemPackDto", nullptr, {
    {1, "OwnedItemPackId", &CollectionsOwnedItemPackDto::OwnedItemPackId},
    {2, "ItemPackId", &CollectionsOwnedItemPackDto::ItemPackId},
    {3, "CommodityKey", &CollectionsOwnedItemPackDto::CommodityKey},
});

const RecordType CollectionsPlayerAlbumDto::record = RecordType::Of<CollectionsPlayerAlbumDto>("CollectionsPlayerAlbumDto", nullptr, {
    {1, "AlbumId", &CollectionsPlayerAlbumDto::AlbumId},
    {2, "ClaimedAlbumRewards", &CollectionsPlayerAlbumDto::ClaimedAlbumRewards},
    {3, "ClaimedSetRewardsSetIds", &CollectionsPlayerAlbumDto::ClaimedSetRewardsSetIds},
    {4, "ClaimedDuplicatesExchangeRewards", &CollectionsPlayerAlbumDto::ClaimedDuplicatesExchangeRewards},
});

const RecordType CollectionsPlayerAlbumsResponse::record = RecordType::Of<CollectionsPlayerAlbumsResponse>("CollectionsPlayerAlbumsResponse", nullptr, {
    {1, "Albums", &CollectionsPlayerAlbumsResponse::Albums},
});

}
