#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/home_lobby_analytics.h"

namespace Lexaro {

class HomeLobbyService : public BaseService, public IHomeLobbyService {
public:
    bool IsEnabled() const override { return _isEnabled; }
    AssetConfig SceneLobbyAssetConfig() const override;
    AssetConfig HeaderAssetConfig() const override;

    IHomeLobbyAnalyticsModule& AnalyticsModule() override { return _analytics; }
    Ref<IHomeLobbyButtonsController> ButtonsController(HomeLobbyRow row) const override { return _rows.Get(row); }
    std::vector<Ref<HomeLobbyCardsSectionConfig>> GetGameCardsSectionConfigs(GameCardContext context) const override;
    bool ShouldFilterFtue(const Text& sequenceName) const override;

    int GetLobbyPipCount() const override { return _numberOfPipCards; }
    void SetPipCounter(TopLevelRoute route, Weak<IHomeLobbyPipCounter> counter) override { _pipCounters[route] = std::move(counter); }
    int GetPipCount(TopLevelRoute route) const override;

protected:
    void Init() override;

private:
    bool _isEnabled = false;
    OrderedMap<HomeLobbyRow, Ref<IHomeLobbyButtonsController>> _rows;
    OrderedMap<GameCardContext, Ref<HomeLobbyCardsConfig>> _cards;
    std::vector<Text> _filteredFtues;
    int _numberOfPipCards = 0;
    std::map<TopLevelRoute, Weak<IHomeLobbyPipCounter>> _pipCounters;
    HomeLobbyAnalyticsModule _analytics;
    Connections _connections;
};

}
