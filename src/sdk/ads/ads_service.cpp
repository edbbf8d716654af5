#include "sdk/ads/ads_service.h"

#include "app/popups/api/error_popups.h"
#include "base/awaited.h"
#include "base/unicode.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/ads/ads_overlay.h"
#include "sdk/ads/api/records/ads_routes.h"
#include "sdk/ads/api/records/settings.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/records/players.h"

namespace Harbix {

// ---- The start ----

void AdsService::Init() {
    _connections.Clear();
    _rules.Opportunities.clear();
    _reports.emplace();
    _connections += _network.OnLoadFailed.Connect([this](AdType type) { _reports->LoadFailed(type, "NO_FILL"); });
    _connections += _network.OnAvailable.Connect([this](AdType type) {
        _reports->Loaded(type);
        if (type == AdType::REWARDED) RewardedVideoLoadedAdEvent::Raise(true);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        if (health.IsReachable() && !_rules.Config) RequestConfig();
    });
    AddConsoleCommands();
    _auction.LoadForecast();
    Load(AdType::INTERSTITIAL);
    Load(AdType::REWARDED);
    RequestConfig();
}

void AdsService::AddConsoleCommands() {
    _connections += GameConsole::AddCallback("ads-supply-opportunities-print", [this] {
        for (auto& [id, count] : _rules.Opportunities) Log::Info(Concat(EnumName(id), ": Count ", count));
    }, "Lists how often an advert could have come");
    _connections += GameConsole::AddCallback("get-interstitial-by-placement-id", [this](Text placement) {
        const Text whyNot = _rules.WhyNoInterstitial(placement);
        Log::Info("AdsDynamicConfig::ShowAdsById", {{"placement_primary", placement}, {"answer", whyNot.OrIfEmpty("one may come now")}});
    }, "Tells why no advert comes at a place, such as game.classicTurn", GameConsole::CaseSensitive::YES);
}

void AdsService::Load(AdType type) {
    if (!_network.IsAvailable(type)) _reports->LoadRequested(type);
    _network.Load(type);
    if (_auction.IsOpen()) _bidder.Load(type);
}

// The one at hand, or that of who bids enough for its place.
const HouseAdvert* AdsService::Take(AdType type) {
    if (!_bidder.IsAvailable(type)) return _network.Take(type);
    const Text unit = Concat("house-", ToLower(EnumName(type)));
    const AdValue atHand{unit, "house", "house", HouseNetwork::Revenue, ImpressionPrecision::EXACT};
    const bool isOutbid = _auction.IsWonBy(HouseNetwork::Revenue, type, _network.IsAvailable(type) ? &atHand : nullptr);
    _reports->Competition(type, isOutbid);
    return (isOutbid ? _bidder : _network).Take(type);
}

// Videos need none.
void AdsService::RequestConfig() {
    Service<INetworkRequestService>()->SendNetworkRequest(Api::GetAdsConfig(), [self = Weak(this)](const auto& answer) {
        if (!self || !answer->IsSuccess || !answer->Data) return;
        self->_rules.Config = answer->Data;
        if (std::exchange(self->_isReady, true)) return;
        self->_reports->Initialized();
        if (auto choice = std::exchange(self->_gdprAcceptedBeforeInit, std::nullopt)) self->UpdateGdpr(*choice);
        AdsReadyEvent::Raise();
    });
}

void AdsService::UpdateGdpr(bool accepted) {
    if (!_isReady) return void(_gdprAcceptedBeforeInit = accepted);
    const auto status = accepted ? Lexaro::AdsMopubGdprStatus::Accepted : Lexaro::AdsMopubGdprStatus::Rejected;
    Service<Lexaro::ILexaroProfileService> profile;
    if (profile->Self()->AdsMopubGdpr == status) return;
    _reports->ConsentChanged(accepted);
    auto request = Make<Lexaro::AdsMopubGdprRequest>();
    request->Status = status;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SetAdsConsent(request), [status](const Ref<Response>& answer) {
        if (answer->IsSuccess) Service<Lexaro::ILexaroProfileService>()->SetMopubGdprStatus(status);
    });
}

// ---- May one begin? ----

bool AdsService::IsRewardedVideoEligible(const Placement& placement) { return _rules.WhyNoVideo(placement.Primary).Empty(); }

bool AdsService::CanBegin(AdType type, const Placement& placement, const Text& whyNot) {
    const Text reason = _show.Running() ? Text("another is being shown") : whyNot;
    if (reason.Empty()) return true;
    LogInfo().WithDimension("placement_primary", placement.Primary).Message(Concat("No ", EnumName(type), ": ", reason));
    if (_reports) _reports->DisplaySkipped(type, placement, reason);
    return false;
}

