#include "framework/mvvm/back_button_binder.h"

#include "engine/parts.h"
#include "engine/scene.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// Popups lie above the scenes that come and go, and below what lasts: adverts, the loading cover, the console.
static bool IsCovered(const Node& node) {
    auto popups = CommonServiceFactory::GetServiceIfExists<IPopupsService>();
    return popups && popups->IsPopupOpen() && node.scene != &Scene::Lasting();
}

void AndroidBackButtonBinder::Describe(PartFields& f) {
    PART_FIELDS(f, AndroidBackButtonBinder, _dismissAction);
}

void AndroidBackButtonBinder::OnEnabled() {
    _registered = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& event) {
        if (IsCovered(*node)) return;
        event.stopPropagation = true;
        _dismissAction.InvokeAction();
    });
}

}
