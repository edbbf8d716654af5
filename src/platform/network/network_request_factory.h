// Makes requests, which the caller passes to the NetworkService:
//
//   auto request = NetworkRequestFactory::CreateNetworkRequest(
//       Api::ListChallenges(), [](const auto& answer) { … });
//   _network->QueueNetworkRequest(request);
//
// The callback is called once, on the main thread. It is never called before QueueNetworkRequest has
// returned, and never with a null answer.
#pragma once
#include "platform/network/network_request.h"

namespace Kindrel {

using ResponseCallback = Function<void(Ref<Response>)>;
template <class M>
using CallbackFor =
    std::conditional_t<std::is_void_v<M>, ResponseCallback, Function<void(Ref<ResponseOf<M>>)>>;

class NetworkRequestFactory {
public:
    template <class M>
    static Ref<NetworkRequest> CreateNetworkRequest(TypedRequest<M> request, CallbackFor<M> callback) {
        return Make<NetworkRequest>(std::move(request), AnswerType<M>(), Untyped<M>(std::move(callback)));
    }

protected:
    template <class M>
    static const RecordType& AnswerType() {
        if constexpr (std::is_void_v<M>) {
            return Response::record;
        } else {
            return ResponseOf<M>::record;
        }
    }
    template <class M>
    static ResponseCallback Untyped(CallbackFor<M> callback) {
        if constexpr (std::is_void_v<M>) {
            return callback;
        } else {
            if (!callback) return nullptr;
            return [callback = std::move(callback)](Ref<Response> answer) {
                auto typedAnswer = answer.As<ResponseOf<M>>();
                callback(typedAnswer ? typedAnswer : Response::Failure<M>(answer->Error));
            };
        }
    }
};

}
