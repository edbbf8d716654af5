#include "app/popups/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/popups/api/app_state_popups.h"
#include "app/popups/api/connection_popups.h"
#include "app/popups/api/error_popups.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "app/popups/lexaro_toast_service.h"
#include "app/popups/toast_vm.h"
#include "engine/parts.h"
#include "framework/shell/api/popups_service.h"

namespace Lexaro {

void RegisterPopups() {
    Assets::RegisterData<LexaroToastConfig>("LexaroToastConfig");
    Parts::Register<ErrorPopupContent>("ErrorPopupContent");
    Parts::Register<GenericPromptPopup>("GenericPromptPopup");
    Parts::Register<InstantiableGameButtonVM>("InstantiableGameButtonVM");
    Parts::Register<MaintenancePopupContent>("MaintenancePopupContent");
    Parts::Register<MessagePopupContent>("MessagePopupContent");
    Parts::Register<MultipleDeviceErrorPopupContent>("MultipleDeviceErrorPopupContent");
    Parts::Register<NetworkDisconnectPopupContent>("NetworkDisconnectPopupContent");
    Parts::Register<NetworkErrorMessagePopupContent>("NetworkErrorMessagePopupContent");
    Parts::Register<NetworkTimeoutPopupContent>("NetworkTimeoutPopupContent");
    Parts::Register<OkCancelErrorPopupContent>("OkCancelErrorPopupContent");
    Parts::Register<PoorConnectionPopupContent>("PoorConnectionPopupContent");
    Parts::Register<QuitAppPopupContent>("QuitAppPopupContent");
    Parts::Register<TextErrorMessagePopupContent>("TextErrorMessagePopupContent");
    Parts::Register<ToastTouch>("ToastTouch");
    Parts::Register<ToastVM>("ToastVM");
    Parts::Register<ZizErrorPopupContent>("ZizErrorPopupContent");
}

void RoutePopups() {
    auto router = CommonServiceFactory::GetService<GlobalPopupManager>();
    router->Add(NavigationViews::POPUP_QUIT_APPLICATION, [](auto&, Answer<bool> callback) {
        CommonServiceFactory::GetService<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
        callback(true);
    });
}

}
