/*
 * Makes requests that answer the caller first and then raise a success or failure signal; a
 * failure carries a function that queues the request anew.
 */
#include "platform/network/harbix_network_request_factory.h"

#include "platform/foundation/errors.h"
#include "platform/foundation/route_without_secrets.h"

namespace Harbix {

Ref<NetworkRequest> HarbixNetworkRequestFactory::MakeRequest(
    NetworkRequestConfig config, const RecordType* answerType, Ref<ResponseCallback> callback) {
    if (config.Endpoint.Empty()) throw InvalidArgument("NetworkRequestConfig.Endpoint is not set");
    return Make<NetworkRequest>(
        config, *answerType, [self = Weak(this), config, answerType, callback](Ref<Response> answer) {
            if (*callback) (*callback)(answer);
            // The weak reference lets an answer outlive the factory: the caller still gets it, but
            // no signal follows, nor does one after a cancel.
            if (!self || Errors::General::UserCancelledOperation.Is(answer->Error)) return;
            if (answer->IsSuccess) return self->OnRequestSuccess.Raise();
            // Goes through MakeRequest again, so a second failure offers another retry.
            auto retry = Make<Function<void()>>([=] {
                self->_network->QueueNetworkRequest(self->MakeRequest(config, answerType, callback));
            });
            const Text route = RouteWithoutSecrets(config.Endpoint);
            self->OnRequestFailure.Raise(
                {answer->Error, retry, Concat(route, " ", EnumName(config.HttpMethod))});
        });
}

}
