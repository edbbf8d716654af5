/*
 * Packs several requests into one and takes its answer apart again. The constructor sorts them and
 * picks the route, SerializeRequest writes them into one body, ReadReply lets each request read
 * its part, and OnComplete hands out the results. Parts are matched to requests by position alone,
 * so Requests must keep its order and length between encoding and answer. That is why
 * RemoveCancelled encodes again after it has taken something out.
 */
#include "platform/network/batched_network_request.h"

#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"

namespace Kindrel {

namespace {

// What ReadReply returns: the answer to each request of the batch.
struct BatchAnswers : Response {
    std::vector<Ref<Response>> Items;
};

// Sorts the requests so that each comes after the one that it depends on.
std::vector<Ref<NetworkRequest>> SortedByDependency(const std::vector<Ref<NetworkRequest>>& requests) {
    std::vector<Ref<NetworkRequest>> ordered;
    std::deque<Ref<NetworkRequest>> waiting(requests.begin(), requests.end());
    size_t passedOver = 0;  // how many in a row had to be put back
    while (!waiting.empty()) {
        auto request = waiting.front();
        waiting.pop_front();
        const bool isReady =
            !request->DependsOn || std::ranges::find(ordered, request->DependsOn) != ordered.end();
        if (isReady) {
            ordered.push_back(request);
            passedOver = 0;
        } else {
            waiting.push_back(request);
            ++passedOver;
            // Each waiting request has been put back since the last one was placed, so no further
            // pass can help. With A and B depending on each other, the count reaches 2 while 2 are
            // waiting. A dependency outside the batch ends here too.
            if (passedOver == waiting.size()) throw InvalidArgument("Cyclic dependency detected.");
        }
    }
    return ordered;
}

// Finds the error in an answer that isn't a batch. It may be a single Response that tells what is wrong.
Ref<Error> ReadErrorInsteadOfBatch(
    const Bytes& body, ISerializer& serializer, const std::exception& failure) {
    try {
        if (auto error = serializer.Deserialize<Response>(body)->Error) return error;
    } catch (const std::exception&) {}
    // Reached if the answer is no Response either, or is one without an error.
    Log::Warn(Concat("The answer to a batch can't be read: ", failure.what()), {{"length", body.size()}});
    return Make<Error>(Errors::General::SerializationError.ErrorCode, failure.what(),
        Errors::General::SerializationError.StatusCode);
}

}

BatchedNetworkRequest::BatchedNetworkRequest(const std::vector<Ref<NetworkRequest>>& requests)
    : NetworkRequest(Post(nullptr), BatchedResponse::record, nullptr),
      Requests(SortedByDependency(requests)) {
    // A single dependency is enough to put the whole batch on the ordered route instead of the
    // parallel one.
    const bool isOrdered =
        std::ranges::any_of(Requests, [](auto& request) { return bool(request->DependsOn); });
    Endpoint = Text(isOrdered ? Api::RunBatch.Path : Api::RunParallelBatch.Path);
}

void BatchedNetworkRequest::SerializeRequest(ISerializer& serializer) {
    std::vector<Ref<BatchedRequest>> parts;
    for (auto& request : Requests) {
        auto part = Make<BatchedRequest>();
        part->MethodName = request->Endpoint;
        part->Method = request->HttpMethod;
        part->Content = request->Content;
        part->QueryParams = request->Params;
        part->Id = request->Id;
        parts.push_back(std::move(part));
    }
    Content = serializer.Serialize(parts);
}

Ref<Response> BatchedNetworkRequest::ReadReply(const HttpReply& reply, ISerializer& serializer) const {
    // Status, content type and error are shared by all parts; only the body changes from one to
    // the next.
    HttpReply partReply{
        .Status = reply.Status, .ContentType = reply.ContentType, .Body = {}, .Error = reply.Error};
    std::vector<Bytes> bodies;
    if (reply.Body) {
        try {
            auto batch = serializer.Deserialize<BatchedResponse>(*reply.Body);
            // An error that came with the reply itself takes precedence over the one inside the
            // batch.
            if (!partReply.Error) partReply.Error = batch->Error;
            bodies = std::move(batch->Data);
        } catch (const std::exception& failure) {
            partReply.Error = ReadErrorInsteadOfBatch(*reply.Body, serializer, failure);
        }
    }
    // No bodies at all is not a wrong count: then each request reads a reply without a body. But 2
    // bodies for 3 requests can't be assigned, so all 3 get the error.
    if (!bodies.empty() && bodies.size() != Requests.size()) {
        auto message = Concat("Response batch had incorrect number of entries. Expected ", Requests.size(),
            ", found ", bodies.size(), ". Response had status code ", reply.Status, ", error ",
            partReply.Error ? partReply.Error->ToString() : "");
        Log::Error(message);
        partReply.Error = Ref<Error>(Errors::General::InvalidResponse)->WithMessage(message);
        bodies.clear();
    }

    auto answers = Make<BatchAnswers>();
    answers->Error = partReply.Error;
    for (size_t i = 0; i < Requests.size(); ++i) {
        if (!bodies.empty()) partReply.Body = std::move(bodies[i]);
        answers->Items.push_back(Requests[i]->ReadReply(partReply, serializer));
    }
    return answers;
}

void BatchedNetworkRequest::OnComplete(Ref<Response> response) {
    // The cast gives null if the response didn't come from ReadReply.
    auto answers = response.As<BatchAnswers>();
    for (size_t i = 0; i < Requests.size(); ++i) {
        Requests[i]->OnComplete(answers ? answers->Items[i] : response);
    }
}

void BatchedNetworkRequest::DropCallback() {
    for (auto& request : Requests) request->DropCallback();
}

void BatchedNetworkRequest::SetStatus(NetworkRequestStatus status) {
    NetworkRequest::SetStatus(status);
    for (auto& request : Requests) request->SetStatus(status);
}

void BatchedNetworkRequest::RemoveCancelled(ISerializer& serializer) {
    const size_t removedCount = std::erase_if(Requests, [](auto& request) { return request->IsCancelled(); });
    if (removedCount == 0) return;
    if (Requests.empty()) {
        // No requests are left to pass this on to, so only the batch itself changes its status.
        SetStatus(NetworkRequestStatus::Cancelled);
    } else {
        SerializeRequest(serializer);
    }
}

}
