#pragma once
#include "framework/shell/api/native_popups.h"

namespace Harbix {

class NativePopupsService final : public BaseService, public INativePopupsService {
public:
    void DisplayConfirmationDialog(
        Text title, Text message, std::vector<Button> buttons, Action<> dismissed) override;
};

}
