/*
 * Offers more time or turns when a round has ended, for gems, for a video or from what the player
 * already owns. ProcessConfig requests the listings, OnProductsReceived picks at most one offer
 * for gems and one for a video, and UpdateOffers decides which is shown. A successful purchase and
 * the use of an owned extension both end in OnExtendPlaySuccess, which keeps the listing for
 * Settle to pass to the config's callbacks. _isInputLocked is shared by all these paths and by the
 * timer, so that a purchase and the end of the offer don't interfere. The subclass at the end
 * narrows the listings to one price tier first.
 */
#include "modes/round_extension/round_extension_popup.h"

#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/timer_vm.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/profile_service.h"
#include "modes/api/triggers.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/boost_costs.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

using Listing = Ref<PurchaseItemModel>;
using Listings = std::vector<Listing>;

static constexpr const char* BOOSTS = "Boosts";
static constexpr const char* ROUND_EXTENSIONS = "RoundExtensions";

// ---- What to offer ----

// What the listing gives of the category, or null.
static const PurchaseCommodityModel* CreditOf(const PurchaseItemModel& listing, const Text& category) {
    // The first credit of the category counts. The pointer leads into the listing, so it is valid
    // just as long as the listing's credits are.
    auto found = std::ranges::find(listing.Credits, category, &PurchaseCommodityModel::CommodityCategoryKey);
    return found == listing.Credits.end() ? nullptr : &*found;
}

static bool HasKey(const std::vector<Text>& keys, const Text& key) {
    return std::ranges::any_of(keys, [&](auto& other) { return EqualIgnoreCase(other, key); });
}

// Compares the number of credits and their keys, in any order. Quantities don't matter, so one and
// three pieces of the same commodity count as the same contents.
static bool HasSameContents(const PurchaseItemModel& one, const PurchaseItemModel& other) {
    std::vector<Text> keys;
    for (auto& credit : one.Credits) keys.push_back(credit.CommodityKey);
    return other.Credits.size() == keys.size() &&
        std::ranges::all_of(other.Credits, [&](auto& credit) { return HasKey(keys, credit.CommodityKey); });
}

static Listing FindListing(const Listings& listings, Callee<bool(const PurchaseItemModel&)> matches) {
    auto found = std::ranges::find_if(listings, [&](auto& listing) { return matches(*listing); });
    return found == listings.end() ? nullptr : *found;
}

// Prefers listings that contain a boost the player would otherwise have to pay for. Gems are
// chosen first, and the video then has to fit that choice.
RoundExtensionOffers RoundExtensionOffers::Choose(
    const Listings& listings, const std::vector<Text>& wantedBoostKeys) {
    Listings forGems, forVideos;
    for (auto& listing : listings) {
        for (auto& credit : listing->Credits) {
            if (!HasKey(wantedBoostKeys, credit.CommodityKey)) continue;
            auto& group = listing->IsVideoAd() ? forVideos : forGems;
            // A listing is added once for each wanted boost it gives, so one with two of them has
            // two entries in the random choice.
            group.push_back(listing);
        }
    }
    RoundExtensionOffers offers;
    if (!forGems.empty()) {
        offers.Gems = PickRandom(forGems);
    } else {
        // Without a wanted boost, the first gems listing will do that has no boost at all or gives
        // an extension along with it. Listings that give a boost alone are passed over.
        offers.Gems = FindListing(listings, [](auto& listing) {
            return !listing.IsVideoAd() &&
                (!CreditOf(listing, BOOSTS) || CreditOf(listing, ROUND_EXTENSIONS));
        });
    }
    auto plainVideo = FindListing(
        listings, [](auto& listing) { return listing.IsVideoAd() && !CreditOf(listing, BOOSTS); });
    // A video without a boost stands in when no video gives a wanted one.
    if (forVideos.empty() && plainVideo) forVideos = {plainVideo};
    if (offers.Gems) {
        // Both buttons share one description, so both offers must give the same. If the gems
        // listing gives turns and a boost, a video with just the turns is dropped, since it has
        // one credit instead of two.
        offers.Video =
            FindListing(forVideos, [&](auto& video) { return HasSameContents(*offers.Gems, video); });
    } else if (!forVideos.empty()) {
        offers.Video = PickRandom(forVideos);
    }
    return offers;
}

