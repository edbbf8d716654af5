// Asks the server whether this version of the client may still be used.
#pragma once
#include "app/startup/api/records/client_storage.h"
#include "framework/mvvm/harbix_response.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class HarbixNetworkRequestFactory;

class VersionStatusService {
public:
    void CheckStatus(Answer<HarbixResponse<Ref<VersionStatusResponse>>> callback);

private:
    Service<HarbixNetworkRequestFactory> _requests;
};

}
