// Hints at the tabs of the lobby's footer, which live operations can set. Only one is shown at a time.
#pragma once
#include "app/lobby/api/lobby_events.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/dynamic_configs.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

struct LobbyFooterConfig : DynamicConfigModel {
    FooterTab PanelID{};
    Text Message;       // shown above the tab while the player is in the home lobby
    Text DeepLinkPath;  // where the tab leads instead of its panel
    bool Highlight = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// GetConfig may return another hint from now on.
struct LobbyFooterConfigEvent : SingletonEvent<LobbyFooterConfigEvent> {};

struct FooterOfPlayer {
    std::vector<Ref<LobbyFooterConfig>> _configs;
    DateTime _lastRefresh;
};

class LobbyFooterConfigService : public BaseService, OfPlayer<FooterOfPlayer> {
public:
    // The first active hint, or null. Each call reports the hint as seen.
    Ref<LobbyFooterConfig> GetConfig();
    // The player has followed the hint. It disappears until the rules change.
    void HandleAction(const Ref<LobbyFooterConfig>& config);

protected:
    void Init() override;

private:
    void ReadConfigs();
    void Refresh();

    Service<IDynamicConfigService> _dynamicConfigs;
};

}
