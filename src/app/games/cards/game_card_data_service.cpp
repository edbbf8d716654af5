/*
 * Keeps one list of cards up to date and decides when it may be shown. Providers edit the shared
 * Cache, and work in progress is counted as open requests. When the last request ends, the list is
 * filtered, sorted, handed to the load callback and published. A change of network state or config
 * runs all providers again, while a removed game only completes the list anew. Clearing events
 * skip the count and publish an empty list at once.
 */
#include "app/games/cards/game_card_data_service.h"

#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/client_events.h"
#include "match/core/api/turn_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// The request spans Init, so a provider that finishes at once publishes one complete list. If Init
// opens a request of its own, the list waits for that too.
void BaseGameCardData::Reload() {
    auto finishRequest = _list.BeginRequest();
    Init();
    finishRequest();
}

// GetConfig reads Context, which must therefore stay declared before _config in the class.
GameCardDataService::GameCardDataService(GameCardContext context)
    : Context(context), _config(GetConfig()), _isOnline(NetworkHealthHelper::IsInternetReachable()) {
    auto clearCards = [this](auto&) {
        Cache.clear();
        Publish();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(clearCards);
    _connections += DomainEvents::RegisterDomainEventHandler<RefreshCacheEvent>(clearCards);
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>([this](auto& removed) {
        const auto removedCards =
            std::erase_if(Cache, [&](auto& card) { return card->Id == removed.GameId; });
        if (removedCards > 0) TryComplete();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        const bool wasOnline = std::exchange(_isOnline, health.IsReachable());
        if (wasOnline != _isOnline) Refresh();
    });
    // The new config must be in place before the refresh, because providers ask it which kinds to
    // show.
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] {
        _config = GetConfig();
        Refresh();
    });
}

static const ComponentKind<GameCardSortConfig> cardOrderKind{DynamicComponentType::GAMECARD_CONFIG};

Ref<GameCardSortConfig> GameCardDataService::GetConfig() const {
    if (Service<IHomeLobbyService>()->IsEnabled()) return GameCardSortConfig::HomeLobby();

    auto configs = Service<IDynamicConfigService>()->GetAll(cardOrderKind, false);
    if (configs.empty()) {
        Log::Warn("No game cards config received. Reverting to default GameCard sort configuration",
            {{"cards_context", Context}});
        return GameCardSortConfig::Default(Context);
    }
    // A config without a rule stays eligible. Only a rule that is not active excludes it.
    std::erase_if(configs, [this](auto& config) {
        return config->CONTEXT != Context || (config->Rule && !config->Rule->IsActive());
    });
    if (configs.empty()) {
        Log::Info("No eligible game cards config received. Reverting to default GameCard sort configuration",
            {{"cards_context", Context}});
        return GameCardSortConfig::Default(Context);
    }
    // An empty optional is less than any number, so a config without a rule wins only if no other
    // has one. Among equal priorities the first wins.
    return *std::ranges::max_element(configs, {},
        [](auto& config) { return config->Rule ? std::optional(config->Rule->Priority()) : std::nullopt; });
}

void GameCardDataService::Load(Providers providers, Answer<HarbixResponse<GameCards>> callback) {
    _providers = std::move(providers);
    _loadCallback = std::move(callback);
    Refresh();
}

void GameCardDataService::Refresh() {
    // Holding a request of its own keeps the count above 0 until all providers have run, so an
    // early answer cannot publish a half-filled list.
    auto finishRequest = BeginRequest();
    for (auto& provider : _providers) provider->Init();
    finishRequest();
    // While a request is running, finishRequest() leaves the list unsorted, but callers may read it at once.
    if (_pendingRequests > 0) FilterAndSortCache();
}

Answer<> GameCardDataService::BeginRequest() {
    ++_pendingRequests;
    return [self = Weak(this)] {
        if (!self) return;
        --self->_pendingRequests;
        self->TryComplete();
    };
}

void GameCardDataService::TryComplete() {
    if (_pendingRequests > 0) return;
    FilterAndSortCache();
    if (_loadCallback) _loadCallback(HarbixResponse<GameCards>(Cache));
    Publish();
}

// Providers reject their cards first, so these take no places under the config's maximum.
void GameCardDataService::FilterAndSortCache() {
    FilterCards();
    _config->Sort(Cache);
    _config->Filter(Cache);
}

void GameCardDataService::FilterCards() {
    auto openGame = Service<ILexaroTurnService>()->GameDetailDto();
    // Providers need the whole list to judge a card, but erase_if moves the elements of Cache
    // while it runs.
    const GameCards allCards = Cache;
    std::erase_if(Cache, [&](auto& card) {
        bool isOpenGame = openGame && card->Id == openGame->GameId;
        if (isOpenGame && Context == GameCardContext::GAME) return false;
        if (isOpenGame && Context == GameCardContext::EDUCATION_SUMMARY) return true;
        return std::ranges::any_of(
            _providers, [&](auto& provider) { return provider->Filter(allCards, *card); });
    });
}

}
