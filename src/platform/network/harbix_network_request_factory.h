// Sends the game's own requests, and raises a signal when one has succeeded or failed:
//
//   Service<INetworkRequestService> _requests;
//   _requests->SendNetworkRequest(Api::ListBots(), [](const auto& answer) { … });
//
// If the player tries a failed request again, the callback is called again, with the new answer.
#pragma once
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

namespace Harbix {

class HarbixNetworkRequestFactory : public NetworkRequestFactory, public Tracked {
public:
    template <class M>
    Ref<NetworkRequest> CreateNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        return MakeRequest(
            std::move(request), &AnswerType<M>(), Make<ResponseCallback>(Untyped<M>(std::move(callback))));
    }
    template <class M>
    void SendNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        _network->QueueNetworkRequest(CreateNetworkRequest(std::move(request), std::move(callback)));
    }

    struct Failure {
        Ref<::Kindrel::Error> Error;
        Ref<Function<void()>> Retry;  // sends the request again, with the same callback
        Text Context;                 // route and method, such as "hxgame/list Post"
    };
    // Raised after the request's own callback. The platform's requests, such as signing in, don't raise them.
    Signal<> OnRequestSuccess;
    Signal<Failure> OnRequestFailure;

private:
    Ref<NetworkRequest> MakeRequest(
        NetworkRequestConfig config, const RecordType* answerType, Ref<ResponseCallback> callback);

    Service<NetworkService> _network;
};

using INetworkRequestService = HarbixNetworkRequestFactory;

}
