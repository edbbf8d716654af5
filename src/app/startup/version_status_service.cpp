/*
 * Sends the client's version to the server and hands the wrapped answer to the caller.
 */
#include "app/startup/version_status_service.h"

#include "app/startup/api/records/startup_routes.h"
#include "app/startup/app_config.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Harbix {

void VersionStatusService::CheckStatus(Answer<HarbixResponse<Ref<VersionStatusResponse>>> callback) {
    auto request = Lexaro::Api::GetVersionStatus()
                       .With("fullBuildVersion", Lexaro::AppConfig::Version)
                       .At(NetworkRequestPriority::Alone);
    // An Answer can only be moved. If the lambda is dropped uncalled, the callback still reports a
    // failure.
    _requests->SendNetworkRequest(std::move(request),
        [callback = std::move(callback)](const Ref<ResponseOf<VersionStatusResponse>>& answer) {
            callback(HarbixResponse<Ref<VersionStatusResponse>>(answer));
        });
}

}
