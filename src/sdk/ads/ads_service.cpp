/*
 * Takes adverts from loading to the answer that the game waits for. The events of _network,
 * connected in Init, hand each load on to _bidder, so that a bid has to compete with the advert
 * already loaded. Requests to show an advert are checked against _rules and then run as a routine
 * that ends in ShowAdvert, where ChooseNetwork holds the auction. _showRoutine lets only one such
 * routine run at a time, and _typesAwaitingRequest remembers the types whose loading is put off.
 * The server's configuration arrives separately, and the first one makes the service ready.
 */
#include "sdk/ads/ads_service.h"

#include "app/lobby/deep_links.h"
#include "app/popups/api/error_popups.h"
#include "base/awaited.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/ads/ads_overlay.h"
#include "sdk/ads/api/ad_shown_event.h"
#include "sdk/ads/api/records/ads_routes.h"
#include "sdk/ads/api/records/settings.h"
#include "sdk/ads/api/triggers.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/config/dynamic_config.h"
#include "social/api/records/players.h"

namespace Harbix {

// ---- The start ----

void AdsService::Init() {
    _rules->Opportunities.clear();
    for (auto* network : {&_network, &_bidder}) {
        _connections += network->OnRequested.Connect([this, network](AdType type) {
            // Only a bid has a floor price, which depends on the advert that _network holds. For
            // requests to _network itself, 0 is reported.
            const auto rival = network == &_bidder ? LoadedAdvert(type) : std::nullopt;
            const double floorPrice = rival ? _auction.FloorPrice(type, &*rival).value_or(0) : 0;
            _reports->ReportLoadRequest(type, network->Mediator, floorPrice);
        });
        _connections += network->OnLoadFailed.Connect([this, network](AdType type) {
            _reports->ReportLoadFailure(type, network->Mediator, "NO_FILL");
            // Success and failure of _network both lead to the bidder, which gets its turn in
            // either case. A failure of _bidder starts nothing here, so it isn't asked again in an
            // endless circle.
            if (network == &_network) LoadBid(type);
        });
        _connections += network->OnAvailable.Connect([this, network](AdType type) {
            _reports->ReportLoad(type, network->Mediator, network->LoadedOffer(type));
            if (network == &_network) LoadBid(type);
            if (type == AdType::REWARDED) RewardedVideoLoadedAdEvent::Raise(true);
        });
    }
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        // A configuration from the disk counts, too: once any is in place, a returning connection
        // doesn't trigger another request.
        if (health.IsReachable() && !_rules->Config) RequestConfig();
    });
    AddConsoleCommands();
    // Runs at the start and again after each fetch. If _network already has an advert by then,
    // LoadAdvert goes straight on to the bidder instead of loading a second one.
    auto loadAdverts = [this] {
        _auction.LoadForecast();
        for (auto type : {AdType::INTERSTITIAL, AdType::REWARDED}) _routines.Start(LoadFirstAdvert(type));
    };
    // The new configuration may have other rules for loading.
    _connections +=
        Corvane::SdkService<Corvane::DynamicRemoteConfig>()->OnFetchCompleted.Connect(loadAdverts);
    loadAdverts();
    RequestConfig();
}

void AdsService::AddConsoleCommands() {
    _connections += GameConsole::AddCallback(
        "ads-supply-opportunities-print",
        [this] {
            if (_rules->Opportunities.empty()) Log::Info("No opportunities registered.");
            for (auto& [id, count] : _rules->Opportunities) {
                Log::Info(Concat(EnumName(id), ": Count ", count));
            }
        },
        "Lists how often an advert could have come");
    _connections += GameConsole::AddCallback(
        "get-interstitial-by-placement-id",
        [this](Text placement) {
            // This asks only the rules. Unlike ShowInterstitial, it doesn't check the connection
            // or whether an advert is loaded, so a positive answer doesn't promise an advert.
            const Text whyNot = _rules->WhyNoInterstitial(placement);
            Log::Info("AdsDynamicConfig::ShowAdsById",
                {{"placement_primary", placement}, {"answer", whyNot.OrIfEmpty("one may come now")}});
        },
        "Tells why no advert comes at a place, such as game.classicTurn", GameConsole::CaseSensitive::YES);
}

