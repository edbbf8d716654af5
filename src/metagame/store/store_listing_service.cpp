/*
 * Holds the current player's copy of the server's store and builds offers from it. LoadIfNecessary
 * is the gate: callers queue there while one request runs, and OnStoreListings answers them
 * together. GetProducts then has the platform's prices loaded before ProductsOf turns listings
 * into items. Expire only marks the copy as stale, so the old listings stay readable until a new
 * answer comes. Purchase limits live apart from the offers, in _limits: offers of the same listing
 * share one limit object, which is how a later answer reaches offers that already exist.
 */
#include "metagame/store/store_listing_service.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/store_rules.h"
#include "metagame/store/iap_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "sdk/analytics/api/records/client_events.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

// LoadIfNecessary reads with this key and OnStoreListings writes with it. Both must agree, or the
// stored copy is never found.
static CacheKey StorefrontsKey() {
    return {"storefronts", 1};
}

void StoreListingService::Init() {
    // An answer for the previous player may have arrived after the last teardown.
    ClearPlayerData();
    AddConsoleCommands();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<MultipleDevicesDetectedEvent>([this](auto&) { Expire(); });
    // The mappings decide which storefronts the server is asked for, so a copy loaded with other
    // mappings is stale. A copy that is stale already needs no comparison.
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        if (_isFresh && Service<IConfigSettingsService>()->GetStorefrontMappings() != _requestedMappings) {
            Expire();
        }
    });
}

// ---- From the server ----

void StoreListingService::LoadIfNecessary(Answer<> onLoaded) {
    // An end that equals the current time counts as passed. If no storefront has a future end,
    // _nextEnd is empty and time alone never makes the store stale.
    const bool hasEnded = _nextEnd && *_nextEnd <= Clock::Instance()->ServerTime();
    if (_isFresh && !hasEnded) return onLoaded();
    _pendingCallbacks.push_back(std::move(onLoaded));
    // Others are waiting already, so a request is running.
    if (_pendingCallbacks.size() > 1) return;
    // The copy on the device is read only while none is in memory. Its version goes along with the
    // request, and it also serves the waiting callers if the request fails.
    if (!_store) _store = Service<DiskBasedCache>()->Get<Ref<StoreDto>>(StorefrontsKey());

    // Noted when the request is made, not when it is answered. If the mappings change in between,
    // the next profile event after the answer sees the difference and expires the store.
    _requestedMappings = Service<IConfigSettingsService>()->GetStorefrontMappings();
    auto request = Api::GetStore()
                       .With("version", _store ? _store->Version.OrIfEmpty("none") : "none")
                       .At(NetworkRequestPriority::Alone);
    if (!_requestedMappings.empty()) {
        request.AddParameter("StoreFrontMappingOverrides", Join(_requestedMappings, ","));
    }
    // An Answer reports a failure even if the request is dropped, so that no caller waits forever.
    Answer<Ref<StoreResponseDto>> done = [self = Weak(this)](const auto& data) {
        if (self) self->OnStoreListings(data);
    };
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        std::move(request), [done = std::move(done)](const auto& answer) { done(answer->Data); }));
}

Ref<StoreListingSkuDto> StoreListingService::FindListing(const Text& name) const {
    // Searches the storefronts in their order and returns the first listing with this name, so a
    // name that occurs in several storefronts gives the one from the earliest.
    if (!_store) return nullptr;
    for (auto& [context, mapping] : _store->StoreFronts) {
        for (auto& listed : mapping->StoreFront->Listings) {
            if (listed->StoreListing->Name == name) return listed->StoreListing;
        }
    }
    return nullptr;
}

