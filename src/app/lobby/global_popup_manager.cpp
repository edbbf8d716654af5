/*
 * Maps views to the flows that open their popups and answers each navigation with whether it led
 * to one. A view without a flow, or a flow whose `configure` returns null, answers false.
 */
#include "app/lobby/api/global_popup_manager.h"

#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void GlobalPopupManager::AddPopup(
    NavigationViews view, Function<Ref<PopupConfig>(const NavigationModel&)> configure) {
    Add(view, [configure = std::move(configure)](auto& nav, Answer<bool> callback) {
        Open(configure(*nav), std::move(callback));
    });
}

void GlobalPopupManager::HandleNavigation(const Ref<NavigationModel>& nav, Answer<bool> callback) const {
    if (auto flow = _flows.find(nav->View); flow != _flows.end()) {
        return flow->second(nav, std::move(callback));
    }
    Log::Warn("No popup belongs to this view", {{"view", nav->View}});
    callback(false);
}

void GlobalPopupManager::Open(const Ref<PopupConfig>& config, Answer<bool> callback) {
    if (!config) return callback(false);
    // The answer is true as soon as OpenPopup calls back, whatever value it passes.
    Service<IPopupsService>()->OpenPopup(
        config, /*forceNew=*/false, [callback = std::move(callback)](auto&&) { callback(true); });
}

}
