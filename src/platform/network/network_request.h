// A request to the game server, with its callback. Factories make requests, and NetworkService sends them.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/api/serializer.h"

namespace Kindrel {

// What HTTP has returned for a request. In a batch, each request gets an HttpReply of its own.
struct HttpReply {
    int Status = 0;
    Text ContentType;
    std::optional<Bytes> Body;
    Ref<::Kindrel::Error> Error;  // follows from the status alone
};

enum class NetworkRequestStatus : int32_t {
    Idling = 0,
    Deferred = 1,  // waits for the next flush
    Underway = 2,  // waits for its turn, or is being signed
    WebRequestSent = 3,
    Cancelled = 4,
    Completed = 5
};

class NetworkRequest : public NetworkRequestConfig, public Tracked {
public:
    // `answerType` is Response::record or that of a ResponseOf. In the latter case, the callback gets such a
    // ResponseOf, or a plain Response with an error.
    NetworkRequest(NetworkRequestConfig config, const RecordType& answerType, Answer<Ref<Response>> callback);
    virtual ~NetworkRequest() = default;

    // Functions for certain error codes. They are called before the callback of the request that has failed.
    static std::map<int, Function<void(const Response&)>>& GlobalErrorHandlers();

    const Text Id = Guid::New().ToString();
    Ref<NetworkRequest> DependsOn;  // in a batch, the server handles that request first
    Bytes Content;  // the encoded body

    virtual void SerializeRequest(ISerializer& serializer);
    virtual Ref<Response> ReadReply(const HttpReply& reply, ISerializer& serializer) const;  // on any thread
    // Calls the callback, but only the first time.
    virtual void OnComplete(Ref<Response> response);
    // Drops the callback without calling it.
    virtual void DropCallback() { _callback.Forget(); }
    virtual void SetStatus(NetworkRequestStatus status) {
        if (_status != NetworkRequestStatus::Cancelled) _status = status;
    }
    NetworkRequestStatus Status() const { return _status; }
    bool WaitsToBeSent() const { return _status < NetworkRequestStatus::WebRequestSent; }
    bool HasEnded() const { return _status >= NetworkRequestStatus::Cancelled; }

    // Called when the player cancels the request. The callback gets the error UserCancelledOperation, and the
    // request isn't sent any more. If the server has already got it, it is carried out all the same.
    //
    //   _loading->StartLoading(this, {request.Get(), &NetworkRequest::Cancel});
    void Cancel();
    bool IsCancelled() const { return _status == NetworkRequestStatus::Cancelled; }

private:
    Ref<Response> ReadEnvelope(const Bytes& body, ISerializer& serializer) const;

    const RecordType& _answerType;
    Answer<Ref<Response>> _callback;
    NetworkRequestStatus _status = NetworkRequestStatus::Idling;
};

// Whether the server couldn't be reached. Then it is unknown what it would have answered.
bool IsNetworkError(const Error& error);

}