// If the request has failed, the storefronts from the cache are used for now.
void StoreListingService::OnStoreListings(const Ref<StoreResponseDto>& data) {
    if (!data) Log().Warn("GetAllStoreListings response Data is null");
    if (data && data->Store) {
        // An answer may come without a store. Then the copy that is already here stays, and still
        // counts as fresh below.
        _store = data->Store;
        Service<DiskBasedCache>()->Set(StorefrontsKey(), _store);
    }
    if (data && data->PurchaseCounts) {
        // All limits are reset first, because a listing that the answer doesn't mention would
        // otherwise keep its old count. The objects are changed in place and not replaced, since
        // existing offers point to them.
        for (auto& [name, limit] : _limits) limit->ResetPurchaseLimit();
        for (auto& [name, count] : data->PurchaseCounts->LimitedPurchaseCountsWithResetTime) {
            LimitOf(name)->PurchasesCount = count->Count;
            LimitOf(name)->NextReset = count->ResetTime;
        }
    }
    // After a failure this stays false: those who wait now get the old listings, but the next
    // caller starts a new request.
    _isFresh = data && _store;
    UpdateNextEnd();
    // The list is emptied before the first callback runs. A callback may call LoadIfNecessary
    // again, which would otherwise change the list during the loop, or take the old entries for a
    // running request and wait for nothing.
    for (auto& callback : std::exchange(_pendingCallbacks, {})) callback();
}

void StoreListingService::UpdateNextEnd() {
    _nextEnd.reset();
    const DateTime now = Clock::Instance()->ServerTime();
    for (auto& context : _store ? _store->StoreFronts.Keys() : std::vector<Text>()) {
        const DateTime end =
            GetDateTimeFromTimestamp(DisplayDetails(context).Get("EndTime"), DateTime::Min());
        // Ends in the past are skipped, or the store would be loaded again on every call. At
        // 11:00, with ends at 10:00, 12:00 and 15:00, the result is 12:00. A missing or unreadable
        // time becomes DateTime::Min() and is skipped in the same way.
        if (end > now && (!_nextEnd || end < *_nextEnd)) _nextEnd = end;
    }
}

OrderedMap<Text, Text> StoreListingService::DisplayDetails(const Text& storefront) const {
    auto mapping = _store ? _store->StoreFronts.Get(storefront) : nullptr;
    return mapping && mapping->StoreFront ? mapping->StoreFront->DisplayDetails : OrderedMap<Text, Text>();
}

// ---- Offers ----

void StoreListingService::GetProducts(const Text& storefront, Answer<Products> callback) {
    GetProducts(std::vector{storefront}, [storefront, callback = std::move(callback)](const auto& products) {
        callback(products.Get(storefront));
    });
}

// The products that cost money. The platform's store knows their prices.
std::vector<Text> StoreListingService::MoneySkusOf(const std::vector<Text>& storefronts) {
    std::vector<Text> skus;
    for (auto& storefront : storefronts) {
        for (auto& listed : ListingsOf(storefront)) {
            if (CostsMoney(*listed->StoreListing)) skus.push_back(listed->StoreListing->IapSku);
        }
    }
    return skus;
}

// Two waits follow each other: the listings must be there before their SKUs are known, and the
// prices before ProductsOf can decide which offers to leave out. The service may disappear during
// either wait, so self is checked after both.
void StoreListingService::GetProducts(
    std::vector<Text> storefronts, Answer<OrderedMap<Text, Products>> callback) {
    LoadIfNecessary(
        [self = Weak(this), storefronts = std::move(storefronts), callback = std::move(callback)]() mutable {
            if (!self) return;
            const auto skus = self->MoneySkusOf(storefronts);
            self->_iap->GetProductListBySkus(skus, [self, storefronts, callback = std::move(callback)] {
                if (!self) return;
                OrderedMap<Text, Products> products;
                for (auto& storefront : storefronts) products.Set(storefront, self->ProductsOf(storefront));
                callback(products);
            });
        });
}

StoreListingService::Products StoreListingService::ProductsOf(const Text& storefront) {
    Products products;
    for (int order = 0; auto& listed : ListingsOf(storefront)) {
        auto item = GeneratePurchaseItemModel(storefront, *listed->StoreListing, listed->Name);
        // Counts the listings, not the offers that remain. If the second of three has no price,
        // the others keep the orders 0 and 2.
        item->Order = order++;
        if (!item->IsRealMoneyPurchase() || !item->Price.Empty()) products.push_back(item);
    }
    return products;
}