// The boosts of the game that the player can no longer use for free.
static std::vector<Text> GetAvailableBoosts(const Ref<GameDetailDto>& game) {
    std::vector<Text> keys;
    // Without a game or its boosts the list is empty, and Choose falls back to the listings that
    // need no wanted boost.
    auto boosts = game ? GetParcel<BoostsDataParcel>(game->Data) : nullptr;
    if (!boosts) return keys;
    for (BoostType type : boosts->BoostsAvailablePerUser.Get(game->CurrentPlayerId)) {
        if (!boosts->HasFreebieLeft(game->CurrentPlayerId, type)) {
            keys.push_back(BoostCommodityMapping::GetListedKey(type));
        }
    }
    return keys;
}

// Null if the listing doesn't extend the game. The offers and the owned listings are checked with
// this before they are used, so later steps can rely on a result.
static Ref<RoundExtension> ExtensionOf(const PurchaseItemModel& listing) {
    auto* credit = CreditOf(listing, ROUND_EXTENSIONS);
    return credit
        ? Service<IHarbixCommodityService>()->GetCommodityMetadata<RoundExtension>(credit->CommodityKey)
        : nullptr;
}

// ---- Opening ----

void RoundExtensionPopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, RoundExtensionPopupContent, _rangeDisplay);
}

void RoundExtensionPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _purchaseItem, _purchaseTrigger, _extensionTurns, _extensionTurnsLabel,
        _extensionTime, _boostType, _loadingProducts, _boostAvailable, _turnsAvailable, _timeAvailable,
        _canExtendGameWithGems, _canExtendGameWithAd, _isRewardedVideoAvailable, _purchaseAllowed,
        _internetAvailable, _ownsExtension, _onPurchasing, _onWatchAd, _onUseOwned, _onPurchaseFinished,
        _overtimePurchaseSuccessful, _onLoaded, _noVideoYet);
    PopupContent::Fields(binder);
}

// Prepares everything that can be shown before the listings arrive. The timer gets its end here
// but starts after the intro.
void RoundExtensionPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const int staleTime = ConfigAs<Config>().StaleTime;
    // Without a positive stale time there is no timer, and the offer doesn't run out.
    if (staleTime > 0) _timer = node->Get<TimerVM>();
    if (_timer) {
        // The end is fixed now, so the intro uses up part of the time. A stale time of 30000 ends
        // the offer 30 seconds from here.
        const DateTime endsOn = Clock::Instance()->DeviceTime().AddMilliseconds(staleTime);
        _timer->Initialize(endsOn, _rangeDisplay, /*autoStart=*/false, /*lexicalDisplay=*/false,
            /*calculatePercent=*/false, /*totalTime=*/0);
    }
    SubscribeToEvents();
    Service<ITriggerService>()->CheckTrigger(
        Triggers::EnterOvertime, /*callback=*/nullptr, /*allowDynamic=*/false);
    _internetAvailable.Set(
        ConfigAs<Config>().InternetAvailable || NetworkHealthHelper::IsInternetReachable());
    // Remembered so that OnDestroyed disables the header just when it was enabled here.
    _showsHeader = true;
    Service<IRewardService>()->EnableHeader("Popups");
    // The player may own an extension, if an earlier purchase has succeeded after its popup had closed.
    Service<ILexaroProfileService>()->RefreshInventory();
    // Comes last because it can cancel the popup right away.
    GetProducts();
}

