/*
 * Chooses the packs and the bundle for a player who lacks gems or medals, shows them in a popup
 * and sells them. ProcessConfig sets the title, the logo and, for medals, the end and the icon of
 * the event, and then requests the products of three storefronts. The answer goes to
 * OnUpsellProductsLoaded, which has UpsellOffers::Choose make the selection, fills the popup's
 * lists and reports the impression. The selection stays in _offers, because the later analytics
 * events take their screen name from it. A successful purchase closes the popup.
 */
#include "metagame/store/upsell.h"

#include "base/culture.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/sprite.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/store/store_listing_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

// AmountNeeded, From, Logo and IncludeBestValue keep their defaults here, so the caller has to set
// them afterwards. With AmountNeeded at 0, every pack counts as large enough, and the offer begins
// with the smallest one.
CurrencyUpsellBasePopupConfig::CurrencyUpsellBasePopupConfig(
    Text commodityKey, Text storefront, Text liveOpsStorefront, Text defaultStorefront)
    : PopupConfig("GemsUpsellPopupContent", "popups/outofcurrency.ab"),
      CommodityKey(std::move(commodityKey)),
      StorefrontContext(std::move(storefront)),
      LiveOpsStorefrontContext(std::move(liveOpsStorefront)),
      DefaultStorefrontContext(std::move(defaultStorefront)) {
    PopupContentAnalyticsModel = Make<::Harbix::PopupContentAnalyticsModel>(
        "upsell_popup", "upsell_popup", UIScreenType::Popup, "purchase", "", "");
}

// ---- What to offer ----

// Whether each chest of the bundle contains cosmetics, and the player already has all of them.
static bool BundleHasAllComponentCardsOffered(const PurchaseItemModel& bundle) {
    Service<IVanityService> vanity;
    // Without this flag, a bundle that has no chests would pass the loop and count as fully owned.
    bool hasChests = false;
    for (auto& line : bundle.Credits) {
        if (line.CommodityCategoryKey != "PrizeBoxes") continue;
        hasChests = true;
        bool hasCosmetics = false;
        for (auto& reward : HarbixRewardModel(line.CommodityKey, 1).GetAllPrizeBoxReward()) {
            const auto cosmetic = vanity->GetBaseVanityModelByKey(reward->CommodityKey);
            // One cosmetic that is still incomplete is enough to keep the bundle on offer.
            if (cosmetic && !cosmetic->IsComplete()) return false;
            hasCosmetics |= bool(cosmetic);
        }
        // A chest without cosmetics always has something to give, so its bundle is never treated
        // as used up.
        if (!hasCosmetics) return false;
    }
    return hasChests;
}

// Packs and bundles are chosen independently, so either part of the result may be empty. For packs
// of 100, 500 and 1200 and a need of 300, the offer is 500 and 1200. For a need of 600, it is 1200
// alone with gems, but 500 and 1200 with medals.
UpsellOffers UpsellOffers::Choose(
    const Products& main, const Products& liveOps, const CurrencyUpsellBasePopupConfig& config) {
    auto creditedAmount = [&](auto& item) { return item->QuantityCredited(config.CommodityKey); };
    auto isLargeEnough = [&](auto& item) { return creditedAmount(item) >= config.AmountNeeded; };
    // Offers that are paid with a video are left out if the player can't watch one now, since they
    // couldn't be bought.
    const bool canWatchVideos =
        Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::OUT_OF_CURRENCY_REWARDED);
    // Keeps the order of the storefront. Items that don't credit the wanted commodity at all are
    // dropped, as are those whose purchase limit is reached.
    auto selectAvailable = [&](const Products& products, bool areBundles) {
        Products selected;
        std::ranges::copy_if(products, std::back_inserter(selected), [&](auto& item) {
            return item->IsABundle() == areBundles && creditedAmount(item) > 0 &&
                !item->IsPurchaseLimitReached() && (!item->IsVideoAd() || canWatchVideos);
        });
        return selected;
    };

    UpsellOffers offers;
    auto packs = selectAvailable(main, /*areBundles=*/false);
    // The search below relies on the ascending order: the first pack that is large enough is then
    // also the smallest such pack. Packs with equal amounts stay in the storefront's order.
    std::ranges::stable_sort(packs, {}, creditedAmount);
    auto first = std::ranges::find_if(packs, isLargeEnough);
    // If no pack is large enough, the largest one is offered.
    if (first == packs.end() && !packs.empty()) --first;
    // The largest pack of medals isn't offered alone, but together with the next smaller one.
    if (config.CommodityKey != "Gems" && first != packs.begin() && std::next(first) == packs.end()) --first;
    // Takes two packs, or fewer if the list ends earlier. If there are no packs, first equals both
    // begin and end, so nothing is copied.
    offers.Packs.assign(first, first + std::min<ptrdiff_t>(2, packs.end() - first));
    if (config.IncludeBestValue && offers.Packs.size() == 2) {
        // The search starts behind the first pack, which therefore stays. If 100, 500, 1200 and
        // 3000 are for sale, 50 are needed and 3000 is marked as the best value, the offer becomes
        // 100 and 3000 instead of 100 and 500. Without a marked pack, the next larger one remains.
        auto best =
            std::find_if(first + 1, packs.end(), [](auto& pack) { return pack->DisplayDetails.IsBestValue; });
        if (best != packs.end()) offers.Packs[1] = *best;
    }

    auto bundles = selectAvailable(liveOps, /*areBundles=*/true);
    std::erase_if(bundles, [](auto& bundle) { return BundleHasAllComponentCardsOffered(*bundle); });
    // Must be set before the fallback below refills the list from the main storefront, or those
    // bundles would be reported as live ops too.
    offers.BundleIsLiveOps = !bundles.empty();
    if (bundles.empty()) bundles = selectAvailable(main, /*areBundles=*/true);
    if (bundles.empty()) return offers;
    auto bundle = bundles.begin();
    // Of several bundles with medals, the smallest one that is large enough is offered, or else the largest.
    if (config.CommodityKey != "Gems") {
        std::ranges::stable_sort(bundles, {}, creditedAmount);
        bundle = std::ranges::find_if(bundles, isLargeEnough);
        // Stepping back is possible because an empty list has already returned above. For gems,
        // there is no sorting, and the first bundle of the storefront is taken.
        if (bundle == bundles.end()) --bundle;
    }
    offers.Bundle = *bundle;
    return offers;
}

