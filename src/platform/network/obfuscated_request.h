// Requests with secrets, such as passwords. Both the request and its answer are scrambled on their way. They
// are never put into a batch.
//
//   _network->QueueNetworkRequest(
//       ObfuscatedRequests::CreateNetworkRequest(Api::SignIn(request), [](const auto& answer) { … }));
#pragma once
#include "platform/network/network_request_factory.h"

namespace Kindrel {

class ObfuscatedRequest : public NetworkRequest {
public:
    using NetworkRequest::NetworkRequest;
    void SerializeRequest(ISerializer& serializer) override;
    Ref<Response> ReadReply(const HttpReply& reply, ISerializer& serializer) const override;
};
inline bool IsObfuscated(const NetworkRequest& request) {
    return dynamic_cast<const ObfuscatedRequest*>(&request);
}

class ObfuscatedRequests : private NetworkRequestFactory {
public:
    template <class M>
    static Ref<NetworkRequest> CreateNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        return Make<ObfuscatedRequest>(std::move(request), AnswerType<M>(), Untyped<M>(std::move(callback)));
    }
};

}
