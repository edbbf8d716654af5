/*
 * Describes the card and album records to the record system: each gets a name and a number for
 * each of its own fields. The specialised collection templates are spelled out in full, while the
 * plain card records use the RECORD macro. A record that extends another lists just what it adds,
 * with numbers from 101 up. When a field is added to a struct in the header, it has to be added
 * here too, or its record type won't know of it.
 */
#include "metagame/api/records/cards.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/cards.h"
#include "metagame/api/enums/metagame.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// Inside this initialiser the bare name CollectionsAlbumDto means this very specialisation, as the
// definition is already in its class scope. A static member of a full specialisation is defined
// without `template <>`.
const RecordType CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::record = RecordType::Of<CollectionsAlbumDto>("CollectionsAlbumDto", {
    RECORD_FIELDS(CollectionsAlbumDto, Id = 1, StartTime = 2, EndTime = 3, CompletionRewards = 4, Sets = 5, DlcKey = 6, Name = 7,
        Description = 8)
});

const RecordType CollectionsAlbumsManifestResponse<Lexaro::CardAlbumDto, Lexaro::CardSetDto, Lexaro::CardItemDto>::record = RecordType::Of<CollectionsAlbumsManifestResponse>("CollectionsAlbumsManifestResponse", {
    RECORD_FIELDS(CollectionsAlbumsManifestResponse, Albums = 1)
});

const RecordType CollectionsItemPackManifestResponse<Lexaro::CardItemPackDto>::record = RecordType::Of<CollectionsItemPackManifestResponse>("CollectionsItemPackManifestResponse", {
    RECORD_FIELDS(CollectionsItemPackManifestResponse, ItemPacks = 1)
});

const RecordType CollectionsItemsManifestResponse<Lexaro::CardItemDto>::record = RecordType::Of<CollectionsItemsManifestResponse>("CollectionsItemsManifestResponse", {
    RECORD_FIELDS(CollectionsItemsManifestResponse, Items = 1)
});

const RecordType CollectionsSetDto<Lexaro::CardItemDto>::record = RecordType::Of<CollectionsSetDto>("CollectionsSetDto", {
    RECORD_FIELDS(CollectionsSetDto, Id = 1, CompletionRewards = 2, DuplicatesExchangeRewards = 3, Items = 4, DlcKey = 5,
        Name = 6, Description = 7, ItemsIds = 8)
});

}

namespace Lexaro {

// The fields of CollectionsItemDto aren't repeated here; these are the two that a card adds.
RECORD(CardItemDto, Image = 101, CardItemTypeDto = 102);
// Numbers 1 to 8 match those of CollectionsSetDto, but the two structs aren't related by
// inheritance, so a change to one doesn't reach the other.
RECORD(CardSetDto, Id = 1, CompletionRewards = 2, DuplicatesExchangeRewards = 3, Items = 4, DlcKey = 5, Name = 6, Description = 7,
    ItemsIds = 8, IconImage = 101);
// As with sets, 1 to 8 repeat the numbering of CollectionsAlbumDto and the card-specific fields
// start at 101.
RECORD(CardAlbumDto, Id = 1, StartTime = 2, EndTime = 3, CompletionRewards = 4, Sets = 5, DlcKey = 6, Name = 7, Description = 8,
    AssociatedTileSet = 101, GachaKey = 102, GachaDrawsCosts = 103, ScrapCommodityKey = 104, LogoImage = 105,
    BackgroundImage = 106, ThemedCoinIconImage = 107, Wildcards = 108);
RECORD(CardItemPackDto, CardAlbumId = 101, GrantedRarity = 102, Type = 103, CommodityKey = 104, RelatedFeaturesIds = 105,
    IsWildPack = 106, OverwriteCardPackId = 107);
RECORD(SendToInboxOwnedItemPackRequest, OwnedItemPackIds = 1);
RECORD(WildcardExchangeRequest, WildcardCommodityKey = 1, PickedCardCommodityKey = 2);
RECORD(CardAlbumsManifestResponse, Albums = 1);
RECORD(CardItemPacksManifestResponse, ItemPacks = 1);
RECORD(CardPlayerAlbumsResponse);
RECORD(WildcardExchangeResponse, Inventory = 1);

}
