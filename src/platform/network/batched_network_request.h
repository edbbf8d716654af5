// Several requests that are sent as one. The server handles each as if it had been sent alone, and answers
// all of them together.
#pragma once
#include "platform/network/network_request.h"

namespace Kindrel {

class BatchedNetworkRequest final : public NetworkRequest {
public:
    // The requests must be encoded already. Throws InvalidArgument if one depends on a request that isn't in
    // the batch, or if requests depend on each other.
    explicit BatchedNetworkRequest(const std::vector<Ref<NetworkRequest>>& requests);

    std::vector<Ref<NetworkRequest>> Requests;  // each comes after the one that it depends on

    void SerializeRequest(ISerializer& serializer) override;
    Ref<Response> ReadReply(const HttpReply& reply, ISerializer& serializer) const override;
    // Passes each request its own answer. If the batch as a whole has failed, all get the same answer.
    void OnComplete(Ref<Response> response) override;
    void DropCallback() override;
    void SetStatus(NetworkRequestStatus status) override;
    void RemoveCancelled(ISerializer& serializer);  // to be called before the batch is sent
};

}
