// Decides which errors the player is told about, and in which popup.
#pragma once
#include "framework/shell/errors_service.h"

namespace Lexaro {

// Whether the server has answered, but with something that the game can't use.
bool IsUnusableAnswer(const Error& error);

class LexaroErrorsService final : public ErrorsService {
private:
    void Init() override;
    bool ShowsFailedRequests(const Error& error) const override;
    // From now on, this error opens a popup with a config of this type.
    template <class Config>
    void RegisterPopup(const Ref<Error>& error);

    bool _enableGeneralErrorPopups = false;
};

}
