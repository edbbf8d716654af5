// Implements IHomeLobbyService: reads the home lobby's settings and makes its rows of buttons.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/home_lobby_analytics.h"
#include "framework/mvvm/of_player.h"

namespace Lexaro {

struct HomeOfPlayer {
    OrderedMap<HomeLobbyRow, Ref<IHomeLobbyButtonsController>> _rows;
    int _numberOfPipCards = 0;  // cards in the lobby that want the player's attention
    int _pagesBelowBar = 0;     // open pages that leave the lobby's bar visible
    // Held weakly, so whoever registers a counter must keep it alive. GetPipCount treats one that
    // is gone as 0.
    std::map<TopLevelRoute, Weak<IHomeLobbyPipCounter>> _pipCounters;
};

class HomeLobbyService : public BaseService, OfPlayer<HomeOfPlayer>, public IHomeLobbyService {
public:
    bool IsEnabled() const override { return _isEnabled; }
    AssetConfig SceneLobbyAssetConfig() const override;
    AssetConfig HeaderAssetConfig() const override;
    // This is a count and not a flag, because a page can open before the one that led to it has
    // closed. For a moment the count is 2, and the bar stays in use throughout.
    bool IsPageBelowBar() const override { return _pagesBelowBar > 0; }

    IHomeLobbyAnalyticsModule& AnalyticsModule() override { return _analytics; }
    Ref<IHomeLobbyButtonsController> ButtonsController(HomeLobbyRow row) const override {
        return _rows.Get(row);
    }
    std::vector<Ref<HomeLobbyCardsSectionConfig>> GetGameCardsSectionConfigs(
        GameCardContext context) const override;
    bool ShouldFilterFtue(const Text& sequenceName) const override;

    int GetLobbyPipCount() const override { return _numberOfPipCards; }
    // A route has one counter; registering another replaces the first.
    void SetPipCounter(TopLevelRoute route, Weak<IHomeLobbyPipCounter> counter) override {
        _pipCounters[route] = std::move(counter);
    }
    int GetPipCount(TopLevelRoute route) const override;

protected:
    void Init() override;

private:
    bool _isEnabled = false;
    // Filled even when the lobby is disabled, because Init reads the cards before it returns
    // early.
    OrderedMap<GameCardContext, Ref<HomeLobbyCardsConfig>> _cards;
    std::vector<Text> _filteredFtues;
    HomeLobbyAnalyticsModule _analytics;
};

}
