// Several requests in one call. The server works on each as if it had come alone and answers all of them at once.
#pragma once
#include "platform/network/network_request.h"

namespace Kindrel {

class BatchedNetworkRequest final : public NetworkRequest {
public:
    // Encoded ones, in the order in which they were asked. Throws InvalidArgument when one depends on another that is not
    // among them, or on itself in the end.
    explicit BatchedNetworkRequest(const std::vector<Ref<NetworkRequest>>& requests);

    std::vector<Ref<NetworkRequest>> Requests;  // those that others depend on come before them

    void SerializeRequest(ISerializer& serializer) override;
    Ref<Response> ReadReply(const HttpReply& reply, ISerializer& serializer) const override;
    void OnComplete(Ref<Response> response) override;  // an answer to the whole is one to each
    void Forget() override;
    void Reach(NetworkRequestStatus status) override;
    void DropCancelled(ISerializer& serializer);  // before it has left
};

}
