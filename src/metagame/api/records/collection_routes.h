// The requests about albums, card packs and draws.
#pragma once
#include "metagame/api/records/cards.h"
#include "metagame/api/records/gacha.h"
#include "metagame/api/records/pack_mania.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/gacha.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro::Api {

// The template arguments are the request body and the response; `void` in first place means that
// no body is sent.
inline constexpr Endpoint<void, CardAlbumsManifestResponse> ListAlbums{
    Get, "card-collections/all-albums-manifest"};
inline constexpr Endpoint<void, CardPlayerAlbumsResponse> ListAlbumProgress{
    Get, "card-collections/me/albums/all"};
// Each `{}` in a path is a gap for the caller to fill, here with one album.
inline constexpr Endpoint<void, InventoryTransactionResponse> ClaimAlbum{
    Post, "card-collections/me/albums/{}/claim-completion-rewards"};
// Two gaps, album first and set second: "a1" and "s2" give
// "card-collections/me/albums/a1/sets/s2/claim-completion-rewards". Swapping the values would
// still compile but would name the wrong thing.
inline constexpr Endpoint<void, InventoryTransactionResponse> ClaimAlbumSet{
    Post, "card-collections/me/albums/{}/sets/{}/claim-completion-rewards"};
inline constexpr Endpoint<void, InventoryTransactionResponse> RedeemScrap{
    Post, "card-collections/scrap/{}/redeem"};
// The cards go in the request body, so this path has no gaps.
inline constexpr Endpoint<WildcardExchangeRequest, WildcardExchangeResponse> ExchangeWildcard{
    Post, "card-collections/wildcard/exchange"};

inline constexpr Endpoint<void, CardItemPacksManifestResponse> ListCardPacks{
    Get, "card-collections/item-packs-manifest"};
// Opening one pack needs its id in the path, whereas OpenCardPacks below takes neither an id nor a
// body.
inline constexpr Endpoint<void, InventoryTransactionResponse> OpenCardPack{
    Post, "card-collections/me/owned-item-packs/{}/claim"};
inline constexpr Endpoint<void, InventoryTransactionResponse> OpenCardPacks{
    Post, "card-collections/me/owned-item-packs/claim-all"};
// With no template arguments, the endpoint names neither a body nor a response type.
// SendPacksToInbox names its body, the list of pack ids.
inline constexpr Endpoint<> SendPendingPacksToInbox{
    Post, "card-collections/me/owned-item-packs/send-pending-to-inbox"};
inline constexpr Endpoint<SendToInboxOwnedItemPackRequest> SendPacksToInbox{
    Post, "card-collections/me/owned-item-packs/send-to-inbox"};
inline constexpr Endpoint<void, InventoryTransactionResponse> ClaimPackVideo{
    Post, "ad-rewards/request/{}/claim"};
inline constexpr Endpoint<void, VureDuvidManifestResponse> GetPackMania{Get, "pack-mania/manifest"};

// The manifest template is filled in with the card versions of the event and of the draw.
inline constexpr Endpoint<void,
    GachaEventManifestResponse<CardCollectionsGachaEventDto, CardCollectionsGachaDrawDto>>
    ListDraws{Get, "cards-gacha/manifest"};
// Takes two path values and returns the result at once, without a separate pick request.
inline constexpr Endpoint<void, GachaResultDto> DrawTile{Post, "cards-gacha/{}/{}/draw"};
inline constexpr Endpoint<void, MasterGachaDto> GetMasterDraw{Get, "cards-gacha/master/manifest"};
inline constexpr Endpoint<void, MasterGachaPendingResponse> GetPendingMasterDraw{
    Get, "cards-gacha/master/pending"};
// A master draw has two requests: this one returns a MasterGachaDrawResponse, and PickMasterTile
// returns the inventory transaction. GetPendingMasterDraw reads what is pending between requests.
inline constexpr Endpoint<MasterGachaDrawRequest, MasterGachaDrawResponse> DrawMasterTiles{
    Post, "cards-gacha/master/{}/draw"};
inline constexpr Endpoint<MasterGachaPickRequest, InventoryTransactionResponse> PickMasterTile{
    Post, "cards-gacha/master/{}/pick"};

}
