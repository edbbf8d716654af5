#include "metagame/api/records/cards.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/cards.h"
#include "metagame/api/enums/metagame.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::record = RecordType::Of<CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>>("CollectionsAlbumDto", nullptr, {
    {1, "Id", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::Id},
    {2, "StartTime", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::StartTime},
    {3, "EndTime", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::EndTime},
    {4, "CompletionRewards", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::CompletionRewards},
    {5, "Sets", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::Sets},
    {6, "DlcKey", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::DlcKey},
    {7, "Name", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::Name},
    {8, "Description", &CollectionsAlbumDto<Lexaro::CardSetDto, Lexaro::CardItemDto>::Description},
});

const RecordType CollectionsAlbumsManifestResponse<Lexaro::CardAlbumDto, Lexaro::CardSetDto, Lexaro::CardItemDto>::record = RecordType::Of<CollectionsAlbumsManifestResponse<Lexaro::CardAlbumDto, Lexaro::CardSetDto, Lexaro::CardItemDto>>("CollectionsAlbumsManifestResponse", nullptr, {
    {1, "Albums", &CollectionsAlbumsManifestResponse<Lexaro::CardAlbumDto, Lexaro::CardSetDto, Lexaro::CardItemDto>::Albums},
});

const RecordType CollectionsItemPackManifestResponse<Lexaro::CardItemPackDto>::record = RecordType::Of<CollectionsItemPackManifestResponse<Lexaro::CardItemPackDto>>("CollectionsItemPackManifestResponse", nullptr, {
    {1, "ItemPacks", &CollectionsItemPackManifestResponse<Lexaro::CardItemPackDto>::ItemPacks},
});

const RecordType CollectionsItemsManifestResponse<Lexaro::CardItemDto>::record = RecordType::Of<CollectionsItemsManifestResponse<Lexaro::CardItemDto>>("CollectionsItemsManifestResponse", nullptr, {
    {1, "Items", &CollectionsItemsManifestResponse<Lexaro::CardItemDto>::Items},
});

const RecordType CollectionsSetDto<Lexaro::CardItemDto>::record = RecordType::Of<CollectionsSetDto<Lexaro::CardItemDto>>("CollectionsSetDto", nullptr, {
    {1, "Id", &CollectionsSetDto<Lexaro::CardItemDto>::Id},
    {2, "CompletionRewards", &CollectionsSetDto<Lexaro::CardItemDto>::CompletionRewards},
    {3, "DuplicatesExchangeRewards", &CollectionsSetDto<Lexaro::CardItemDto>::DuplicatesExchangeRewards},
    {4, "Items", &CollectionsSetDto<Lexaro::CardItemDto>::Items},
    {5, "DlcKey", &CollectionsSetDto<Lexaro::CardItemDto>::DlcKey},
    {6, "Name", &CollectionsSetDto<Lexaro::CardItemDto>::Name},
    {7, "Description", &CollectionsSetDto<Lexaro::CardItemDto>::Description},
    {8, "ItemsIds", &CollectionsSetDto<Lexaro::CardItemDto>::ItemsIds},
});

}

