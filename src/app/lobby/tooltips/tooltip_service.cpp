/*
 * Keeps one entry for each tooltip type and passes configs to its view. The first OpenTooltip
 * starts loading and leaves the config pending; OnViewLoaded then hands it to Tooltip::Initialize,
 * and later calls go there directly. Closing hides a loaded view but keeps it, whereas the start
 * of a teardown destroys them all.
 */
#include "app/lobby/tooltips/tooltip_service.h"

#include "app/lobby/tooltips/tooltip_views.h"
#include "engine/node.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

TooltipService::TooltipService() {
    _teardown =
        DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { DestroyAllTooltips(); });
}

void TooltipService::OpenTooltip(TooltipConfig config) {
    auto& kind = _kinds[config.Type];
    if (kind.view) return kind.view->Initialize(std::move(config));
    // While the view is being loaded, only the latest config is kept.
    const bool isLoading = std::exchange(kind.pendingConfig, std::move(config)).has_value();
    if (isLoading) return;
    // The callback holds a reference into the map. Adding other types doesn't move the entry, and
    // erasing it drops `loading` as well.
    kind.loading = Service<IAssetService>()->CreateGameObjectAsync(
        {"Tooltip", "tooltips/prefabs.ab"}, [&kind](Node* loaded) { OnViewLoaded(kind, loaded); },
        Main::Instance()->tooltipCanvas.Get(), "Tooltips");
}

void TooltipService::OnViewLoaded(Kind& kind, Node* loaded) {
    // Emptied before the view is checked, so that after a failed load the next OpenTooltip starts
    // loading again.
    auto config = *std::exchange(kind.pendingConfig, std::nullopt);
    kind.view = loaded ? loaded->Get<Tooltip>() : nullptr;
    if (!kind.view) {
        return Log::Warn("Cannot load tooltip from this config", {{"tooltipConfig", EnumName(config.Type)}});
    }
    loaded->name = Concat("Tooltip", EnumName(config.Type));
    kind.view->Initialize(std::move(config));
}

void TooltipService::CloseTooltip(TooltipTypes type) {
    auto kind = _kinds.find(type);
    if (kind == _kinds.end()) return;
    if (kind->second.view) {
        kind->second.view->Close();
    } else {
        // If the view is still being loaded, this cancels the loading.
        _kinds.erase(kind);
    }
}

void TooltipService::DestroyAllTooltips() {
    // The map is emptied first, so entries that are still loading go too.
    for (auto& [type, kind] : std::exchange(_kinds, {})) {
        if (kind.view) kind.view->node->Destroy();
    }
}

}