// Loads the first advert of a type some seconds after the start, as the remote configuration says. If the
// delay is below 0, nothing is loaded until the game asks for an advert.
Routine AdsService::LoadFirstAdvert(AdType type) {
    const double delay = RemoteAds::FirstLoadDelay({RemoteAds::TagOf(type)});
    // A delay of 5 waits five seconds, 0 loads at once, and -1 only notes the type for
    // LoadOnFirstRequest.
    if (delay > 0) co_await RealSeconds(delay);
    if (delay >= 0) {
        LoadAdvert(type);
    } else if (!IsAvailable(type)) {
        _typesAwaitingRequest.insert(type);
    }
}

void AdsService::LoadOnFirstRequest(AdType type) {
    // Erasing the type first makes sure that one note causes one load. If the temporary shield is
    // still active, LoadAdvert notes the type again.
    if (_typesAwaitingRequest.erase(type)) LoadAdvert(type);
}

// The checks go from lasting obstacles to passing ones. The permanent shield and the supply end
// the attempt; the temporary shield only postpones it. This is also called before and after each
// display, so it must cope with adverts that are already loaded.
void AdsService::LoadAdvert(AdType type) {
    if (const Text shielded = _rules->WhyNoneAtAll(); !shielded.Empty()) {
        return _reports->ReportSkippedLoad(type, shielded);
    }
    if (RemoteAds::HasProvider(type) && !AdsSupplyConfig::IsAllowed(type)) {
        return _reports->ReportSkippedLoad(type, "Ads Supply");
    }
    if (const Text shielded = _rules->WhyNoneForNow(); !shielded.Empty()) {
        // The game's first request after the end of the shield loads an advert.
        const bool isNew = _typesAwaitingRequest.insert(type).second;
        // While the type is already waiting, further calls add no report.
        if (isNew) _reports->ReportSkippedLoad(type, shielded);
        return;
    }
    const bool takesPart = RemoteAds::CanProvide(_network.Mediator, type);
    if (!takesPart) _reports->ReportSkippedLoad(type, "Ads Demand");
    // After _network.Load, the handlers from Init call LoadBid when the result is known. If
    // _network isn't asked, no such event follows, so the bidder must be called directly.
    if (takesPart && !_network.IsAvailable(type)) {
        _network.Load(type);
    } else {
        LoadBid(type);
    }
}

// The bidder is always asked last, because the advert that _network has loaded sets the lowest price for a
// bid.
void AdsService::LoadBid(AdType type) {
    if (!_auction.IsOpen() || _bidder.IsAvailable(type)) return;
    if (!RemoteAds::CanProvide(_bidder.Mediator, type)) {
        return _reports->ReportSkippedLoad(type, "Ads Demand - RTB");
    }
    const auto rival = LoadedAdvert(type);
    // Without a floor price, no bid is requested. The pointer refers to the local `rival`, which
    // has to outlive the call.
    if (_auction.FloorPrice(type, rival ? &*rival : nullptr)) _bidder.Load(type);
}

std::optional<AdValue> AdsService::LoadedAdvert(AdType type) const {
    if (!_network.IsAvailable(type)) return std::nullopt;
    return AdValue{RemoteAds::AdUnitOf(type), "house", "house", _network.LoadedOffer(type).Revenue,
        ImpressionPrecision::EXACT};
}

// The bidder is chosen if it wins the auction, otherwise _network if it has an advert.
HouseNetwork* AdsService::ChooseNetwork(AdType type) {
    // Having an advert from _network and being a rival in the auction are the same thing here: no
    // loaded advert means a null rival, and then only the bidder can win.
    const auto loadedAdvert = LoadedAdvert(type);
    const AdValue* rival = loadedAdvert ? &*loadedAdvert : nullptr;
    const double bid = _bidder.LoadedOffer(type).Revenue;
    const bool isBidding = _bidder.IsAvailable(type);
    const bool isWonByBidder = isBidding && _auction.IsWonBy(bid, type, rival);
    HouseNetwork* winner = rival ? &_network : nullptr;
    if (isWonByBidder) winner = &_bidder;
    const bool hasAuction = _auction.IsOpen() && RemoteAds::CanProvide(_bidder.Mediator, type);
    const auto floorPrice = hasAuction ? _auction.FloorPrice(type, rival) : std::nullopt;
    // An open auction counts as skipped if there is no bid and either the rival or the floor price
    // is missing. With a house advert and a floor price, the status stays rtb_enabled even if no
    // bid came in.
    const bool isAuctionSkipped = !isBidding && !(rival && floorPrice);
    const char* status = "rtb_enabled";
    if (!hasAuction) {
        status = "rtb_disabled";
    } else if (isAuctionSkipped) {
        status = "rtb_skipped";
    }
    _reports->ReportCompetition(type,
        {
            .Winner = winner ? winner->Mediator : AdMediator::NONE,
            .Revenue = rival ? rival->Revenue : 0,
            .BidderRevenue = bid,
            .FloorPrice = floorPrice.value_or(0),
            .Status = status,
        });
    // Only an auction with a bid counts. An empty bidder can't lose.
    if (isBidding) CountAuction(type, isWonByBidder);
    return winner;
}