namespace Lexaro {

const RecordType CardItemDto::record = RecordType::Of<CardItemDto>("CardItemDto", &CollectionsItemDto::record, {
    {101, "Image", &CardItemDto::Image},
    {102, "CardItemTypeDto", &CardItemDto::CardItemTypeDto},
});

const RecordType CardSetDto::record = RecordType::Of<CardSetDto>("CardSetDto", nullptr, {
    {1, "Id", &CardSetDto::Id},
    {2, "CompletionRewards", &CardSetDto::CompletionRewards},
    {3, "DuplicatesExchangeRewards", &CardSetDto::DuplicatesExchangeRewards},
    {4, "Items", &CardSetDto::Items},
    {5, "DlcKey", &CardSetDto::DlcKey},
    {6, "Name", &CardSetDto::Name},
    {7, "Description", &CardSetDto::Description},
    {8, "ItemsIds", &CardSetDto::ItemsIds},
    {101, "IconImage", &CardSetDto::IconImage},
});

const RecordType CardAlbumDto::record = RecordType::Of<CardAlbumDto>("CardAlbumDto", nullptr, {
    {1, "Id", &CardAlbumDto::Id},
    {2, "StartTime", &CardAlbumDto::StartTime},
    {3, "EndTime", &CardAlbumDto::EndTime},
    {4, "CompletionRewards", &CardAlbumDto::CompletionRewards},
    {5, "Sets", &CardAlbumDto::Sets},
    {6, "DlcKey", &CardAlbumDto::DlcKey},
    {7, "Name", &CardAlbumDto::Name},
    {8, "Description", &CardAlbumDto::Description},
    {101, "AssociatedTileSet", &CardAlbumDto::AssociatedTileSet},
    {102, "GachaKey", &CardAlbumDto::GachaKey},
    {103, "GachaDrawsCosts", &CardAlbumDto::GachaDrawsCosts},
    {104, "ScrapCommodityKey", &CardAlbumDto::ScrapCommodityKey},
    {105, "LogoImage", &CardAlbumDto::LogoImage},
    {106, "BackgroundImage", &CardAlbumDto::BackgroundImage},
    {107, "ThemedCoinIconImage", &CardAlbumDto::ThemedCoinIconImage},
    {108, "Wildcards", &CardAlbumDto::Wildcards},
});

const RecordType CardItemPackDto::record = RecordType::Of<CardItemPackDto>("CardItemPackDto", &CollectionsItemPackDto::record, {
    {101, "CardAlbumId", &CardItemPackDto::CardAlbumId},
    {102, "GrantedRarity", &CardItemPackDto::GrantedRarity},
    {103, "Type", &CardItemPackDto::Type},
    {104, "CommodityKey", &CardItemPackDto::CommodityKey},
    {105, "RelatedFeaturesIds", &CardItemPackDto::RelatedFeaturesIds},
    {106, "IsWildPack", &CardItemPackDto::IsWildPack},
    {107, "OverwriteCardPackId", &CardItemPackDto::OverwriteCardPackId},
});

const RecordType SendToInboxOwnedItemPackRequest::record = RecordType::Of<SendToInboxOwnedItemPackRequest>("SendToInboxOwnedItemPackRequest", nullptr, {
    {1, "OwnedItemPackIds", &SendToInboxOwnedItemPackRequest::OwnedItemPackIds},
});

const RecordType WildcardExchangeRequest::record = RecordType::Of<WildcardExchangeRequest>("WildcardExchangeRequest", nullptr, {
    {1, "WildcardCommodityKey", &WildcardExchangeRequest::WildcardCommodityKey},
    {2, "PickedCardCommodityKey", &WildcardExchangeRequest::PickedCardCommodityKey},
});

const RecordType CardAlbumsManifestResponse::record = RecordType::Of<CardAlbumsManifestResponse>("CardAlbumsManifestResponse", nullptr, {
    {1, "Albums", &CardAlbumsManifestResponse::Albums},
});

const RecordType CardItemPacksManifestResponse::record = RecordType::Of<CardItemPacksManifestResponse>("CardItemPacksManifestResponse", nullptr, {
    {1, "ItemPacks", &CardItemPacksManifestResponse::ItemPacks},
});

const RecordType CardPlayerAlbumsResponse::record = RecordType::Of<CardPlayerAlbumsResponse>("CardPlayerAlbumsResponse", &CollectionsPlayerAlbumsResponse::record, {});

const RecordType WildcardExchangeResponse::record = RecordType::Of<WildcardExchangeResponse>("WildcardExchangeResponse", nullptr, {
    {1, "Inventory", &WildcardExchangeResponse::Inventory},
});

}
