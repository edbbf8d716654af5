// Which errors the player is told of, and by which popup.
#pragma once
#include "framework/shell/errors_service.h"

namespace Lexaro {

class LexaroErrorsService final : public ErrorsService {
private:
    void Init() override;
    void EnableGeneralErrorPopups();
    template <class Config>
    void Show(const Ref<Error>& error);
};

}