// A bid that has lost too many auctions is discarded, to make room for another one.
void AdsService::CountAuction(AdType type, bool isWonByBidder) {
    int& lost = _lostAuctions[type];
    // With a limit of 3, the bid survives its first three defeats and is discarded after the
    // fourth. A win sets the count back to 0.
    lost = isWonByBidder ? 0 : lost + 1;
    if (lost == 0) return;
    const Value limit = RemoteAds::DemandOf(AdMediator::NIMBUS, type)["competitionsLimit"];
    const bool hasLimit = !limit.None() && limit.To<int>() > 0;
    if (hasLimit && lost > limit.To<int>()) {
        // The bidder has just lost, so this can't take away the winner's advert. It clears the way
        // for the next LoadBid, which does nothing while a bid is present.
        _bidder.PopAdvert(type);
        lost = 0;
    }
}

// After how many seconds an advert that is stuck is closed. Below 0, it is never closed.
static double MaxStuckSeconds(AdMediator mediator, AdType type) {
    const std::vector<Text> tags{RemoteAds::TagOf(type), Concat("med_", EnumName(mediator))};
    const double defaultDelay = mediator == AdMediator::NIMBUS ? 60 : 5;
    const double delay = RemoteAds::DismissDelay.Or(defaultDelay, tags);
    // A negative delay must be returned as it is. Otherwise, -1 plus an extra delay of 5 would
    // give 4 and close an advert that should stay.
    return delay < 0 ? delay : delay + RemoteAds::ExtraDismissDelay(tags);
}

// The game's own adverts have a fixed length. For a bidder's adverts, the remote configuration sets the
// limits.
static AdsOverlay::Length LengthOf(AdMediator mediator, AdType type) {
    // The default length is 5 seconds with no delay for closing, so a rewarded house advert shows
    // its close button from the start.
    if (mediator != AdMediator::NIMBUS) return {};
    const std::vector<Text> tags{RemoteAds::TagOf(type)};
    const double closeAfter = RemoteAds::BidderCloseDelay(tags);
    // Here, the delay for closing is the whole countdown, because the button comes at its end. The
    // cast drops fractions: 7.9 becomes 7.
    if (type != AdType::REWARDED) return {.Seconds = int(closeAfter)};
    // The default of 5 is raised to the minimum and then cut to the maximum. A minimum of 15 and a
    // maximum of 30 give 15; with a maximum of 10, the maximum wins and the result is 10.
    const double seconds =
        std::min(std::max(double(AdsOverlay::Length().Seconds), RemoteAds::MinBidderVideoSeconds(tags)),
            RemoteAds::MaxBidderVideoSeconds(tags));
    return {.Seconds = int(seconds), .CloseAfterSeconds = float(closeAfter)};
}

int AdsService::VideoSeconds() {
    // Which network will win isn't known yet, so an open auction alone decides for the bidder's
    // length. Any mediator except NIMBUS gives the default length.
    return LengthOf(AdAuction::IsOpen() ? AdMediator::NIMBUS : AdMediator::MAX, AdType::REWARDED).Seconds;
}

