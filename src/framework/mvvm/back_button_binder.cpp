#include "framework/mvvm/back_button_binder.h"

#include "engine/parts.h"
#include "engine/scene.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// Whether an open popup covers the node. Popups lie above all scenes except the lasting one, which contains
// adverts, the loading screen and the console.
static bool IsCovered(const Node& node) {
    auto popups = CommonServiceFactory::GetServiceIfExists<IPopupsService>();
    return popups && popups->IsPopupOpen() && node.scene != &Scene::Lasting();
}

void AndroidBackButtonBinder::Describe(PartFields& f) {
    PART_FIELDS(f, AndroidBackButtonBinder, _dismissAction);
}

void AndroidBackButtonBinder::OnEnabled() {
    _backKeyHandler =
        PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& event) {
            if (IsCovered(*node)) return;
            event.stopPropagation = true;
            _dismissAction.InvokeAction();
        });
}

}
