// Shows simple dialogs that the engine draws itself. They also work while the game is starting.
#pragma once
#include "framework/shell/api/native_popups.h"

namespace Harbix {

class NativePopupsService final : public BaseService, public INativePopupsService {
public:
    void DisplayConfirmationDialog(
        Text title, Text message, std::vector<Button> buttons, Action<> dismissed) override;
};

}