// Requests the configuration, which all adverts except videos need. Until the server answers, the last
// configuration is used if it isn't older than the setting AdsConfigDays allows.
void AdsService::RequestConfig() {
    static const CacheKey configKey("AdsConfig", 1);
    const auto savedConfig = Service<DiskBasedCache>()->Get<Ref<AdsConfig>>(configKey);
    // The saved configuration only fills a gap. When the request is repeated, it can't replace one
    // that is already in use.
    if (savedConfig && !_rules->Config &&
        Now() - savedConfig->LastRefresh <= TimeSpan::FromDays(Settings::AdsConfigDays())) {
        ApplyConfig(savedConfig);
    }
    // The request goes out even if a saved configuration was applied, to refresh it. The weak
    // pointer covers an answer that arrives after the service has gone; a failed answer leaves
    // everything as it was.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetAdsConfig(), [self = Weak(this)](const auto& answer) {
            if (!self || !answer->IsSuccess || !answer->Data) return;
            Service<DiskBasedCache>()->Set(configKey, answer->Data);
            self->ApplyConfig(answer->Data);
        });
}

void AdsService::ApplyConfig(Ref<AdsConfig> config) {
    _rules->Config = std::move(config);
    // Later configurations only replace the rules. What follows happens once, and _isReady must be
    // true before UpdateGdpr is called, or that would just store the choice again.
    if (std::exchange(_isReady, true)) return;
    _reports->ReportInitialization();
    if (auto choice = std::exchange(_gdprAcceptedBeforeInit, std::nullopt)) UpdateGdpr(*choice);
    AdsReadyEvent::Raise();
}

void AdsService::UpdateGdpr(bool accepted) {
    if (!_isReady) {
        // Several choices before the start overwrite each other, and only the last is sent.
        _gdprAcceptedBeforeInit = accepted;
        return;
    }
    const auto status =
        accepted ? Lexaro::AdsMopubGdprStatus::Accepted : Lexaro::AdsMopubGdprStatus::Rejected;
    Service<Lexaro::ILexaroProfileService> profile;
    if (profile->Self()->AdsMopubGdpr == status) return;
    _reports->ReportConsent(accepted);
    auto request = Make<Lexaro::AdsMopubGdprRequest>();
    request->Status = status;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SetAdsConsent(request), [status](const Ref<Response>& answer) {
            // The profile changes only after the server has accepted the choice. After a failure,
            // the statuses still differ, so the next call with the same choice sends it again.
            if (answer->IsSuccess) Service<Lexaro::ILexaroProfileService>()->SetMopubGdprStatus(status);
        });
}

// ---- Whether an advert may be shown ----

bool AdsService::IsRewardedVideoEligible(const Placement& placement) {
    const bool isEligible = _rules->WhyNoVideo(placement.Primary).Empty();
    // Asking for eligibility can therefore start a load. The result says nothing about whether a
    // video is ready; IsRewardedVideoLoaded tells that.
    if (isEligible) LoadOnFirstRequest(AdType::REWARDED);
    return isEligible;
}

void AdsService::ReportSkipped(
    AdType type, const Placement& placement, const Text& reason, const Text& whyNot) {
    // An advert on the screen takes precedence over the caller's reason, because the rules may
    // have had no objection.
    const bool isAnotherShown = _showRoutine.IsRunning();
    const Text detail = isAnotherShown ? Text("another is being shown") : whyNot;
    LogInfo()
        .WithDimension("placement_primary", placement.Primary)
        .Message(Concat("No ", EnumName(type), ": ", detail));
    _reports->ReportSkippedDisplay(
        type, placement, isAnotherShown ? Text("GAME_LOGIC_SKIP") : reason, detail);
}

void AdsService::ShowRewardedVideo(const Placement& placement, Answer<bool> watched) {
    const Text whyNot = _rules->WhyNoVideo(placement.Primary);
    if (_showRoutine.IsRunning() || !whyNot.Empty()) {
        ReportSkipped(AdType::REWARDED, placement, "GAME_USER_NOT_ELIGIBLE", whyNot);
        // A refusal is answered before this function returns, so callers must be ready for an
        // immediate answer.
        return watched(false);
    }
    _showRoutine = _routines.Start(PlayVideo(placement, std::move(watched)));
}

