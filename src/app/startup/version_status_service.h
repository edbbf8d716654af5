// Whether the server still plays with this version of the client.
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
