// Which popup belongs to which view. Each feature enters its own when its services are registered:
//
//   Service<GlobalPopupManager> router;
//   router->AddPopup(NavigationViews::POPUP_INBOX, [](const NavigationModel&) { return Make<InboxPopupContent::Config>(); });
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
    // opened as by Open
    void AddPopup(NavigationViews view, Function<Ref<PopupConfig>(const NavigationModel&)> configure);
    bool Knows(NavigationViews view) const { return _flows.contains(view); }

    // false for a view that nobody entered
    void HandleNavigation(const Ref<NavigationModel>& nav, Answer<bool> callback) const;

    // True once the popups service has answered; false when there is nothing to open.
    static void Open(const Ref<PopupConfig>& config, Answer<bool> callback);

private:
    std::map<NavigationViews, Flow> _flows;
};

}
