/*
 * Sends the version of the last messages along with the request and compares it with the version
 * in the answer. Only a new version with a text reaches the callback; errors are logged and the
 * caller isn't told.
 */
#include "spare/in_app_messages.h"

#include "platform/foundation/api/records/content_routes.h"
#include "platform/foundation/log.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

namespace Kindrel {

void InAppMessagesService::GetAllInAppMessages(Function<void(const Text&)> callback) {
    auto request = Api::GetInAppMessages();
    if (!_version.Null()) request.AddParameter("version", _version);
    // Holds the service weakly, since it may be gone when the answer arrives.
    auto take = [self = Weak(this), callback = std::move(callback)](
                    const Ref<ResponseOf<DezadMessagesResponse>>& answer) {
        if (answer->Error) {
            return Log::Warn("Error response while getting In-App Messages: " + answer->Error->ToString());
        }
        const auto messages = answer->Data;
        if (!self || !messages || messages->Data.Null() || messages->Version == self->_version) return;
        // Stored before the callback runs, so that a request made from within it already sends the
        // new version.
        self->_version = messages->Version;
        callback(messages->Data);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(std::move(request), std::move(take)));
}

}
