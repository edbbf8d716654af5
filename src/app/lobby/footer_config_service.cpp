/*
 * Chooses the footer's hint from the dynamic configs and reports how the player responds to it. An
 * update of the configs rereads the list and raises LobbyFooterConfigEvent. Entering a lobby
 * raises only the event, whereupon GetConfig can be asked again and checks the rules anew.
 */
#include "app/lobby/footer_config_service.h"

#include "base/strings.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/clock.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

static const ComponentKind<LobbyFooterConfig> footerKind{DynamicComponentType::LOBBY_FOOTER_CONFIG};
static constexpr double RefreshCooldown = 5;  // seconds

RECORD(LobbyFooterConfig, PanelID = 1, Message = 2, DeepLinkPath = 3, Highlight = 4);

template <class Event>
static void ReportHint(const LobbyFooterConfig& config) {
    Event event;
    event.ContentType = footerKind.Type;
    event.FeatureId = event.ComponentId = config.FeatureId;
    event.GameTrigger = Join(config.GameTrigger, " ,");
    DomainEvents::Raise(event);
}

void LobbyFooterConfigService::Init() {
    _connections += _dynamicConfigs->OnUpdate.Connect([this] { ReadConfigs(); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameTriggerInvokedEvent>([this](auto& e) {
        const std::string& trigger = e.Trigger.Str();
        const bool entersLobby = trigger.starts_with("ENTER") && trigger.find("LOBBY") != std::string::npos;
        const double secondsSinceRefresh = (Clock::Instance()->ServerTime() - _lastRefresh).TotalSeconds();
        // Triggers such as "ENTER_HOME_LOBBY" qualify. With a cooldown of 5, one that comes 3
        // seconds after the last refresh is ignored, whichever cause that refresh had.
        if (entersLobby && secondsSinceRefresh > RefreshCooldown) Refresh();
    });
    ReadConfigs();
}

void LobbyFooterConfigService::ReadConfigs() {
    _configs = _dynamicConfigs->GetAll(footerKind, false);
    Refresh();
}

void LobbyFooterConfigService::Refresh() {
    _lastRefresh = Clock::Instance()->ServerTime();
    LobbyFooterConfigEvent::Raise();
}

Ref<LobbyFooterConfig> LobbyFooterConfigService::GetConfig() {
    // The order of the configs decides between several active hints. A config without a rule is
    // never shown.
    auto activeHint =
        std::ranges::find_if(_configs, [](auto& config) { return config->Rule && config->Rule->IsActive(); });
    if (activeHint == _configs.end()) return nullptr;
    auto hint = *activeHint;
    ReportHint<DynamicImpressionEvent>(*hint);
    return hint;
}

void LobbyFooterConfigService::HandleAction(const Ref<LobbyFooterConfig>& config) {
    if (!config) return;
    // Removed only from this list, so the next ReadConfigs can bring it back. A hint with the
    // FeatureId 0 is removed, too, but not reported.
    std::erase(_configs, config);
    if (config->FeatureId == 0) return;
    ReportHint<DynamicClickEvent>(*config);
    ReportHint<DynamicActionEvent>(*config);
    ReportHint<DynamicConversionEvent>(*config);
}

}
