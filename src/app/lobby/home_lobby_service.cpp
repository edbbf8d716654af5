#include "app/lobby/home_lobby_service.h"

#include "app/lobby/home_lobby_buttons.h"
#include "app/startup/app_config.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

namespace Flow = HomeLobbyAnalyticsStrings::FlowNames;
namespace Section = HomeLobbyAnalyticsStrings::ScreenSections;

static constexpr struct {
    HomeLobbyRow row;
    const char* key;
    std::string_view flow, section;
} buttonRows[] = {
    {HomeLobbyRow::EOTTGames, "home-lobby-eott-footer-buttons", Flow::Eott, Section::Footer},
    {HomeLobbyRow::Header, "home-lobby-header-buttons", Flow::Header, Section::Header},
    {HomeLobbyRow::RewardHeader, "home-lobby-reward-header-buttons", Flow::Header, Section::Header},
    {HomeLobbyRow::RedeemingHeader, "home-lobby-redeeming-header-buttons", Flow::Header, Section::Header},
    {HomeLobbyRow::NewGames, "home-lobby-new-games-buttons", Flow::NewGameInteraction, Section::Footer},
};

static constexpr std::pair<GameCardContext, const char*> cardLists[] = {
    {GameCardContext::LOBBY, "home-lobby-active-games-cards-config"},
    {GameCardContext::GAME, "home-lobby-eott-game-cards-config"},
    {GameCardContext::CREATE_GAME, "home-lobby-new-game-popup"},
};

void HomeLobbyService::Init() {
    auto settings = Service<IConfigSettingsService>().Get();
    _isEnabled = AppConfig::IsFeatureSupported(*settings, "home-lobby-min-client-version", "1.60.1").IsSupported &&
                 settings->GetSetting("home-lobby-enabled", false);
    _numberOfPipCards = 0;
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<HomeLobbyPipCardsLoadedEvent>([this](auto& e) { _numberOfPipCards = e.NumberOfCards; });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        _rows.Clear();
        _analytics.FollowPromotions(false);
    });

    for (auto [context, key] : cardLists) {
        auto config = settings->GetSetting(key, Ref<HomeLobbyCardsConfig>());
        _cards.Set(context, config ? config : HomeLobbyCardsConfig::Default());
    }
    _filteredFtues = settings->GetSetting("home-lobby-v2-filter-ftues", std::vector<Text>());
    _analytics.FollowPromotions(_isEnabled);

    _rows.Clear();
    if (!_isEnabled) return;
    _rows.Add(HomeLobbyRow::Footer, Make<HomeLobbyFooterButtonsController>("home-lobby-footer-buttons", Flow::Footer, Section::Footer));
    for (auto& [row, key, flow, section] : buttonRows) _rows.Add(row, Make<HomeLobbyButtonsController>(key, flow, section));
    Service<ISocialPlayerService>()->Get(RecommendedOpponentsQuery(), nullptr);  // the new-game popup opens with them
}

AssetConfig HomeLobbyService::SceneLobbyAssetConfig() const {
    return _isEnabled ? AssetConfig("Lobby2", "lobby/scenes2.ab") : AssetConfig("Lobby", "lobby/scenes.ab");
}

AssetConfig HomeLobbyService::HeaderAssetConfig() const { return {"RewardHeader", _isEnabled ? "lobby/home2/prefabs.ab" : "globals/prefabs.ab"}; }

std::vector<Ref<HomeLobbyCardsSectionConfig>> HomeLobbyService::GetGameCardsSectionConfigs(GameCardContext context) const {
    auto config = _cards.Get(context);
    return config ? config->Sections : std::vector<Ref<HomeLobbyCardsSectionConfig>>();
}

bool HomeLobbyService::ShouldFilterFtue(const Text& sequenceName) const {
    return std::ranges::count(_filteredFtues, sequenceName) &&
           Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY;
}

int HomeLobbyService::GetPipCount(TopLevelRoute route) const {
    if (route == TopLevelRoute::HOME_LOBBY) return GetLobbyPipCount();
    auto counter = _pipCounters.find(route);
    return counter != _pipCounters.end() && counter->second ? counter->second->GetLobbyPipCount() : 0;
}

}
