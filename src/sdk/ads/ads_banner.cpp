/*
 * Runs a strip of adverts that opens, changes its advert and closes as conditions change. Events
 * of the game, the window and the profile lead to Refresh, which compares what should be shown
 * with what is running and then starts ShowAdverts or closes the strip. ShowAdverts loads an
 * advert, waits until it is ready and visible, shows and counts it, and repeats. The networks
 * answer through the signals connected in OnEnabled, which also switch to the second network when
 * the first has nothing. Hide ends all of this from outside, but leaves the height to its caller.
 */
#include "sdk/ads/ads_banner.h"

#include "app/lobby/deep_links.h"
#include "base/unicode.h"
#include "engine/layout.h"
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "rules/board/mode_rules.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/board_ads.h"
#include "sdk/ads/api/records/ads.h"
#include "sdk/ads/ads_eligibility.h"
#include "sdk/ads/api/triggers.h"
#include "sdk/ads/auction.h"
#include "sdk/ads/remote_ads.h"

namespace Harbix {

// The game modes, one letter each:                      ?CMTSEDPGAHBWLV
static constexpr Lexaro::ByMode<const char*> PlaceNames{"-cm-s-dpgahb-l-",
    {
        {'-', "undefined"},
        {'c', "classic"},
        {'m', "modern"},
        {'s', "arenaLexaro"},
        {'d', "duels"},
        {'p', "dailyPuzzle"},
        {'g', "gauntlet"},
        {'a', "adventures"},
        {'h', "raradidShowdown"},
        {'b', "blitz"},
        {'l', "education"},
    }};
static constexpr float SlideSeconds = 0.15f;
static constexpr double SecondsPerAdvert = 30;

// Never returns null, because callers use the result without a check. Without the setting, they
// get a new config that allows the lobby.
static Ref<Lexaro::AdsBannerConfig> GetBannerPlaces() {
    auto places = Settings::BannerPlaces();
    if (!places) {
        places = Make<Lexaro::AdsBannerConfig>();
        places->AllowLobby = true;
    }
    return places;
}

bool AdsBanner::IsAllowedIn(const Lexaro::GameDetailDto& game) {
    return std::ranges::any_of(GetBannerPlaces()->AllowedGameModes, [&](auto& mode) {
        return mode->GameMode == game.GameMode && mode->Multiplayer == game.IsMultiplayer();
    });
}

// The setting for the lobby of a mode, or null. It names a part of the archive's name.
static Ref<Lexaro::AdsBannerConfigGameMode> LobbySettingOf(const Text& archive) {
    const auto places = GetBannerPlaces();
    for (auto& mode : places->AllowedGameModes) {
        const Text& tag = mode->GameModeLobbyAssetBundleTag;
        // An empty tag would be found in every name, so it is skipped. Case doesn't matter: the
        // tag "Puzzle" matches an archive called "lobby_puzzle".
        if (!tag.Empty() && ToLower(archive).find(ToLower(tag)) != std::string::npos) return mode;
    }
    return nullptr;
}

// Whether a network may provide banners now. The bidder may do so only while there are auctions.
static bool MayProvideBanners(const HouseNetwork& network) {
    return RemoteAds::CanProvide(network.Mediator, AdType::BANNER) &&
        (network.Mediator != AdMediator::NIMBUS || AdAuction::IsOpen());
}

void AdsBanner::Describe(PartFields& f) {
    PART_FIELDS(f, AdsBanner, _height, _moved, _archive);
}

void AdsBanner::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isBannerLoaded, _picture, _title, _background, _onFollow, _onBannerUpsellClick);
    ObservableBehaviour::Fields(binder);
}

