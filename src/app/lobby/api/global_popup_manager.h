// Knows which popup belongs to which view. Each feature adds its popups when its services are registered:
//
//   Service<GlobalPopupManager> router;
//   router->AddPopup(NavigationViews::POPUP_INBOX,
//       [](const NavigationModel&) { return Make<InboxPopupContent::Config>(); });
#pragma once
#include "base/answer.h"
#include "framework/shell/api/navigation_model.h"

namespace Harbix {

class PopupConfig;

class GlobalPopupManager {
public:
    using Flow = Function<void(const Ref<NavigationModel>& nav, Answer<bool> callback)>;

    // A later entry for a view replaces the earlier one.
    void Add(NavigationViews view, Flow flow) { _flows[view] = std::move(flow); }
    // For views that only open a popup. `configure` makes its config, or returns null to open nothing.
    void AddPopup(NavigationViews view, Function<Ref<PopupConfig>(const NavigationModel&)> configure);

    // Answers false if no feature has added the view.
    void HandleNavigation(const Ref<NavigationModel>& nav, Answer<bool> callback) const;

    // Answers false if `config` is null, and otherwise true as soon as the popups service has answered.
    static void Open(const Ref<PopupConfig>& config, Answer<bool> callback);

private:
    std::map<NavigationViews, Flow> _flows;
};

}
