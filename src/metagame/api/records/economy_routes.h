// The requests about what players own, earn and buy.
#pragma once
#include "metagame/api/records/charms.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/store.h"
#include "sdk/ads/api/records/ads.h"

namespace Lexaro::Api {

// The first type argument is the record that is sent and the second is the record that comes back;
// void stands for a request without a body. As inline constexpr, the constant can sit in a header
// that several sources include without a duplicate definition.
inline constexpr Endpoint<void, InventoryResponse> GetInventory{Get, "inventory/me/inventory"};
// Answers with the owned items together with the metagame objects and the inventory state, so it
// needs a different response record from GetInventory.
inline constexpr Endpoint<void, LexaroInventoryResponse> GetFullInventory{
    Get, "inventory/me/inventory/lexaro"};
inline constexpr Endpoint<CommodityCreditRequest, InventoryTransactionResponse> AdjustInventory{
    Post, "inventory/adjust"};
inline constexpr Endpoint<void, CommodityManifestResponse<CommodityDto>> GetCommodities{
    Get, "config/commodity/manifest"};

inline constexpr Endpoint<void, StoreResponseDto> GetStore{Get, "store"};
// Opening and closing a transaction both answer with PurchaseStateDto, so the same code can take
// in either result.
inline constexpr Endpoint<PurchaseInitRequest, PurchaseStateDto> OpenTransaction{Post, "store/purchase/init"};
inline constexpr Endpoint<PurchaseStateUpdateRequest, PurchaseStateDto> CloseTransaction{
    Post, "store/purchase/update/state"};
inline constexpr Endpoint<HarbixPurchaseRequest, HarbixPurchaseResponse> BuyWithMoney{Post, "store/purchase"};
// Takes the same body as BuyWithMoney but answers with another record, and its path has a {} slot
// that has to be filled for each call. The two constants can't be swapped.
inline constexpr Endpoint<HarbixPurchaseRequest, PurchaseResponse> BuyWithCurrency{
    Post, "store/internal/purchase/{}"};

inline constexpr Endpoint<void, PrizeBoxesResponse> ListPrizeBoxes{Get, "prizebox/unclaimed"};
// Names one box in the path, whereas ClaimPrizeBoxes posts its selection in a body.
inline constexpr Endpoint<void, ClaimPrizeboxDto> ClaimPrizeBox{Get, "prizebox/claim/v2/{}"};
inline constexpr Endpoint<ClaimPrizeBoxesRequest, std::vector<Ref<PrizeBoxDto>>> ClaimPrizeBoxes{
    Post, "prizebox/claim/prizeboxes"};
inline constexpr Endpoint<void, RewardedAdResponse> ClaimPrizeBoxVideo{Get, "prizebox/claim/adrewards/{}"};

inline constexpr Endpoint<void, CharmVariantsManifestResponse> GetCharmManifest{Get, "charms/manifest"};
// Shares its response type with GetCharmManifest, so only the extra path value sets the two apart.
inline constexpr Endpoint<void, CharmVariantsManifestResponse> GetCharmManifestSince{
    Get, "charms/manifest/{}"};
inline constexpr Endpoint<void, UserCharmsResponse> GetCharms{Get, "charms/me"};
inline constexpr Endpoint<void, UserCharmsResponse> ActivateCharm{Post, "charms/activate/{}"};
// The slot is in the middle of this path: the value 7 gives "charms/activate/7/extended".
inline constexpr Endpoint<void, UserCharmsResponse> ActivateCharmExtended{
    Post, "charms/activate/{}/extended"};
// Has the path of ActivateCharm without the slot, because the charm is described in the
// CharmRequest body.
inline constexpr Endpoint<CharmRequest, UserCharmsResponse> DebugActivateCharm{Post, "charms/activate"};
inline constexpr Endpoint<CharmRequest, UserCharmsResponse> DebugGrantCharm{Post, "charms/grant"};
// Leaves both type arguments at their defaults; what to end is told by the path alone.
inline constexpr Endpoint<> DebugEndCharm{Delete, "charms/{}"};

}
