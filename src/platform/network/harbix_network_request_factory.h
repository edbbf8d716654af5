// Makes and sends the game's own requests, and tells how they end:
//
//   Service<INetworkRequestService> _requests;
//   _requests->SendNetworkRequest(Api::ListBots(), [](const auto& answer) { … });
#pragma once
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

namespace Harbix {

// One object, registered as each of its bases and under the game's own type.
class HarbixNetworkRequestFactory : public NetworkRequestFactory, public Tracked {
public:
    template <class M>
    Ref<NetworkRequest> CreateNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        return Create(
            std::move(request), &AnswerType<M>(), Make<ResponseCallback>(Untyped<M>(std::move(callback))));
    }
    template <class M>
    void SendNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        _network->QueueNetworkRequest(CreateNetworkRequest(std::move(request), std::move(callback)));
    }

    // After the request's own callback. The platform's calls (signing in, opening a session) are not told.
    struct Failure {
        Ref<::Kindrel::Error> Error;
        Ref<Function<void()>> Retry;  // asks the same again, with the same callback
        Text Context;  // "hxgame/list Post"
    };
    Signal<> OnRequestSuccess;
    Signal<Failure> OnRequestFailure;

private:
    Ref<NetworkRequest> Create(
        NetworkRequestConfig config, const RecordType* answerType, Ref<ResponseCallback> callback);

    Service<NetworkService> _network;
};

using INetworkRequestService = HarbixNetworkRequestFactory;

}