// The masters' medals are useless while their event isn't running.
static bool IsCommodityEligible(const Text& commodityKey) {
    // Other commodities always pass. The medals need a masters service that exists and is ready.
    if (!IsLexaroMastersCurrency(commodityKey)) return true;
    auto masters = CommonServiceFactory::GetServiceIfExists<ILexaroMastersService>();
    return masters && masters->IsReady();
}

// Serves both what an offer gives and what it costs. Null gives an empty list, and lines that
// aren't eligible are dropped from it.
static std::vector<PurchaseCommodityModel> GenerateCommodityModel(const Ref<InventoryAdjustmentDto>& lines) {
    std::vector<PurchaseCommodityModel> models;
    for (size_t i = 0; lines && i < lines->Adjustments.size(); ++i) {
        if (!IsCommodityEligible(lines->Adjustments[i]->CommodityKey)) continue;
        models.push_back(HarbixCostModel(lines->Adjustments[i]->CommodityKey, lines->Adjustments[i]->Quantity)
                .ToPurchaseCommodityModel());
    }
    return models;
}

// An offer of 2500 coins for 100 gems is a conversion. An empty list passes all_of, so an offer
// that gives only coins or gems and has no debits counts as one, too.
static bool IsCurrencyConversion(const PurchaseItemModel& item) {
    auto isCurrency = [](auto& line) {
        return line.CommodityKey == CommodityKeys::Coins || line.CommodityKey == CommodityKeys::Gems;
    };
    return std::ranges::all_of(item.Credits, isCurrency) && std::ranges::all_of(item.Debits, isCurrency);
}

// Makes a new item on each call, but takes its limit from LimitOf. Credits, debits and display
// details must be set first, since the steps after them read these.
Ref<PurchaseItemModel> StoreListingService::GeneratePurchaseItemModel(
    const Text& storefront, const StoreListingSkuDto& listing, const Text& listingId) {
    auto item = Make<PurchaseItemModel>();
    item->StorefrontContext = storefront;
    item->Name = listing.Name;
    item->ListingId = listingId;
    item->Credits = GenerateCommodityModel(listing.Credit);
    item->Debits = GenerateCommodityModel(listing.Debit);
    item->OnSale = bool(listing.OriginalListing);
    item->SetDisplayDetails({listing.DisplayDetails, listingId});
    if (IsCurrencyConversion(*item)) {
        item->InstrumentationData.TransactionData.Set("transaction_type", "convert");
    }

    if (item->FirstDebit().CommodityKey == CommodityKeys::VideoAd) {
        item->PurchaseType = PurchaseType::IAA;
        // The platform's store has no product for a video, so a name is built from the first
        // credit: 5 Gems become "gems_5_videoad".
        item->Sku = item->Credits.empty()
            ? ""
            : ToLower(Concat(item->Credits[0].CommodityKey, '_', item->Credits[0].Quantity, "_VideoAd"));
        item->Price = "FREE";
    } else if (CostsMoney(listing)) {
        item->PurchaseType = PurchaseType::IAP;
        item->Sku = listing.IapSku;
        // Without a product the price isn't set here, and ProductsOf leaves the offer out.
        if (auto* product = _iap->Product(listing.IapSku)) item->Price = product->price;
    }

    item->ItemLimit = LimitOf(listing.Name);
    auto& limit = *item->ItemLimit;
    // The rules of the limit come from the listing, while the count and the next reset come from
    // the server's answer in OnStoreListings. They are left alone here, so building an offer again
    // doesn't lose them.
    limit.PurchaseLimitPerCustomer = listing.PurchaseLimitPerCustomer.value_or(0);
    limit.ResetSpan = listing.PurchaseLimitReset;
    limit.IsAbsolute = listing.PurchaseLimitResetFixed;
    limit.OfferEnds = item->DisplayDetails.ExpireTime;
    return item;
}