// The words have a fixed order, so the same kind of offer always gets the same name. Two packs,
// one of them with a gift, and a live ops bundle give "sku_gift_bundle_liveops".
Text UpsellOffers::TypeName() const {
    std::vector<Text> words;
    if (!Packs.empty()) words.push_back("sku");
    if (std::ranges::any_of(Packs, [](auto& pack) { return !pack->DisplayDetails.Gifts.empty(); })) {
        words.push_back("gift");
    }
    if (Bundle) words.push_back(BundleIsLiveOps ? "bundle_liveops" : "bundle");
    return words.empty() ? "none" : Join(words, "_");
}

// ---- The popup ----

using Config = CurrencyUpsellBasePopupConfig;

void GemsUpsellPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _loadingProducts, _isEmpty, _hasLogo, _logo, _upsellProducts, _bundle, _endDate,
        _ends, _hasEndDate, _isUsedUp, _next, _load);
    PopupContent::Fields(binder);
}

void GemsUpsellPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _hasLogo.Set(config.Logo.IsValid());
    if (_hasLogo) _logo.Set(Make<AssetConfig>(config.Logo));
    const bool isMasters = IsLexaroMastersCurrency(config.CommodityKey);
    if (isMasters || config.From == NavigationToUpsell::HEADER || config.AmountNeeded <= 0) {
        // The usual title says that the player needs more. That may not be true here.
        titleLocalizationKey = "";
        titleString =
            Format("UPSELL_HEADER_GET"_text.Localize(), InSentence(CommodityName(config.CommodityKey, 2)));
    }
    if (isMasters) {
        // Medals can only be used while their event is running, so the popup shows when it ends.
        Service<ILexaroMastersService> masters;
        // An end date is needed for the rest of this block: without one, no currency is looked up,
        // and the popup shows neither the end nor the medal's icon.
        _endDate.Set(masters->EndsOn());
        // The generic currency of the config stands for this one, which belongs to the event.
        const auto currency = _endDate.Value() ? masters->CurrencyCommodity() : nullptr;
        _hasEndDate.Set(currency != nullptr);
        if (currency) {
            // The event's name is looked up by the last part of the currency's key: a key "A.B"
            // leads to "Collection.B".
            const Text event =
                CommodityName(Concat("Collection.", Split(currency->CommodityKey, ".").back()), 1);
            // Passing "{0}" as an argument puts a placeholder into the finished text, where the
            // remaining time can be filled in later.
            _ends.Set(Format("UPSELL_HEADER_GET_SUBTITLE"_text.Localize(), event, "{0}"));
            // The callback uses this directly, so it must not run after the popup is gone. The
            // connection is held in a member for that long.
            _iconLoad = Service<IAssetService>()->LoadAsset<Sprite>(
                *currency->IconConfig, [this](const Ref<Sprite>& medal) { icon = medal; });
        }
    }
    LoadOffers();
}

void GemsUpsellPopupContent::LoadOffers() {
    auto& config = ConfigAs<Config>();
    // The popup may be closed before the products arrive, so the callback holds it only weakly.
    Service<StoreListingService>()->GetProducts(
        {config.StorefrontContext, config.LiveOpsStorefrontContext, config.DefaultStorefrontContext},
        [self = Weak(this)](const OrderedMap<Text, UpsellOffers::Products>& products) {
            if (self) self->OnUpsellProductsLoaded(products);
        });
}

