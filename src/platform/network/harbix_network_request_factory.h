// Makes and sends the game's own requests, and tells how they end:
//
//   Service<INetworkRequestService> _requests;
//   _requests->SendNetworkRequest(Api::GetBots(), [](const auto& answer) { … });
#pragma once
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

namespace Harbix {

// One object, registered as each of its bases and under the game's own type.
class HarbixNetworkRequestFactory : public NetworkRequestFactory, public Tracked {
public:
    Ref<NetworkRequest> CreateNetworkRequest(NetworkRequestConfig config, ResponseCallback callback) {
        return Create(std::move(config), &Response::record, Make<ResponseCallback>(std::move(callback)));
    }
    template <class M>
    Ref<NetworkRequest> CreateNetworkRequest(NetworkRequestConfig config, ResponseCallbackOf<M> callback) {
        return Create(std::move(config), &ResponseOf<M>::record, Make<ResponseCallback>(Untyped<M>(std::move(callback))));
    }
    template <class M>
    Ref<NetworkRequest> CreateNetworkRequest(RequestFor<M> request, CallbackFor<M> callback) {
        if constexpr (std::is_void_v<M>) return CreateNetworkRequest(NetworkRequestConfig(std::move(request)), std::move(callback));
        else return CreateNetworkRequest<M>(NetworkRequestConfig(std::move(request)), std::move(callback));
    }

    // The same, put into the queue.
    void SendNetworkRequest(NetworkRequestConfig config, ResponseCallback callback) {
        _network->QueueNetworkRequest(CreateNetworkRequest(std::move(config), std::move(callback)));
    }
    template <class M>
    void SendNetworkRequest(NetworkRequestConfig config, ResponseCallbackOf<M> callback) {
        _network->QueueNetworkRequest(CreateNetworkRequest<M>(std::move(config), std::move(callback)));
    }
    template <class M>
    void SendNetworkRequest(RequestFor<M> request, CallbackFor<M> callback) {
        _network->QueueNetworkRequest(CreateNetworkRequest(std::move(request), std::move(callback)));
    }

    // After the request's own callback. The platform's calls (signing in, opening a session) are not told.
    struct Failure {
        Ref<::Kindrel::Error> Error;
        Ref<Function<void()>> Retry;  // asks the same again, with the same callback
        Text Context;                 // "hxgame/list Post"
    };
    Signal<> OnRequestSuccess;
    Signal<Failure> OnRequestFailure;

private:
    Ref<NetworkRequest> Create(NetworkRequestConfig config, const RecordType* answerType, Ref<ResponseCallback> callback);

    Service<NetworkService> _network;
};

using INetworkRequestService = HarbixNetworkRequestFactory;

}