// An existing entry is kept and the new object is dropped, so a name has the same limit object for
// as long as _limits holds it.
Ref<PurchaseItemLimitModel> StoreListingService::LimitOf(const Text& listingName) {
    _limits.TryAdd(listingName, Make<PurchaseItemLimitModel>());
    return _limits.At(listingName);
}

void StoreListingService::ReloadPrice(Ref<PurchaseItemModel> item) {
    Expire();
    LoadIfNecessary([self = Weak(this), item] {
        const auto listing = self ? self->FindListing(item->Name) : nullptr;
        if (!listing) return;
        // Must be read before the debits are replaced. If the item says 399 and the server now
        // says 400, IsPriceNew becomes true, and |= keeps it true after later reloads with the
        // same price. If the listing is gone, the item stays as it was.
        const int oldPrice = item->FirstDebitQuantity();
        item->Debits = GenerateCommodityModel(listing->Debit);
        item->IsPriceNew |= item->FirstDebitQuantity() != oldPrice;
    });
}

// ---- Console commands for developers ----

static std::vector<Text> SortedNames(const Ref<StoreDto>& store) {
    // The map has its own order. Sorting gives the names the same numbers in the list command and
    // in LogItems.
    auto names = store ? store->StoreFronts.Keys() : std::vector<Text>();
    std::ranges::sort(names);
    return names;
}

void StoreListingService::AddConsoleCommands() {
    auto addLimitCommand = [this](const char* command, void (*change)(PurchaseItemLimitModel&)) {
        return GameConsole::AddCallback(
            command,
            [this, change](Text storefront, Text name) {
                // These items are new, but their limits are the shared ones, so the change also
                // reaches offers on the screen. Nothing is loaded here: the command finds only
                // what is already in memory.
                for (auto& item : ProductsOf(storefront)) {
                    if (item->Name == name) return change(*item->ItemLimit);
                }
                Log()
                    .WithDimension("item_listing_name", name)
                    .WithDimension("store_front_context_name", storefront)
                    .Warn("Could not find the item in store front");
            },
            "parameters: [StoreFrontName] [ItemName]", GameConsole::CaseSensitive::YES);
    };
    _connections +=
        addLimitCommand("purchase-item-reset-limit", [](auto& limit) { limit.ResetPurchaseLimit(); });
    _connections += addLimitCommand("purchase-item-set-limit-reset-time-1-min", [](auto& limit) {
        if (limit.ResetSpan) limit.NextReset = Clock::Instance()->ServerTime().AddSeconds(10);
    });
    _connections += GameConsole::AddCallback(
        "list-store-front-context-items", [this](Text contextOrIndex) { LogItems(contextOrIndex); },
        "parameters: [ContextOrIndex]");
    _connections += GameConsole::AddCallback(
        "list-store-front-mappings",
        [this] {
            for (int i = 0; auto& name : SortedNames(_store)) {
                Log().Info(Concat(i++, ". ", name, " [", ListingsOf(name).size(), " items]"));
            }
        },
        "");
}

void StoreListingService::LogItems(const Text& contextOrIndex) {
    for (int index = 0; auto& name : SortedNames(_store)) {
        const bool isIndex = ParseNumber<int>(contextOrIndex) == index;
        // Has to come before the continue, so that skipped storefronts are counted. With CoinStore
        // and GemStore, both "1" and "gemstore" choose the second.
        ++index;
        if (!isIndex && !EqualIgnoreCase(name, contextOrIndex)) continue;
        Log().Info(Concat("Items in ", name, " [", ListingsOf(name).size(), " items]"));
        for (int i = 0; auto& listed : ListingsOf(name)) {
            Log().Info(Concat(i++, ". ", listed->StoreListing->Name));
        }
        return;
    }
    Log().WithDimension("context_or_index", contextOrIndex).Warn("There's no context matching.");
}

}
