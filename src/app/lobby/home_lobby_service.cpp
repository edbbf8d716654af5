/*
 * Sets up the home lobby from its settings and answers questions about its rows, card sections and
 * pip counts. Init decides whether the lobby is enabled, connects the handlers, reads the settings
 * and then, for an enabled lobby, builds the rows and loads the recommended opponents. Card
 * updates come in as events, are reduced to a pip count and go out again as
 * HomeLobbyPipCardsLoadedEvent, which both this service and the rows of buttons hear. When
 * teardown starts, promotion tracking stops.
 */
#include "app/lobby/home_lobby_service.h"

#include "app/games/api/cards_config.h"
#include "app/games/cards/game_selection_panel.h"
#include "app/lobby/api/records/settings.h"
#include "app/lobby/home_lobby_buttons.h"
#include "app/startup/app_config.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

namespace Flow = HomeLobbyAnalyticsStrings::FlowNames;
namespace Section = HomeLobbyAnalyticsStrings::ScreenSections;

// The rows that need no more than the basic controller. The footer isn't here, because Init gives
// it a controller of its own class.
static constexpr struct {
    HomeLobbyRow row;
    // Must be one of the alternatives in the braces of the HomeLobbyButtons key, or the row finds
    // no setting.
    const char* name;  // as in the setting's key
    std::string_view flow, section;
} ButtonRows[] = {
    {HomeLobbyRow::EOTTGames, "eott-footer", Flow::Eott, Section::Footer},
    {HomeLobbyRow::Header, "header", Flow::Header, Section::Header},
    {HomeLobbyRow::RewardHeader, "reward-header", Flow::Header, Section::Header},
    {HomeLobbyRow::RedeemingHeader, "redeeming-header", Flow::Header, Section::Header},
    {HomeLobbyRow::NewGames, "new-games", Flow::NewGameInteraction, Section::Footer},
};

void HomeLobbyService::Init() {
    _isEnabled =
        AppConfig::IsFeatureSupported("home-lobby", "1.60.1").IsSupported && Settings::HomeLobbyEnabled();
    _numberOfPipCards = _pagesBelowBar = 0;
    _connections += DomainEvents::RegisterDomainEventHandler<HomeLobbyPipCardsLoadedEvent>(
        [this](auto& e) { _numberOfPipCards = e.NumberOfCards; });
    // BelowLobbyBar raises this event only when its state changes, so openings and closings come
    // in pairs and the count returns to 0.
    _connections += DomainEvents::RegisterDomainEventHandler<PageBelowBarEvent>(
        [this](auto& e) { _pagesBelowBar += e.IsThere ? 1 : -1; });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>(
        [this](auto&) { _analytics.TrackPromotions(false); });

    _cards.Set(GameCardContext::LOBBY, Settings::LobbyCards());
    _cards.Set(GameCardContext::GAME, Settings::NextGameCards());
    _cards.Set(GameCardContext::CREATE_GAME, Settings::NewGameCards());
    _filteredFtues = Settings::HomeLobbyV2FilterFtues();
    _analytics.TrackPromotions(_isEnabled);

    // Cleared before the early return, so a disabled lobby keeps no rows from an earlier run.
    _rows.Clear();
    if (!_isEnabled) return;
    _rows.Add(HomeLobbyRow::Footer,
        Make<HomeLobbyFooterButtonsController>("footer", Flow::Footer, Section::Footer));
    for (auto& [row, name, flow, section] : ButtonRows) {
        _rows.Add(row, Make<HomeLobbyButtonsController>(name, flow, section));
    }
    // Updates for other contexts are ignored, because the pips on the home tab stand for the
    // lobby's cards. The event raised here comes back to the handler above, which stores the
    // number.
    _connections += DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& e) {
        if (e.Context == GameCardContext::LOBBY) {
            HomeLobbyPipCardsLoadedEvent::Raise(CountPips(GetGameCardsSectionConfigs(e.Context), e.Cards));
        }
    });
    // Loads the recommended opponents in advance, because the new-game popup shows them. Each match that
    // begins or ends clears their cache.
    auto loadOpponents = [] { Service<ISocialPlayerService>()->Get(RecommendedOpponentsQuery(), nullptr); };
    loadOpponents();
    if (Settings::HomeLobbyEnableAutomaticRecommendedMatchesRefresh()) {
        _connections += DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
            [=](auto&) { loadOpponents(); });
    }
}

AssetConfig HomeLobbyService::SceneLobbyAssetConfig() const {
    return _isEnabled ? AssetConfig("Lobby2", "lobby/scenes2.ab") : AssetConfig("Lobby", "lobby/scenes.ab");
}

AssetConfig HomeLobbyService::HeaderAssetConfig() const {
    return {"RewardHeader", _isEnabled ? "lobby/home2/prefabs.ab" : "globals/prefabs.ab"};
}

// A context without a setting gives an empty list, so callers can loop over the result without a
// check.
std::vector<Ref<HomeLobbyCardsSectionConfig>> HomeLobbyService::GetGameCardsSectionConfigs(
    GameCardContext context) const {
    auto config = _cards.Get(context);
    return config ? config->Sections : std::vector<Ref<HomeLobbyCardsSectionConfig>>();
}

// A listed sequence is held back only while the lobby scene is current; in other scenes it may
// run.
bool HomeLobbyService::ShouldFilterFtue(const Text& sequenceName) const {
    return std::ranges::count(_filteredFtues, sequenceName) &&
        Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY;
}

// The home tab's count comes from the cards, and other routes ask the counter registered with
// SetPipCounter. A route without a counter, or whose counter no longer exists, gives 0.
int HomeLobbyService::GetPipCount(TopLevelRoute route) const {
    if (route == TopLevelRoute::HOME_LOBBY) return GetLobbyPipCount();
    auto counter = _pipCounters.find(route);
    return counter != _pipCounters.end() && counter->second ? counter->second->GetLobbyPipCount() : 0;
}

}