void AdsService::ShowInterstitial(const Placement& placement, Answer<bool> shown) {
    Text reason = _isReady ? "GAME_USER_NOT_ELIGIBLE" : "GAME_LOGIC_SKIP";
    Text whyNot = _isReady ? _rules->WhyNoInterstitial(placement) : Text("game_manager_not_ready");
    if (whyNot.Empty() && !NetworkHealthHelper::IsInternetReachable()) {
        reason = "GAME_LOGIC_SKIP";
        whyNot = "no_internet_connection";
    }
    // The first obstacle found is the one reported, so each step runs only while whyNot is empty.
    // Loading is started before availability is checked: if it takes time, this request is
    // refused, but a later one can find the advert.
    if (whyNot.Empty()) LoadOnFirstRequest(AdType::INTERSTITIAL);
    if (whyNot.Empty() && !IsAvailable(AdType::INTERSTITIAL)) {
        reason = "GAME_NO_AD_READY";
        whyNot = "not_preloaded";
    }
    if (_showRoutine.IsRunning() || !whyNot.Empty()) {
        ReportSkipped(AdType::INTERSTITIAL, placement, reason, whyNot);
        return shown(false);
    }
    _showRoutine = _routines.Start(PlayInterstitial(placement, std::move(shown)));
}

// ---- Showing an advert ----

// At the places that a setting names, the trigger ClickRewardedVideo may open a popup before the video.
static bool MayOpenPopupFirst(const Text& placement) {
    return std::ranges::count(Settings::RewardedVideoTriggerAllowedPlacements(), placement) > 0;
}

Routine AdsService::PlayVideo(Placement placement, Answer<bool> watched) {
    if (MayOpenPopupFirst(placement.Primary)) {
        const Awaited<bool> triggerAnswer;
        Service<IPopupsService> popups;
        // A popup that was open before the request may stay open. The wait below compares names,
        // so that it holds up the video only for a popup that came afterwards.
        const Text previousPopup = popups->CurrentPopupName();
        const bool isPopupComing = Service<ITriggerService>()->CheckTrigger(
            Triggers::ClickRewardedVideo, triggerAnswer.Callback(), /*allowDynamic=*/false);
        if (isPopupComing) co_await triggerAnswer;
        // The video waits until that popup has gone.
        co_await Until([=] {
            return !popups->IsLoadingAnyPopup() &&
                (!popups->IsPopupOpen() || popups->CurrentPopupName() == previousPopup);
        });
    }
    Viewing viewing;
    co_await ShowAdvert(AdType::REWARDED, placement, &viewing);
    // The receiver of the answer may show another advert at once.
    _showRoutine = {};
    watched(viewing.IsWatched);
    _routines.Start(FollowLink(viewing.Link));
}

Routine AdsService::PlayInterstitial(Placement placement, Answer<bool> shown) {
    Viewing viewing;
    co_await ShowAdvert(AdType::INTERSTITIAL, placement, &viewing);
    // FINISHED means that an advert appeared, even if it got stuck and was closed early. FAILED
    // means that none did.
    AnalyticsModule().Publish(
        AdsInterstitialEvent(viewing.IsShown ? InterstitialAdEvent::FINISHED : InterstitialAdEvent::FAILED));
    _showRoutine = {};
    shown(viewing.IsShown);
    _routines.Start(FollowLink(viewing.Link));
}

// Opens the link that the player has clicked, after the code that waited for the advert has gone on to the
// next screen. If the player would lose something by leaving that screen, the link isn't opened.
Routine AdsService::FollowLink(Text link) {
    if (link.Empty()) co_return;
    // The receiver of the answer may only now be starting to change screens. Without this frame,
    // nothing would look busy yet and the link could open too early.
    co_await NextFrame();
    co_await Until([] {
        return !Service<INavigationService>()->IsBusy() && !Service<IPopupsService>()->IsLoadingAnyPopup();
    });
    if (!Lexaro::IsLeavingCostly()) Service<Lexaro::IDeepLinkService>()->GenerateDeepLink(link);
}

namespace {

// Closes the overlay however the routine ends. Otherwise, the game would stay without sound.
struct OpenOverlay {
    // Weak, because the overlay's node may be destroyed while the routine still holds this object.
    // As a member, it is set before the constructor announces the overlay.
    const Weak<AdsOverlay> overlay{&AdsOverlay::Open()};

    OpenOverlay() { AdsOverlayChangedEvent::Raise(true); }
    OpenOverlay(const OpenOverlay&) = delete;
    ~OpenOverlay() {
        if (overlay) overlay->Close();
        // This is announced when the fade begins, not when the overlay has disappeared.
        AdsOverlayChangedEvent::Raise(false);
    }
};

}

