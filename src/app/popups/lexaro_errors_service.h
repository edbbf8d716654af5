// Which errors the player is told of, and by which popup.
#pragma once
#include "framework/shell/errors_service.h"

namespace Lexaro {

bool IsNonsense(const Error& error);  // the server has answered, and it was of no use

class LexaroErrorsService final : public ErrorsService {
private:
    void Init() override;
    bool ShowsFailedRequests(const Error& error) const override;
    template <class Config>
    void Show(const Ref<Error>& error);

    bool _enableGeneralErrorPopups = false;
};

}
