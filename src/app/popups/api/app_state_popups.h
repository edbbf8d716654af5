// Popups about the program itself.
#pragma once
#include "framework/shell/api/error_message_popup.h"

namespace Lexaro {

class MaintenancePopupContent : public ErrorMessagePopupContent {
public:
    struct Config : ErrorMessageConfig {
        Config() : ErrorMessageConfig("MaintenancePopupContent", "globals/prefabs.ab") { AllowRetry = ForceReload = true; }
    };
};

class QuitAppPopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("QuitAppPopupContent", "globals/prefabs.ab") {}
    };
    void OnOutroAfterAcceptComplete() override;
};

}