Routine AdsService::ShowAdvert(AdType type, Placement placement, Viewing* viewing) {
    // An optional, so that the overlay can be closed before the routine ends. If the routine is
    // dropped halfway, the destructor still closes it.
    std::optional<OpenOverlay> openOverlay(std::in_place);
    const auto overlay = openOverlay->overlay;
    // An overlay that has vanished counts as closed. This is checked first, so a null pointer
    // isn't followed.
    auto isOver = [=] { return !overlay || overlay->IsOver(); };
    _reports->ReportDisplayRequest(type, placement);
    LoadAdvert(type);
    // The wait ends with an advert, with the player's cancellation or with the timeout. The next
    // line has to tell them apart; after a cancellation, no auction is held and the bidder loses
    // nothing.
    co_await Until(
        [=, this] { return IsAvailable(type) || isOver(); }, Settings::RewardVideoLoadingTimeout());

    HouseNetwork* const winner = IsAvailable(type) && !isOver() ? ChooseNetwork(type) : nullptr;
    const auto* advert = winner ? winner->PopAdvert(type) : nullptr;
    // True after a timeout, false after a cancellation. Only the first is reported as NO_FILL and,
    // for a video, followed by the error popup.
    const bool isNoneLoaded = !advert && !isOver();
    if (advert) {
        // One advert has just been taken, but the other network may still have one. If the bidder
        // wins over a loaded house advert, this raises true.
        if (type == AdType::REWARDED) RewardedVideoLoadedAdEvent::Raise(IsAvailable(type));
        _reports->ReportUpcomingDisplay(type, winner->Mediator);
        overlay->Show(*advert, type, LengthOf(winner->Mediator, type));
        viewing->IsShown = true;
        // The impression counts from the moment the advert appears, whether or not it is watched
        // to the end.
        _rules->CountImpression(type, placement.Primary);
        _reports->ReportDisplay(type);
        if (type == AdType::INTERSTITIAL) {
            AnalyticsModule().Publish(AdsInterstitialEvent(InterstitialAdEvent::SHOWN));
        }
        AdShownEvent::Raise();
        const double maxStuckSeconds = MaxStuckSeconds(winner->Mediator, type);
        co_await Until([=] { return isOver() || overlay->IsStuck(maxStuckSeconds); });
        // If the overlay has vanished, `viewing` keeps its defaults: not watched and no link. A
        // stuck advert earns no reward either, because IsStuck requires seconds to be left and
        // IsWatched requires none.
        if (overlay) {
            viewing->IsWatched = overlay->IsWatched();
            viewing->Link = overlay->FollowedLink();
        }
        if (!viewing->Link.Empty()) _reports->ReportClick(type);
        if (type == AdType::REWARDED && viewing->IsWatched) _reports->ReportReward(type);
        // If the wait ended although the overlay isn't over, the advert was stuck.
        _reports->ReportDismissal(type, isOver() ? "NONE" : "ARTIFICIAL_DISMISS");
    } else {
        _reports->ReportDisplayFailure(type, isNoneLoaded ? "NO_FILL" : "AD_CANCELED");
    }
    LoadAdvert(type);
    // Closing can't be left to the end of the routine: the wait below ends only when the fade has
    // destroyed the overlay.
    openOverlay.reset();
    if (isNoneLoaded && type == AdType::REWARDED) {
        co_await Until([=] { return !overlay; });  // the popup's background is a picture of the screen
        ShowLoadError();
    }
}

// Shows the same error that AdsOverlay::OnClose raises as an event when the player cancels the
// loading. Here the player hasn't cancelled, so a popup explains why no video came.
void AdsService::ShowLoadError() {
    auto config = Make<Lexaro::OkCancelErrorPopupContent::Config>();
    config->Error = Lexaro::LexaroErrors::RewardVideo::RewardVideoNotLoaded;
    config->titleText = "GENERIC_HEADER_ERROR"_text;
    config->messageText = "TIMEOUT_VIDEO_ADS"_text;
    config->okText = "GENERIC_CTA_ACCEPT"_text;
    Service<IPopupsService>()->OpenPopup(config);
}

}