// The storefront's details decide about the badge. If "Slot1Badge" is "true" in any casing, the
// item shows the text under "Slot1Text", or the best value tag if there is no such text.
static Ref<StoreItemModel> MakeItemWithBadge(
    const Ref<PurchaseItemModel>& offer, const Text& badgeKey, const Text& textKey) {
    auto item = Make<StoreItemModel>(offer);
    const auto details = Service<StoreListingService>()->DisplayDetails(offer->StorefrontContext);
    if (EqualIgnoreCase(details.Get(badgeKey), "true")) {
        item->Badge = details.Get(textKey, "SKU_TAG_BESTVALUE");
    }
    return item;
}

void GemsUpsellPopupContent::OnUpsellProductsLoaded(
    const OrderedMap<Text, UpsellOffers::Products>& products) {
    auto& config = ConfigAs<Config>();
    // The default storefront steps in only if the main one has no products whatsoever. If it has
    // some, but none of them can be offered, there is no fallback.
    auto main = products.Get(config.StorefrontContext);
    _offers = UpsellOffers::Choose(main.empty() ? products.Get(config.DefaultStorefrontContext) : main,
        products.Get(config.LiveOpsStorefrontContext), config);
    for (int slot = 0; auto& pack : _offers.Packs) {
        // The counter is raised before use, so the slots are numbered from 1.
        const Text slotName = Concat("Slot", ++slot);
        _upsellProducts.Add(MakeItemWithBadge(pack, slotName + "Badge", slotName + "Text"));
    }
    if (_offers.Bundle) {
        _bundle.Add(MakeItemWithBadge(_offers.Bundle, "BundleOfferBadge", "BundleOfferBadgeText"));
    }
    _loadingProducts.Set(false);
    const bool isEmpty = !_upsellProducts.Any() && !_bundle.Any();
    // Looks through the products of all requested storefronts, not just the chosen ones, since
    // Choose has already dropped those that are used up. Of resets at 18:00 and 12:00, the one at
    // 12:00 is kept.
    std::optional<DateTime> nextReset;  // when the first offer that is used up can be bought again
    for (auto& [storefront, items] : products) {
        for (auto& item : items) {
            const auto reset = item->IsPurchaseLimitReached() ? item->ItemLimit->NextReset : std::nullopt;
            if (reset && (!nextReset || *reset < *nextReset)) nextReset = reset;
        }
    }
    _next.Set(nextReset);
    // At most one of these two is true: an empty popup either announces when offers return or says
    // that there are none.
    _isUsedUp.Set(isEmpty && nextReset);
    _isEmpty.Set(isEmpty && !nextReset);
    // Comes last, because the report reads both the filled lists and _offers.
    Report("IMPRESSION", nullptr);
}

void GemsUpsellPopupContent::Purchase(const Ref<StoreItemModel>& item) {
    if (IsBeingClosed() || !NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    Report("CLICK", item->PurchaseModel->Sku);
    if (item->PurchaseModel->IsVideoAd()) ReportVideo();
    // The purchase may outlast the popup, hence the weak reference. If it fails or is cancelled,
    // the popup stays open for another try.
    item->Purchase([self = Weak(this)](const Ref<PurchaseTransaction>& transaction) {
        if (self && transaction->IsSuccesfulPurchase()) self->DestroyPopup();
    });
}

void GemsUpsellPopupContent::Cancel() {
    Report("CLICK", "close");
    PopupContent::Cancel();
}

// Sent in addition to the click that Purchase has already reported.
void GemsUpsellPopupContent::ReportVideo() {
    ScreenInteractionEvent event;
    event.InteractionCategory = "rewarded_video";
    event.ScreenName = _offers.TypeName();
    event.InteractionType = "IMPRESSION";
    event.EntityName = "upsellGemsStore";
    analyticsModule.Publish(event);
}

void GemsUpsellPopupContent::Report(const Text& interaction, const Text& button) {
    ScreenInteractionEvent event;
    event.InteractionCategory = ConfigAs<Config>().CommodityKey == "Gems"
        ? "out_of_gems_popup"
        : "out_of_lexaro_masters_currency_popup";
    event.ScreenName = _offers.TypeName();
    event.InteractionType = interaction;
    event.ButtonName = button;
    // Only an impression carries the list of products, packs before the bundle, as in [{"product":
    // "sku1"}, {"product": "sku2"}]. It also tells where the player came from.
    if (interaction == "IMPRESSION") {
        Value::List shown;
        for (auto* items : {&_upsellProducts, &_bundle}) {
            for (auto item : *items) shown.push_back(Value::Map{{"product", item->PurchaseModel->Sku}});
        }
        event.ScreenContent = ToJson(Value(shown));
        event.PreviousScreenName = ToLower(EnumName(Service<INavigationService>()->Current()->View));
        event.InteractionTrigger = ToLower(popupConfig->assetName + "/" + ConfigAs<Config>().From);
    }
    analyticsModule.Publish(event);
}

}
