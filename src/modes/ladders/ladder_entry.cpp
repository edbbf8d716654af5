/*
 * Works out how a player may enter a ladder during its cooldown: by paying a price that depends on
 * the time left, by watching a video or with a charm. SetLadder comes first, as the price and the
 * video both read the ladder it stores. Update then derives the observables from the current time,
 * so they are only as fresh as its last call. The video also needs a store listing, which arrives
 * through a callback. The free functions at the end show the popups for failed entries.
 */
#include "modes/ladders/ladder_entry.h"

#include "app/popups/api/error_popups.h"
#include "base/culture.h"
#include "framework/assets/time_format.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

LadderEntry::LadderEntry(ModeTraits traits) : _traits(traits) {
    _videoConnection = DomainEvents::RegisterDomainEventHandler<Harbix::RewardedVideoLoadedAdEvent>(
        [this](auto& e) { IsVideoLoaded.Set(e.IsLoaded); });
}

void LadderEntry::SetLadder(Ref<TreeClimbModel> ladder, SegmentedCooldownBypassCalculator prices) {
    // The ladder must not be null: Update tolerates that, but LoadVideoListing reads it at once.
    _ladder = std::move(ladder);
    _prices = std::move(prices);
    Update();
    LoadVideoListing();
}

void LadderEntry::OfferCharm(Action<> onEnter) {
    if (auto charm = Service<ICharmsService>()->GetActiveCharmUpdaterModel(_traits.CharmGroup)) {
        // Without an active charm, CharmBypass keeps its former value. HasCharm follows at the
        // next Update.
        CharmBypass.Set(Make<CharmEntryBypassController>(charm, std::move(onEnter))->ToPair());
    }
}

void LadderEntry::Update() {
    if (!_ladder) return;
    HasCharm.Set(CharmBypass.Value() && CharmBypass.Value()->Model->HasCharm());
    if (FreeAt.Value() != _ladder->CooldownExpireTime()) FreeAt.Set(_ladder->CooldownExpireTime());
    Price.Set(CurrentPrice());
    // The price decides, not the cooldown, so a calculated price of 0 also counts as free.
    IsFree.Set(Price < 1);
    if (IsFree) {
        IsVideoOffered.Set(false);
    } else if (_videoListing && Now() >= _nextVideoCheck) {
        // The condition guarantees a listing, which UpdateVideo dereferences, and limits the check
        // to once a second.
        UpdateVideo();
    }
}

// ---- Gems ----

int LadderEntry::CurrentPrice() const {
    return _ladder->IsFree() ? 0 : _prices.CalculateCost(_ladder->CooldownExpireTime() - Now());
}

// Calculates the price afresh instead of reading the observable, so it can differ from the Price
// set by the last Update.
Ref<LineItemAdjustmentDto> LadderEntry::ExpectedCost() const {
    auto cost = Make<LineItemAdjustmentDto>();
    cost->CommodityKey = _ladder->EntryCost ? _ladder->EntryCost->CommodityKey : Text("Gems");
    cost->Quantity = CurrentPrice();
    return cost;
}

bool LadderEntry::EnsureAffordable() {
    auto cost = ExpectedCost();
    // With a price of 30 and 12 in the inventory, 18 are missing: the upsell asks for 18 and the
    // result is false. An exact match is enough to pay.
    const int missing = cost->Quantity - Service<ILexaroProfileService>()->GetInventory(cost->CommodityKey);
    if (missing > 0) {
        Service<ILexaroPurchaseService>()->DisplayUpsell(
            cost->CommodityKey, missing, _traits.Upsell, _traits.Upsell);
    }
    return missing <= 0;
}

// ---- The video ----

void FindListingOf(
    const Text& storefront, const Text& commodityKey, Function<void(Ref<PurchaseItemModel>)> onFound) {
    Service<ILexaroPurchaseService>()->GetProducts(
        storefront, [=, onFound = std::move(onFound)](const ILexaroPurchaseService::Products& items) {
            // The first item that credits the commodity wins. If there is none, `onFound` is never
            // called and the outcome is only logged.
            auto item = std::ranges::find_if(
                items, [&](auto& item) { return item->QuantityCredited(commodityKey) > 0; });
            if (item != items.end()) return onFound(*item);
            // A closed storefront has no items.
            if (items.empty()) {
                return Log::Info("No items found for storefront", {{"storefront", storefront}});
            }
            Log::Warn("Items found for storefront, but none had a credit commodity of type",
                {{"storefront", storefront}, {"commodity_type", commodityKey},
                    {"items_count", int(items.size())}});
        });
}

void LadderEntry::LoadVideoListing() {
    const Text storefront = StoreFrontContexts::CooldownBypass(
        GameType::LEXARO, _traits.Mode, _ladder->CooldownStoreOverride.View());
    FindListingOf(storefront, Concat("FreeEntry.", EnumName(_traits.Mode), ".Bypass"),
        [self = Weak(this)](Ref<PurchaseItemModel> listing) {
            // The products may arrive after this entry is gone.
            if (!self) return;
            self->_videoListing = std::move(listing);
            // Raised after the listing is stored, so that listeners can already use it.
            self->VideoListingFound.Raise();
        });
}

