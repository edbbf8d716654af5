#include "app/startup/version_status_service.h"

#include "app/startup/app_config.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Harbix {

void VersionStatusService::CheckStatus(Answer<HarbixResponse<Ref<VersionStatusResponse>>> callback) {
    auto config = NetworkRequestConfig::Get("versionstatus", NetworkRequestPriority::Alone).AddParameter("fullBuildVersion", Lexaro::AppConfig::version);
    _requests->SendNetworkRequest<VersionStatusResponse>(config, [callback = std::move(callback)](const Ref<ResponseOf<VersionStatusResponse>>& answer) {
        callback(HarbixResponse<Ref<VersionStatusResponse>>(answer));
    });
}

}