void AdsService::ShowRewardedVideo(const Placement& placement, Answer<bool> watched) {
    if (!CanBegin(AdType::REWARDED, placement, _rules.WhyNoVideo(placement.Primary))) return watched(false);
    _show = _routines.Start(PlayVideo(placement, std::move(watched)));
}

void AdsService::ShowInterstitial(const Placement& placement, Answer<bool> over) {
    Text whyNot = _rules.WhyNoInterstitial(placement);
    if (whyNot.Empty() && !NetworkHealthHelper::IsInternetReachable()) whyNot = "no_internet_connection";
    if (whyNot.Empty() && !_network.IsAvailable(AdType::INTERSTITIAL)) whyNot = "not_preloaded";
    if (!CanBegin(AdType::INTERSTITIAL, placement, whyNot)) return over(false);
    _show = _routines.Start(PlayInterstitial(placement, std::move(over)));
}

// ---- One after the other ----

// Live operations may have something to say first, at the places that a setting names.
static bool HasToAskFirst(const Text& placement) {
    return std::ranges::count(Settings::RewardedVideoTriggerAllowedPlacements(), placement) > 0;
}

Routine AdsService::PlayVideo(Placement placement, Answer<bool> watched) {
    if (HasToAskFirst(placement.Primary)) {
        const Awaited<bool> told;
        if (Service<ITriggerService>()->CheckTrigger("CLICK_REWARDED_VIDEO", told.Taker(), false)) co_await told;
    }
    bool isWatched = false;
    co_await Show(AdType::REWARDED, placement, &isWatched);
    if (isWatched) _rules.Shown(AdType::REWARDED, placement.Primary);
    _show = {};  // who hears of this one may begin the next
    watched(isWatched);
}

Routine AdsService::PlayInterstitial(Placement placement, Answer<bool> over) {
    bool isWatched = false;
    _rules.Shown(AdType::INTERSTITIAL, placement.Primary);
    AnalyticsModule().Publish(AdsInterstitialEvent(InterstitialAdEvent::SHOWN));
    co_await Show(AdType::INTERSTITIAL, placement, &isWatched);
    AnalyticsModule().Publish(AdsInterstitialEvent(InterstitialAdEvent::FINISHED));
    _show = {};
    over(true);
}

Routine AdsService::Show(AdType type, Placement placement, bool* isWatched) {
    const Weak<AdsOverlay> overlay(&AdsOverlay::Open());
    AdsOverlayChangedEvent::Raise(true);
    auto isOver = [=] { return !overlay || overlay->IsOver(); };
    _reports->DisplayRequested(type, placement);
    Load(type);
    co_await Until([=, this] { return IsAvailable(type) || isOver(); }, Settings::RewardVideoLoadingTimeout());

    Text link;
    const auto* advert = isOver() ? nullptr : Take(type);
    const bool noneCame = !advert && !isOver();
    if (advert) {
        if (type == AdType::REWARDED) RewardedVideoLoadedAdEvent::Raise(false);
        _reports->WillDisplay(type, *advert);
        overlay->Show(*advert, type);
        _reports->Displayed(type);
        co_await Until(isOver);
        if (overlay) *isWatched = overlay->IsWatched(), link = overlay->FollowedLink();
        if (!link.Empty()) _reports->Clicked(type);
        if (type == AdType::REWARDED && *isWatched) _reports->Rewarded(type);
        _reports->Dismissed(type);
    } else {
        _reports->DisplayFailed(type, noneCame ? "NO_FILL" : "CANCELLED");
    }
    if (overlay) overlay->Close();
    Load(type);
    AdsOverlayChangedEvent::Raise(false);
    if (noneCame && type == AdType::REWARDED) SayNoneCame();
    if (!link.Empty()) Service<Lexaro::IDeepLinkService>()->GenerateDeepLink(link);
}

void AdsService::SayNoneCame() {
    auto config = Make<Lexaro::OkCancelErrorPopupContent::Config>();
    config->Error = Lexaro::LexaroErrors::RewardVideo::RewardVideoNotLoaded;
    config->titleText = "GENERIC_HEADER_ERROR"_text;
    config->messageText = "TIMEOUT_VIDEO_ADS"_text;
    config->okText = "GENERIC_CTA_ACCEPT"_text;
    Service<IPopupsService>()->OpenPopup(config);
}

}