void RoundExtensionPopupContent::SubscribeToEvents() {
    // Both kinds of network events end here, and the latest one decides.
    auto setOnline = [this](bool online) {
        _internetAvailable.Set(online);
        UpdatePurchaseAllowed();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>(
        [setOnline](auto& e) { setOnline(e.IsOnline); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [setOnline](auto& e) { setOnline(e.IsReachable()); });
    _connections += DomainEvents::RegisterDomainEventHandler<Harbix::RewardedVideoLoadedAdEvent>(
        [this](auto& e) { _isRewardedVideoAvailable.Set(e.IsLoaded); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (e.IsPaused) {
            // Nothing can be bought while the app is paused. On return the state is worked out
            // afresh, because the connection or the event may have ended in the meantime.
            _purchaseAllowed.Set(false);
        } else {
            UpdatePurchaseAllowed();
        }
    });
}

void RoundExtensionPopupContent::GetProducts() {
    auto& context = ConfigAs<Config>().StoreFrontContext;
    if (context.Empty()) return Cancel();
    // The answer may arrive after the popup has gone, so the callback holds it weakly and also
    // gives up if it is closing.
    Service<ILexaroPurchaseService>()->GetProducts(context, [self = Weak(this)](const Products& listings) {
        if (!self || self->IsBeingClosed()) return;
        // Keeps the full list, even if a subclass offers a part of it, so that FindOwnedItem can
        // find extensions from any of these listings.
        self->_listings = listings;
        if (!listings.empty()) return self->OnProductsReceived(listings);
        Log::Error("Retrieving extension commodity failed: items are empty");
        self->Cancel();
    });
}

void RoundExtensionPopupContent::OnProductsReceived(const Products& listings) {
    auto offers =
        RoundExtensionOffers::Choose(listings, GetAvailableBoosts(ConfigAs<Config>().GameDetailDto));
    if (offers.Gems) {
        SetGemsItem(offers.Gems);
    } else {
        Log::Warn("No suitable gems item to extend the game!");
    }
    if (offers.Video) SetAdItem(offers.Video);
    // Checks what was accepted, not what was chosen, because SetGemsItem and SetAdItem can refuse
    // a listing. With neither left, there is nothing to offer.
    if (!_purchaseItem.Value() && !_rewardedVideoItem) return Cancel();
    for (auto& listing : {_purchaseItem.Value(), _rewardedVideoItem}) {
        if (listing) PublishOfferEvent(RoundExtensionEventName::IMPRESSION, *listing);
    }
    PublishInteraction(InteractionType::IMPRESSION);
    // Has to come before the two updates: UpdateOffers returns while products are loading, and
    // UpdatePurchaseAllowed would refuse.
    _loadingProducts.Set(false);
    UpdateOffers();
    UpdatePurchaseAllowed();
}

// Finds a listing whose contents the player already owns. All of them must be there, because the game uses up
// everything that the listing gives. If several listings fit, the one that gives most is returned.
Listing RoundExtensionPopupContent::FindOwnedItem() const {
    Service<ILexaroProfileService> profile;
    Listing richest;
    int maxQuantity = 0;
    for (auto& listing : _listings) {
        if (!ExtensionOf(*listing)) continue;
        int quantity = 0;
        // The count stops at the first credit that is missing. That does no harm, as a partial sum
        // is used just when ownsAll is true.
        const bool ownsAll = std::ranges::all_of(listing->Credits, [&](auto& credit) {
            quantity += credit.Quantity;
            return profile->GetInventory(credit.CommodityKey) >= credit.Quantity;
        });
        // A listing with one extension and one boost counts 2 and beats one with a single
        // extension. On a tie, the earlier listing stays.
        if (ownsAll && quantity > maxQuantity) {
            richest = listing;
            maxQuantity = quantity;
        }
    }
    return richest;
}

// The listing must give an extension, since its metadata and credit are used without a check.
// Showing the same listing again changes nothing.
void RoundExtensionPopupContent::ShowContents(const Listing& listing) {
    const Listing previousListing = std::exchange(_shownListing, listing);
    if (previousListing == listing) return;
    auto* boost = CreditOf(*listing, BOOSTS);
    if (boost) _boostType.Set(BoostCommodityMapping::GetBoostTypeFromCommodityKey(boost->CommodityKey));
    // Without a boost, _boostType keeps its former value, so this flag tells whether that value
    // counts.
    _boostAvailable.Set(boost != nullptr);
    UpdateExtensionsDescription(*ExtensionOf(*listing), CreditOf(*listing, ROUND_EXTENSIONS)->Quantity);
}

void RoundExtensionPopupContent::UpdateOffers() {
    // Before the listings have arrived there may be nothing to show, and ShowContents needs a
    // listing.
    if (_loadingProducts || IsBeingClosed()) return;
    const auto owned = FindOwnedItem();
    // What the player owns comes first, then the offer for gems, then the video.
    // OnProductsReceived has made sure that at least one of the last two exists.
    auto shown = owned;
    if (!shown) shown = _purchaseItem.Value();
    if (!shown) shown = _rewardedVideoItem;
    ShowContents(shown);
    _ownsExtension.Set(owned != nullptr);
    // Nobody should pay for something they already have, so an owned extension hides both other
    // offers.
    _canExtendGameWithGems.Set(!_ownsExtension && _purchaseItem.Value());
    _canExtendGameWithAd.Set(!_ownsExtension && _rewardedVideoItem);
}

// Offers the listing only if it would extend the game, so that the player doesn't pay for nothing.
void RoundExtensionPopupContent::SetGemsItem(const Listing& item) {
    if (item->Debits.empty()) return Log::Error("Retrieving extension commodity failed: there is no debits");
    if (!ExtensionOf(*item)) return Log::Error("Retrieving extension commodity failed: there is no credits");
    if (auto& game = ConfigAs<Config>().GameDetailDto) {
        // The details are written into the listing itself, so they go along when it is bought.
        SetInstrumentationData(item->InstrumentationData);
        for (auto& [key, value] : game->InstrumentationData()) {
            item->InstrumentationData.TransactionData.Set(key, value.ToText());
        }
    }
    _purchaseItem.Set(item);
}

void RoundExtensionPopupContent::SetAdItem(const Listing& item) {
    Service<IAdsService> ads;
    // A listing without an extension or with its limit reached is dropped, as is a placement that
    // isn't eligible. A video that just hasn't loaded yet is kept, because an event can report it
    // as loaded later.
    if (!ExtensionOf(*item) || item->IsPurchaseLimitReached()) return;
    if (!ads->IsRewardedVideoEligible(GetAdsPlacement())) return;
    _rewardedVideoItem = item;
    _isRewardedVideoAvailable.Set(ads->IsRewardedVideoLoaded());
}

void RoundExtensionPopupContent::UpdateExtensionsDescription(const RoundExtension& metadata, int quantity) {
    // Two turns with a quantity of 3 make 6. The singular label is used for exactly 1.
    _extensionTurns.Set(metadata.Turns * quantity);
    _turnsAvailable.Set(_extensionTurns > 0);
    const LocalizableString one{"TRN_LABEL_TURNS_SINGULAR"_text};
    const LocalizableString several{"TRN_LABEL_TURN"_text};
    _extensionTurnsLabel.Set((_extensionTurns == 1 ? one : several).Localize());
    // The time comes in milliseconds and is shown in seconds, so 90000 becomes 90.
    _extensionTime.Set(metadata.Time / 1000);
    _timeAvailable.Set(metadata.Time > 0);
}

void RoundExtensionPopupContent::UpdatePurchaseAllowed() {
    // All three must hold. This is called again whenever the connection changes or the app
    // resumes, but the end of an event doesn't trigger it by itself.
    _purchaseAllowed.Set(_internetAvailable && !_loadingProducts && IsEventRunning());
}

void RoundExtensionPopupContent::OnIntroComplete() {
    PopupContent::OnIntroComplete();
    // Only now does the back key decline the offer. During the intro, the player may still be pressing keys
    // for the round that has just ended.
    disableCloseFromBlackout = false;
    if (_timer) {
        // The handler is set before the timer begins, so that an end during the intro isn't
        // missed.
        _timer->TimerEnded = {this, &RoundExtensionPopupContent::StaleTimerExpired};
        _timer->Begin();
    }
    _onLoaded.Raise();
}

// ---- Buying ----

// The player can cancel the loading screen and decline the offer while the purchase is still running. If the
// purchase succeeds after that, the next popup offers what the player owns then.
void RoundExtensionPopupContent::OnPurchasing() {
    // The exchange sets the lock and tells whether it was already set, so a second tap is ignored.
    // OnItemPurchased releases it if the purchase fails.
    if (std::exchange(_isInputLocked, true)) return;
    PublishInteraction(InteractionType::CLICK, "extend");
    if (NetworkHealthHelper::IsInternetReachable()) Service<ILoadingScreenService>()->StartLoading(this);
}

void RoundExtensionPopupContent::OnUseOwned() {
    // Looks again instead of trusting the button, because the inventory may have changed since it
    // was shown. No purchase is made, so this goes straight to success.
    auto owned = FindOwnedItem();
    if (!owned || !_purchaseAllowed || _isInputLocked) return;
    _isInputLocked = true;
    PublishInteraction(InteractionType::CLICK, "extend");
    OnExtendPlaySuccess(owned);
}

void RoundExtensionPopupContent::OnWatchAd() {
    if (!_rewardedVideoItem || _isInputLocked) return;
    // Tells the player that there is no video yet and leaves the lock open, so that the next tap
    // can try again.
    if (!_isRewardedVideoAvailable) return _noVideoYet.Raise();
    _isInputLocked = true;
    // The offer must not run out while the video plays. OnAdPurchased resumes the timer whether or
    // not the purchase succeeded.
    if (_timer) _timer->Pause();
    PublishInteraction(InteractionType::CLICK, "watch_ad");
    auto purchase = Make<LexaroPurchaseModel>(_rewardedVideoItem, nullptr, _purchaseTrigger);
    purchase->HasToShowConfirmation = false;
    purchase->VideoDetails = VideoDetails();
    purchase->AddCallback({this, &RoundExtensionPopupContent::OnAdPurchased});
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

void RoundExtensionPopupContent::OnAdPurchased(Ref<PurchaseTransaction> transaction) {
    if (_timer) _timer->UnPause();
    OnItemPurchased(*transaction, _rewardedVideoItem);
}

// After a failed purchase, the player can try again until the offer ends.
void RoundExtensionPopupContent::OnItemPurchased(
    const PurchaseTransaction& transaction, const Listing& listing) {
    Service<ILoadingScreenService>()->StopLoading(this);
    // A success keeps the lock, so that neither another tap nor the timer can act while the popup
    // closes. A failure opens it again.
    _isInputLocked = transaction.IsSuccesfulPurchase();
    if (_isInputLocked) {
        OnExtendPlaySuccess(listing);
    } else if (_hasOfferExpired) {
        Cancel();
    }
}

void RoundExtensionPopupContent::OnExtendPlaySuccess(const Listing& listing) {
    _overtimePurchaseSuccessful.Raise();
    // Has to be set before Accept, because Settle takes a missing listing as a refusal.
    _boughtListing = listing;
    Accept();
    PublishOfferEvent(RoundExtensionEventName::PURCHASED, *listing);
}

// ---- Closing ----

void RoundExtensionPopupContent::StaleTimerExpired() {
    _hasOfferExpired = true;
    // If the lock is free, the offer closes and further taps are shut out. If it is taken, a
    // purchase is running, and its result decides.
    if (!std::exchange(_isInputLocked, true)) Cancel();
}

void RoundExtensionPopupContent::Cancel() {
    // Keeps a second call from reporting another close. The same report is sent when the popup
    // closes by itself, for example because there are no listings.
    if (IsBeingClosed()) return;
    PublishInteraction(InteractionType::CLICK, "close");
    PopupContent::Cancel();
}

// Reports either the refusal or the extension, never both. Both callbacks are optional.
void RoundExtensionPopupContent::Settle() {
    auto& config = ConfigAs<Config>();
    auto& bought = _boughtListing;
    if (!bought) {
        if (config.RejectCallback) config.RejectCallback();
        return;
    }
    // The server takes the extension from the inventory with the next move. This device does so at once.
    DomainEvents::Raise(LocalInventoryEvent{.Debits = {*CreditOf(*bought, ROUND_EXTENSIONS)}});
    if (config.ExtendCallback) config.ExtendCallback(ExtensionOf(*bought), bought);
}

void RoundExtensionPopupContent::OnDisabled() {
    // The loading screen must not outlast the popup, as a purchase may still be waiting for its
    // result.
    Service<ILoadingScreenService>()->StopLoading(this);
}

void RoundExtensionPopupContent::OnDestroyed() {
    // A popup that was destroyed before ProcessConfig ran never enabled the header, so it must not
    // disable it.
    if (_showsHeader) Service<IRewardService>()->DisableHeader();
    PopupContent::OnDestroyed();
}

// ---- Analytics ----

Text RoundExtensionPopupContent::BoostName() const {
    // _boostType may still hold the boost of a listing shown earlier, so the flag decides.
    return _boostAvailable ? EnumName(_boostType.Value()) : Text("");
}

void RoundExtensionPopupContent::PublishInteraction(InteractionType type, const Text& button) {
    ScreenInteractionEvent event;
    event.ScreenName = ScreenName();
    // Depends on the accepted video offer, so reports sent before the listings arrive name the
    // gems alone.
    event.EntityName = _rewardedVideoItem ? "overtime_gem_video" : "overtime_gem_only";
    event.ButtonName = button;
    event.InteractionCategory = "rewarded_video";
    event.InteractionType = EnumName(type);
    Service<IDataEventService>()->Publish(event);
}

// ---- Rising prices ----

void IncrementalRoundExtensionPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rewards);
    RoundExtensionPopupContent::Fields(binder);
}

// Each extension in the same game can have its own price. This keeps the listings of the current
// tier and leaves the choice among them to the base class.
void IncrementalRoundExtensionPopupContent::OnProductsReceived(const Products& listings) {
    auto& config = ConfigAs<IncrementalRoundExtensionConfig>();
    Products ofTier;
    if (auto prices = config.EndGamePurchaseConfig; prices && !prices->Configs.empty()) {
        // Past the last tier, the last one goes on applying. With three tiers, counts 0, 1 and 2
        // use their own, and a count of 5 uses index 2. The check for an empty list above keeps
        // size() - 1 from wrapping around.
        auto& tier = *prices->Configs[std::min(size_t(config.ExtensionsCount), prices->Configs.size() - 1)];
        std::ranges::copy_if(listings, std::back_inserter(ofTier), [&](auto& listing) {
            return listing->ListingId == tier.HardCurrencyListingId ||
                listing->ListingId == tier.VideoAdListingId;
        });
    }
    // Reached without a price configuration as well as when no listing has one of the tier's ids.
    if (ofTier.empty()) {
        Log::Error("IncrementalRoundExtensionPopupContent EGP Listings ");
        Cancel();
        return;
    }
    RoundExtensionPopupContent::OnProductsReceived(ofTier);
    // The base method may have accepted just a video or closed the popup, and then there are no
    // rewards to list.
    if (!_purchaseItem.Value()) return;
    for (auto& credit : _purchaseItem.Value()->Credits) {
        _rewards.Add(Make<HarbixRewardModel>(credit.CommodityKey, credit.Quantity));
    }
}

}