void LadderEntry::UpdateVideo() {
    _nextVideoCheck = Now().AddSeconds(1);
    Service<IAdsService> ads;
    const int thresholdSeconds = _traits.VideoThreshold();
    // The video is offered only near the end of the cooldown. With a threshold of 600 seconds, 900
    // left gives no offer, and 600 left does.
    const bool isAlmostOver = (FreeAt.Value() - Now()).TotalSeconds() <= thresholdSeconds;
    const bool isOffered = isAlmostOver && ads->IsRewardedVideoEligible(_traits.VideoPlacement);
    // Must run before IsVideoOffered is set below, as it detects the moment the offer begins. From
    // then on, the event handler of the constructor keeps IsVideoLoaded current.
    if (isOffered && !IsVideoOffered) {
        IsVideoLoaded.Set(ads->IsRewardedVideoLoaded());
    }
    IsVideoOffered.Set(isOffered);
    CanWatchVideo.Set(!_videoListing->IsPurchaseLimitReached());

    auto& limit = *_videoListing->ItemLimit;
    const LocalizableString remainingText{"DUELS_REWARDED_VIDEO_COUNT_AVAILABLE"_text};
    const LocalizableString waitText{"DUELS_REWARDED_VIDEO_TIME_LEFT_AVAILABLE"_text};
    if (limit.PurchaseLimitPerCustomer < 1) {
        VideoText.Set("");
    } else if (CanWatchVideo) {
        // With a limit of 5 and 2 purchases counted, the text says 3.
        VideoText.Set(
            Format(remainingText.Localize(), limit.PurchaseLimitPerCustomer - limit.PurchasesCount));
    } else {
        // Without a known reset time, the wait comes out as about zero.
        VideoText.Set(Format(waitText.Localize(),
            FormatTime(limit.NextReset.value_or(Now()) - Now(), TimeRangeDisplay::SHORT)));
    }
}

void LadderEntry::WatchVideo(Function<void(Ref<PayAheadRequest>)> onWatched) {
    // UpdateVideo turns the offer on only when it has a listing, so the callback below can rely on
    // one.
    if (!IsVideoOffered || !CanWatchVideo) return;
    Service<IAdsService>()->ShowRewardedVideo(
        _traits.VideoPlacement, [self = Weak(this), onWatched = std::move(onWatched)](bool isComplete) {
            // `onWatched` isn't called for a video that was broken off, so a caller must not wait
            // for it.
            if (!self || !isComplete) return;
            // The ladder can run out while the video plays. Then no purchase is counted and no
            // request is made.
            if (self->_ladder->HasExpired()) {
                return Log::Warn("User watched a video and after the video, the event was over");
            }
            // Counted locally, so that the next UpdateVideo already shows one video fewer or
            // reaches the limit.
            self->_videoListing->ItemLimit->IncreasePurchaseCount();
            auto request = Make<PayAheadRequest>();
            request->ListingId = self->_videoListing->Name;
            onWatched(request);
        });
}

// ---- Failures ----

static void ShowLadderProblem(LocalizableString title, LocalizableString message, Action<> onClosed) {
    auto config = Make<ZizErrorPopupContent::Config>();
    config->localizedTitle = std::move(title);
    config->localizedMessage = std::move(message);
    config->closeButtonCallback = std::move(onClosed);
    // Copied from the config, because `onClosed` was moved from on the line above. Both buttons
    // thus run the same callback, which may be null.
    config->mainButtonCallback = config->closeButtonCallback;
    Service<IPopupsService>()->OpenPopup(config);
}

void ShowLadderConnectionLost(bool isMatching, Action<> onClosed) {
    ShowLadderProblem("GENERIC_NO_CONNECTION_TITLE"_text,
        isMatching ? "DUELS_MATCHING_BAD_INTERNET"_text : "DUELS_LOBBY_BAD_INTERNET"_text,
        std::move(onClosed));
}

void ShowLadderFailure(Action<> onClosed) {
    // Being offline takes precedence, so the player reads about the connection and not about a
    // general failure.
    if (!NetworkHealthHelper::IsInternetReachable()) {
        return ShowLadderConnectionLost(/*isMatching=*/false, std::move(onClosed));
    }
    ShowLadderProblem("LADDER_REFUSED_TITLE"_text, "LADDER_FAILED"_text, std::move(onClosed));
}

void ShowLadderRefusal(const Ref<Error>& error) {
    // Only an Unauthorized error gets the text for a locked ladder; every other error gets the
    // general refusal.
    const bool isLocked = Errors::General::Unauthorized.Is(error);
    ShowLadderProblem("LADDER_REFUSED_TITLE"_text,
        isLocked ? "LADDER_REFUSED_LOCKED"_text : "LADDER_REFUSED"_text, /*onClosed=*/nullptr);
}

}
