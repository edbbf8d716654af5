// Live operations point to a tab of the footer, one hint at a time.
#pragma once
#include "app/lobby/api/lobby_events.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/dynamic_configs.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

struct LobbyFooterConfig : DynamicConfigModel {
    FooterTab PanelID{};
    Text Message;       // over the tab, while the player is at home
    Text DeepLinkPath;  // where the tab leads instead
    bool Highlight = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// another one may be the first now
struct LobbyFooterConfigEvent : SingletonEvent<LobbyFooterConfigEvent> {};

struct FooterOfPlayer {
    std::vector<Ref<LobbyFooterConfig>> _configs;
    DateTime _lastRefresh;
    Connections _connections;
};

class LobbyFooterConfigService : public BaseService, OfPlayer<FooterOfPlayer> {
public:
    // the first that is active, which counts as seen; or null
    Ref<LobbyFooterConfig> GetConfig();
    // the player has followed it: it goes, until the rules change
    void HandleAction(const Ref<LobbyFooterConfig>& config);

protected:
    void Init() override;

private:
    void ReadRules();
    void Refresh();

    Service<IDynamicConfigService> _rules;
};

}
