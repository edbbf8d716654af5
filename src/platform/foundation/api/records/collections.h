// Albums of cards that players collect, and the packs in which they get the cards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

struct CollectionsDuplicateExchangeRewardDto : Record {
    int Target = 0;
    // A list, so reaching one target can give several rewards at once.
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsItemDto : Record {
    Text Id;
    Text CommodityKey;
    // A plain int, as in CollectionsRarityChanceDto, so the two can be compared directly.
    int Rarity = 0;
    Text DlcKey;
    Text Name;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsRarityChanceDto : Record {
    int Rarity = 0;
    double Chance = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsItemPackDto : Record {
    Text ItemPackId;
    Text CommodityKeySuffix;
    Text Name;
    Text DlcKey;
    // A list and not a map, so finding the chance of one rarity means searching the entries.
    std::vector<Ref<CollectionsRarityChanceDto>> PublishedRarityChances;
    int ItemCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsOpenedItemPackDto : Record {
    // This id and ItemPackId are separate values, as in CollectionsOwnedItemPackDto; don't use one
    // to look up the other.
    Text OwnedItemPackId;
    Text ItemPackId;
    Text CommodityKey;
    // Holds ids only; names and rarities are in CollectionsItemDto.
    std::vector<Text> ItemIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsOwnedItemPackDto : Record {
    Text OwnedItemPackId;
    Text ItemPackId;
    Text CommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Tracks claims at three levels: one flag for the whole album, a list of ids for its sets, and a
// number per key for exchanged duplicates. The cards that the player owns are not part of it.
struct CollectionsPlayerAlbumDto : Record {
    Text AlbumId;
    bool ClaimedAlbumRewards = false;
    std::vector<Text> ClaimedSetRewardsSetIds;
    OrderedMap<Text, int> ClaimedDuplicatesExchangeRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsPlayerAlbumsResponse : Record {
    std::vector<Ref<CollectionsPlayerAlbumDto>> Albums;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
