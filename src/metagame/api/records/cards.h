// Albums of cards, and the packs in which players get the cards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/cards.h"
#include "metagame/api/enums/metagame.h"
#include "platform/foundation/api/records/collections.h"

namespace Kindrel {

// Declarations are enough for these types because the records below hold them just through Ref.
struct CollectionsDuplicateExchangeRewardDto;
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;

}

namespace Lexaro {

// The templates in the next block take these records as arguments before the records are defined,
// so their names must be known first.
struct CardAlbumDto;
struct CardItemDto;
struct CardItemPackDto;
struct CardSetDto;
struct CompressedImageDto;

}

namespace Kindrel {

// The general template is declared without a body. Only argument lists with a specialisation can
// be used as objects; another combination fails to compile as an incomplete type. The other
// templates in this block work the same way.
template <class...>
struct CollectionsAlbumDto;
template <>
struct CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto> : Record {
    Text Id;
    // Optional, so an album without a start or an end differs from one with a default date.
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;
    std::vector<Ref<LineItemAdjustmentDto>> CompletionRewards;
    std::vector<Ref<Lexaro::CardSetDto>> Sets;
    Text DlcKey;
    Text Name;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct CollectionsAlbumsManifestResponse;
template <>
struct CollectionsAlbumsManifestResponse<Lexaro::CardAlbumDto, Lexaro::CardSetDto, Lexaro::CardItemDto>
    : Record {
    std::vector<Ref<Lexaro::CardAlbumDto>> Albums;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct CollectionsItemPackManifestResponse;
template <>
struct CollectionsItemPackManifestResponse<Lexaro::CardItemPackDto> : Record {
    std::vector<Ref<Lexaro::CardItemPackDto>> ItemPacks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct CollectionsItemsManifestResponse;
template <>
struct CollectionsItemsManifestResponse<Lexaro::CardItemDto> : Record {
    std::vector<Ref<Lexaro::CardItemDto>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct CollectionsSetDto;
template <>
struct CollectionsSetDto<Lexaro::CardItemDto> : Record {
    Text Id;
    std::vector<Ref<LineItemAdjustmentDto>> CompletionRewards;
    std::vector<Ref<CollectionsDuplicateExchangeRewardDto>> DuplicatesExchangeRewards;
    // Cards can be given as whole records here, and as plain ids in ItemsIds. Nothing in the
    // struct keeps the two lists in step.
    std::vector<Ref<Lexaro::CardItemDto>> Items;
    Text DlcKey;
    Text Name;
    Text Description;
    std::vector<Text> ItemsIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

// The second field has the same name as its enum type. The type is therefore written with its full
// `::Lexaro::` path, because within the struct the short name means the field.
struct CardItemDto : CollectionsItemDto {
    Ref<CompressedImageDto> Image;
    ::Lexaro::CardItemTypeDto CardItemTypeDto{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Stands on its own rather than deriving from CollectionsSetDto: it repeats that record's fields
// and adds an icon. Code that takes the generic set can't take this one.
struct CardSetDto : Record {
    Text Id;
    std::vector<Ref<LineItemAdjustmentDto>> CompletionRewards;
    std::vector<Ref<CollectionsDuplicateExchangeRewardDto>> DuplicatesExchangeRewards;
    std::vector<Ref<CardItemDto>> Items;
    Text DlcKey;
    Text Name;
    Text Description;
    std::vector<Text> ItemsIds;
    Ref<CompressedImageDto> IconImage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Repeats the fields of CollectionsAlbumDto without deriving from it, then adds the data for
// draws, scrap, images and wildcards. Sets hold CardSetDto records, which in turn hold the cards,
// so one album carries its whole tree.
struct CardAlbumDto : Record {
    Text Id;
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;
    std::vector<Ref<LineItemAdjustmentDto>> CompletionRewards;
    std::vector<Ref<CardSetDto>> Sets;
    Text DlcKey;
    Text Name;
    Text Description;
    std::vector<Text> AssociatedTileSet;
    Text GachaKey;
    // Each key leads to a list, so a single cost can be made up of several line items.
    OrderedMap<Text, std::vector<Ref<LineItemAdjustmentDto>>> GachaDrawsCosts;
    Text ScrapCommodityKey;
    Ref<CompressedImageDto> LogoImage;
    Ref<CompressedImageDto> BackgroundImage;
    Ref<CompressedImageDto> ThemedCoinIconImage;
    // Wildcards are ordinary CardItemDto records, but they are kept beside Sets rather than inside
    // one of them.
    std::vector<Ref<CardItemDto>> Wildcards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Extends the generic pack, so these fields come on top of those in CollectionsItemPackDto. Type
// is the same enum by which CardItemPackConfig::ConfigOf finds the settings for a pack type.
struct CardItemPackDto : CollectionsItemPackDto {
    Text CardAlbumId;
    MetagameRarity GrantedRarity{};
    CardItemPackType Type{};
    Text CommodityKey;
    std::vector<int> RelatedFeaturesIds;
    bool IsWildPack = false;
    Text OverwriteCardPackId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SendToInboxOwnedItemPackRequest : Record {
    std::vector<Text> OwnedItemPackIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both cards are named by commodity key, not by the Id of an item or album.
struct WildcardExchangeRequest : Record {
    Text WildcardCommodityKey;
    Text PickedCardCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardAlbumsManifestResponse : Record {
    std::vector<Ref<CardAlbumDto>> Albums;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardItemPacksManifestResponse : Record {
    std::vector<Ref<CardItemPackDto>> ItemPacks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds no fields; it gives the inherited content a record type and name of its own.
struct CardPlayerAlbumsResponse : CollectionsPlayerAlbumsResponse {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WildcardExchangeResponse : Record {
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
