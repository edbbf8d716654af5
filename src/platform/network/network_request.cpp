/*
 * Encodes a request's record, turns an HTTP reply into a Response, and ends the request by calling
 * its callback. ReadReply checks the content type, decodes the body through ReadEnvelope and
 * weighs the HTTP error against the decoded one; it changes nothing in the request, since it may
 * run on any thread. OnComplete and Cancel share a callback that answers only once, so whichever
 * comes first decides what the caller gets.
 */
#include "platform/network/network_request.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/route_without_secrets.h"

namespace Kindrel {

using namespace Errors::General;

NetworkRequest::NetworkRequest(
    NetworkRequestConfig config, const RecordType& answerType, Answer<Ref<Response>> callback)
    : NetworkRequestConfig(std::move(config)), _answerType(answerType), _callback(std::move(callback)) {}

void NetworkRequest::SerializeRequest(ISerializer& serializer) {
    if (Request) Content = serializer.Serialize(*Request);
}

// The error for an unexpected content type. Such an answer comes from a proxy, or from a server in trouble.
static Ref<Error> ErrorForContentType(const HttpReply& reply, const Text& expected) {
    switch (reply.Status) {
        case 404: return EntityNotFound;
        case 429: return TooManyRequests;
        case 500: return InternalServerError;
        case 503: return ServiceUnavailable;
    }
    // A 502 gets the plain error. For a 200 with text/html, the message names both types.
    if (reply.Status < 200 || reply.Status > 299) return SerializationError;
    return Make<Error>(SerializationError.ErrorCode,
        Concat("Expecting Content-Type: ", expected, " but received Content-Type: ", reply.ContentType),
        SerializationError.StatusCode);
}

Ref<Response> NetworkRequest::ReadReply(const HttpReply& reply, ISerializer& serializer) const {
    const bool expectsNoData = &_answerType == &Response::record;  // no data is expected
    auto answer = Response::Success();
    // An empty reply without an error stays a plain success here, and becomes InvalidResponse
    // below if data is expected.
    if (!reply.Body) {
        if (reply.Error) return Response::Failure(reply.Error);
    } else {
        // Cuts off parameters such as "; charset=utf-8". Without a semicolon, find returns npos
        // and substr keeps the whole text.
        auto mimeType = Trim(reply.ContentType.View().substr(0, reply.ContentType.View().find(';')));
        if (!EqualIgnoreCase(mimeType, serializer.MimeType())) {
            return Response::Failure(ErrorForContentType(reply, serializer.MimeType()));
        }
        try {
            answer = ReadEnvelope(*reply.Body, serializer);
        } catch (const std::exception& failure) {
            Log::Warn(
                Concat("The answer to ", RouteWithoutSecrets(Endpoint), " can't be read: ", failure.what()),
                {{"length", reply.Body->size()}});
            return Response::Failure(
                Make<Error>(SerializationError.ErrorCode, failure.what(), SerializationError.StatusCode));
        }
    }

    // If no data is expected, the error of the status wins, except that for Unauthorized an error
    // in the body takes its place.
    if (reply.Error && expectsNoData) {
        return Response::Failure(Unauthorized.Is(reply.Error) && answer->Error ? answer->Error : reply.Error);
    }
    // With data expected, the decoded answer stands in spite of the bad status, so an error in the
    // body reaches the caller.
    if (reply.Error) {
        Log::Warn(Concat("The server answered ", RouteWithoutSecrets(Endpoint), " with a bad status"),
            {{"status", reply.Status}});
    }
    // Record types are compared by address. A plain success would break the promise that the
    // callback gets a ResponseOf or an error.
    if (!expectsNoData && !answer->Error && &answer->recordType() == &Response::record) {
        return Response::Failure(Ref<Error>(InvalidResponse)->WithMessage("Expecting an answer with data"));
    }
    return answer;
}

Ref<Response> NetworkRequest::ReadEnvelope(const Bytes& body, ISerializer& serializer) const {
    // An answer that contains only an empty error is a success.
    if (body == Bytes{0x0A, 0x00}) return Response::Success();
    try {
        return serializer.Deserialize(body, _answerType).As<Response>();
    } catch (const std::exception&) {
        // If a plain Response was expected, the second try below would only repeat this one.
        // ReadReply turns the exception into a failure.
        if (&_answerType == &Response::record) throw;
    }
    // The body may be a plain Response, which tells what went wrong.
    return serializer.Deserialize<Response>(body);
}

std::map<int, Function<void(const Response&)>>& NetworkRequest::GlobalErrorHandlers() {
    static auto& handlers = *new std::map<int, Function<void(const Response&)>>;
    return handlers;
}

void NetworkRequest::OnComplete(Ref<Response> response) {
    auto& handlers = GlobalErrorHandlers();
    const auto handler = response->Error ? handlers.find(response->Error->ErrorCode) : handlers.end();
    if (handler != handlers.end()) {
        // An exception here must not keep the request's own callback from running.
        try {
            handler->second(*response);
        } catch (...) {
            MainThread::Report(Concat("Error handling ErrorCode ", handler->first));
        }
    }
    // At the first start of each device, the server knows no account for it.
    const bool isUnexpected = response->Error && !Errors::Autologin::NoDeviceMatch.Is(response->Error);
    if (isUnexpected) {
        Log::Warn(Concat(
            "Error for request to ", RouteWithoutSecrets(Endpoint), ": ", response->Error->ToString()));
    }
    // Set before the callback, which may ask HasEnded(). A cancelled request keeps its status,
    // though the handlers above still run for a late error.
    SetStatus(NetworkRequestStatus::Completed);
    try {
        _callback(std::move(response));
    } catch (...) {
        MainThread::Report(Concat("Callback of a request to ", RouteWithoutSecrets(Endpoint)));
    }
}

void NetworkRequest::Cancel() {
    if (IsCancelled()) return;
    // Comes first, so that the callback already sees IsCancelled(), and no later status can
    // replace this one.
    SetStatus(NetworkRequestStatus::Cancelled);
    _callback(Response::Failure(UserCancelledOperation));
}

bool IsNetworkError(const Error& error) {
    return error.ErrorCode == NetworkingError.ErrorCode ||
        error.ErrorCode == NetworkRequestTimedOut.ErrorCode;
}

}