void AdsBanner::OnEnabled() {
    _connections += DomainEvents::RegisterDomainEventHandler<AdsReadyEvent>([this](auto&) { Refresh(); });
    // The player may have reached a new level, or bought "no adverts".
    _connections +=
        DomainEvents::RegisterDomainEventHandler<Lexaro::LexaroProfileEvent>([this](auto&) { Refresh(); });
    _connections += Service<IDisplayService>()->Resized.Connect([this] { Refresh(); });
    // The next match may be of a mode without banners.
    _connections += DomainEvents::RegisterDomainEventHandler<SceneStateChangedEvent>([this](auto& e) {
        if (e.State == SceneStates::ENTER) Refresh();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>([this](auto& e) {
        // Set before Refresh, which reads it through IsAllowedHere. Opening calls Hide directly,
        // since Refresh would report the dismissal with the reason "NONE".
        _isBelowAdvert = e.IsOpening;
        if (e.IsOpening) {
            Hide("OTHER_AD_TYPE_WILL_BE_DISPLAYED");
        } else {
            Refresh();
        }
    });
    for (auto* network : {&_network, &_bidder}) {
        _connections += network->OnRequested.Connect([this, network](AdType type) {
            // While the next advert loads, the last one is still on the screen, so a set _advert
            // means a refresh.
            _reports->ReportLoadRequest(
                type, network->Mediator, /*floorPrice=*/0, /*isRefresh=*/_advert != nullptr);
        });
        _connections += network->OnLoadFailed.Connect([this, network](AdType type) {
            _reports->ReportLoadFailure(type, network->Mediator, "NO_FILL");
            // The fallback goes one way only: a failure of the bidder starts no other load, so the
            // two can't call each other in a circle.
            if (network == &_network && MayProvideBanners(_bidder)) _bidder.Load(type);
        });
        _connections += network->OnAvailable.Connect([this, network](AdType type) {
            _reports->ReportLoad(type, network->Mediator, network->LoadedOffer(type));
        });
    }
    // The page may have been open before. Clearing the last reason lets the same reason be
    // reported once per opening, and Collapse gives Refresh a closed strip to start from.
    _isBelowAdvert = false;
    _reportedAbsence = "";
    Collapse();
    Refresh();
}

void AdsBanner::OnDisabled() {
    // The connections go first, so that none of their events can start the banner again while it
    // is being taken down.
    _connections.Clear();
    Hide();
    Collapse();
}

// Closes the strip at once, without sliding. MakeRoom(0) gives back just what was reserved, so a
// second call moves nothing.
void AdsBanner::Collapse() {
    node->Get<LayoutElement>()->preferredHeight = 0;
    _isBannerLoaded.Set(false);
    if (_moved) MakeRoom(0);
    Lexaro::AdsBannerSpaceEvent::Raise(0.f);
}

// May be called at any time and as often as events arrive. If a banner is wanted and its routine
// runs, nothing happens, so a profile event doesn't cut short the current advert. If none is
// wanted, there is work only while the routine runs or the strip is open.
void AdsBanner::Refresh() {
    const bool isWanted = ShouldShow();
    if (!isWanted) ReportAbsence();
    const bool isUpToDate =
        isWanted ? _showRoutine.IsRunning() : !_showRoutine.IsRunning() && !_isBannerLoaded;
    if (isUpToDate) return;
    Hide();
    if (isWanted) {
        _showRoutine = Start(ShowAdverts());
    } else {
        Start(SlideTo(0));
    }
}

// The page is told apart by its fields: with _archive it is the lobby of a mode, even if _moved is
// set, too; with _moved alone it is a match; with neither it is the main lobby. In a match the
// shape of the window doesn't matter, while the lobby of a mode needs a tall window and a matching
// setting.
bool AdsBanner::IsAllowedHere() const {
    if (_isBelowAdvert) return false;
    Service<IDisplayService> display;
    const bool isTall = display->IsPortraitTall();
    const bool isInModeLobby = !_archive.Empty();
    const bool isInMatch = !isInModeLobby && _moved;
    if (isInModeLobby) return isTall && LobbySettingOf(_archive);
    if (!isInMatch) return isTall ? GetBannerPlaces()->AllowLobby : !display->IsLandscape();
    const auto game = Service<Lexaro::ILexaroGameService>()->Game();
    return game && Service<Lexaro::IBoardAdsController>()->ShowsBanner(*game->GameDetailDto);
}

Text AdsBanner::WhyNoBanner() const {
    const Text why = Service<AdsEligibilityService>()->WhyNoBanner(PlacementName());
    // One usable network is enough. The text "Ads Demand" appears only if the player may see
    // banners but neither network may provide them.
    if (!why.Empty() || MayProvideBanners(_network) || MayProvideBanners(_bidder)) return why;
    return "Ads Demand";
}

// If the game has no banners at all, their absence isn't reported.
void AdsBanner::ReportAbsence() {
    const auto& config = Service<AdsEligibilityService>()->Config;
    // IsAllowedHere has to come before WhyNoBanner, which asks for the placement's name and so
    // needs the mode's setting or the match to exist.
    if (!config || !config->EnableBanners || !IsAllowedHere()) return;
    const Text why = WhyNoBanner();
    // Only a change is reported: the reasons A, A, B, A in a row give three reports.
    const Text lastReported = std::exchange(_reportedAbsence, why);
    if (lastReported == why) return;
    _reports->ReportSkippedLoad(AdType::BANNER, why, "GAME_USER_NOT_ELIGIBLE");
    _reports->ReportSkippedDisplay(AdType::BANNER, PlacementName(), "GAME_USER_NOT_ELIGIBLE", why);
}

// The order of the list prefers _network when both have an advert. The permission is checked again
// because it may have ended since the advert was loaded.
HouseNetwork* AdsBanner::NetworkWithAdvert() {
    for (auto* network : {&_network, &_bidder}) {
        if (network->IsAvailable(AdType::BANNER) && MayProvideBanners(*network)) return network;
    }
    return nullptr;
}

// Whether a popup covers the banner. The lobby of a mode is a popup itself, and inactive below another one.
bool AdsBanner::IsCovered() const {
    return _archive.Empty() && Service<IPopupsService>()->IsPopupOpen();
}

// Call this only where IsAllowedHere is true, because the setting and the match are used without a
// null check. A match of the mode with the letter 'd' gives "game.duels.multiplayer" if it is
// multiplayer, and the lobby of that mode gives "game.duels".
Text AdsBanner::PlacementName() const {
    if (!_archive.Empty()) return Concat("game.", PlaceNames(LobbySettingOf(_archive)->GameMode));
    if (!_moved) return AdsPlacement::BANNER;
    const auto game = Service<Lexaro::ILexaroGameService>()->Game()->GameDetailDto;
    return Concat("game.", PlaceNames(game->GameMode), game->IsMultiplayer() ? ".multiplayer" : "");
}

// Stops the routine first, so that it can't go on with a load that is being cancelled. Each
// cancelled load is reported as failed, which gives its request an outcome. Afterwards Refresh
// slides the strip and OnDisabled collapses it.
void AdsBanner::Hide(const char* reason) {
    _showRoutine.Stop();
    for (auto* network : {&_network, &_bidder}) {
        const bool wasLoading = network->CancelLoad(AdType::BANNER);
        if (wasLoading) _reports->ReportLoadFailure(AdType::BANNER, network->Mediator, "AD_CANCELED");
    }
    Dismiss(reason);
}

void AdsBanner::Dismiss(const char* reason) {
    // Clearing _advert here makes sure that each shown advert is dismissed once, however many
    // callers try.
    if (std::exchange(_advert, nullptr)) {
        _reports->ReportDismissal(AdType::BANNER, reason, _frameRates.ToEventParameters());
    }
}

void AdsBanner::OnTick() {
    if (_advert && Frame::RealDelta() > 0) _frameRates.OnFrame(Frame::RealDelta());
}

// Shows one advert after the other, until the player has seen as many as the limits allow.
Routine AdsBanner::ShowAdverts() {
    // The routine starts only if at least one network may provide banners, so here the bidder
    // takes over. The gap in the first network is still reported.
    if (!MayProvideBanners(_network)) {
        _reports->ReportSkippedLoad(AdType::BANNER, "Ads Demand");
        _reports->ReportSkippedDisplay(AdType::BANNER, PlacementName(), "AD_DISABLED", "Ads Demand");
    }
    while (ShouldShow()) {
        // Taken right after ShouldShow, whose checks PlacementName relies on, and kept for use
        // after the wait.
        const Text place = PlacementName();
        auto& firstChoice = MayProvideBanners(_network) ? _network : _bidder;
        firstChoice.Load(AdType::BANNER);
        co_await Until([this] { return NetworkWithAdvert() && !IsCovered(); });
        // This needn't be firstChoice: if _network had no advert, the signal handler has asked the
        // bidder in the meantime.
        auto& network = *NetworkWithAdvert();
        if (const auto* next = network.PopAdvert(AdType::BANNER)) {
            // The order matters. Dismiss clears _advert, so isRefresh is read before it. The
            // display request replaces the record of the last display, so the dismissal has to be
            // reported first. The frame rates are reset only after Dismiss has sent them.
            const bool isRefresh = _advert != nullptr;
            Dismiss("REFRESH");
            _reports->ReportDisplayRequest(AdType::BANNER, place, isRefresh);
            _reports->ReportUpcomingDisplay(AdType::BANNER, network.Mediator);
            _advert = next;
            _frameRates = {};
            _picture.Set(Make<AssetConfig>(_advert->Picture));
            _title.Set({_advert->Title, ""});
            _background.Set(_advert->Background);
            _reports->ReportDisplay(AdType::BANNER);
            // Feeds the limits that ShouldShow checks in the next round, so the loop ends by
            // itself once a limit is reached.
            Service<AdsEligibilityService>()->CountImpression(AdType::BANNER, place);
            if (!_isBannerLoaded) co_await SlideTo(_height);
        }
        // Also runs when PopAdvert gave nothing, which keeps the loop from asking again at once.
        co_await RealSeconds(SecondsPerAdvert);
    }
    Dismiss("NONE");
    co_await SlideTo(0);
}

// Starts from the current height, so a slide that was cut off goes on from there. With frames of
// 0.05 s, t grows by a third each time and the height goes 32, 64, 96. The cap at 1 makes the last
// step end exactly at the target.
Routine AdsBanner::SlideTo(float to) {
    auto& height = node->Get<LayoutElement>()->preferredHeight;
    const float from = *height;
    _isBannerLoaded.Set(to > 0);
    for (float t = 0; t < 1;) {
        t = std::min(1.f, t + Frame::RealDelta() / SlideSeconds);
        height = std::lerp(from, to, t);
        if (_moved) MakeRoom(*height);
        Lexaro::AdsBannerSpaceEvent::Raise(*height);
        co_await NextFrame();
    }
}

// If _moved fills the height of its parent, it becomes smaller. Otherwise, it keeps its size and moves to
// the middle of the remaining room. Other code may be moving it at the same time, so only the change is
// applied.
void AdsBanner::MakeRoom(float height) {
    // Going from 0 to 32 and then to 96 applies changes of 32 and 64. In total, a stretched node
    // loses 96 at its top edge, and another one moves down by 48. Going back to 0 applies -96 and
    // undoes both.
    const float lastHeight = std::exchange(_reservedHeight, height);
    const float more = height - lastHeight;
    Rect()->sizeDelta = Vec2{0, height};
    if (_moved->anchorMin->y < _moved->anchorMax->y) {
        _moved->offsetMax = *_moved->offsetMax - Vec2{0, more};
    } else {
        _moved->anchoredPosition = *_moved->anchoredPosition - Vec2{0, more / 2};
    }
}

void AdsBanner::FollowLink() {
    // Where leaving would cost the player something, a tap does nothing and isn't counted as a
    // click.
    if (!_advert || Lexaro::IsLeavingCostly()) return;
    _reports->ReportClick(AdType::BANNER);
    Service<Lexaro::IDeepLinkService>()->GenerateDeepLink(_advert->Link);
}

void AdsBanner::OfferNoAds() {
    if (Service<Lexaro::IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
    } else {
        Service<ITriggerService>()->CheckTrigger(Triggers::ClickAdsUpsell);
    }
}

}
