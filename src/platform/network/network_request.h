// One call to the game server: what is asked, and who waits for the answer. Factories make them, NetworkService sends them.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/api/serializer.h"

namespace Kindrel {

// What came back over HTTP. In a batch each request has one of its own.
struct HttpReply {
    int Status = 0;
    Text ContentType;
    std::optional<Bytes> Body;
    Ref<::Kindrel::Error> Error;  // what the status says by itself
};

enum class NetworkRequestStatus : int32_t {
    Idling = 0,
    Deferred = 1,
    Underway = 2,
    WebRequestSent = 3,
    Cancelled = 4,
    Completed = 5
};

class NetworkRequest : public NetworkRequestConfig, public Tracked {
public:
    // `answerType`: Response::record, or that of a ResponseOf. Then what comes is one, or a plain Response with an error.
    NetworkRequest(NetworkRequestConfig config, const RecordType& answerType, Answer<Ref<Response>> callback);
    virtual ~NetworkRequest() = default;

    // Called before whoever asked, for any answer with that error.
    static std::map<int, Function<void(const Response&)>>& GlobalErrorHandlers();

    const Text Id = Guid::New().ToString();
    Ref<NetworkRequest> DependsOn;  // in one batch with this one, the server does it first
    Bytes Content;  // the encoded body

    virtual void SerializeRequest(ISerializer& serializer);
    virtual Ref<Response> ReadReply(const HttpReply& reply, ISerializer& serializer) const;  // on any thread
    // calls back, once
    virtual void OnComplete(Ref<Response> response);
    // nobody waits any more
    virtual void Forget() { _callback.Forget(); }
    virtual void Reach(NetworkRequestStatus status) {
        if (_status != NetworkRequestStatus::Cancelled) _status = status;
    }
    NetworkRequestStatus Status() const { return _status; }

    // The player has cancelled it: whoever waits is answered UserCancelledOperation, and it isn't sent (again). What the server
    // has received already, it does.
    //   _loading->StartLoading(this, {request.Get(), &NetworkRequest::Withdraw});
    void Withdraw();
    bool IsWithdrawn() const { return _status == NetworkRequestStatus::Cancelled; }

private:
    Ref<Response> ReadEnvelope(const Bytes& body, ISerializer& serializer) const;

    const RecordType& _answerType;
    Answer<Ref<Response>> _callback;
    NetworkRequestStatus _status = NetworkRequestStatus::Idling;
};

// The server could not be reached; what it would have said is open.
bool IsNetworkError(const Error& error);

}
