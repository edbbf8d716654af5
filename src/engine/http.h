// Requests to servers. They run on another thread, while frames go on.
//
//   HttpResponse answer = co_await Http::Send({.url = address, .timeoutSeconds = 10});
//   if (answer.Ok()) Read(answer.body);
#pragma once
#include "base/function.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

struct HttpRequest {
    std::string url;
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers = {};
    Bytes body = {};
    double timeoutSeconds = 0;            // seconds for the whole exchange; 0: no limit
    size_t maxBytes = 256 << 20;  // a longer answer fails with HttpError::Data
    bool isLongPoll = false;          // the server answers when it has news, however long that takes
};

enum class HttpError : uint8_t {
    None,
    Connection,  // there was no answer: no connection, refused, timed out or cancelled
    Protocol,    // the server answered with a status of 400 or more
    Data,        // the answer was cut short or can't be read
};

struct HttpResponse {
    int status = 0;  // 0 if there was no answer
    HttpError error = HttpError::None;
    std::string message = {};  // for logs
    std::vector<std::pair<std::string, std::string>> headers = {};  // names in lower case
    Bytes body = {};

    bool Ok() const { return error == HttpError::None; }
    std::string_view Text() const { return AsChars(body); }
    std::string_view Header(std::string_view lowerCaseName) const;
};

// A request that has been sent. A routine can await it, or ask Ready() in every frame. Destroying it
// cancels the request.
class HttpCall {
public:
    struct State;
    HttpCall() = default;
    explicit HttpCall(std::shared_ptr<State> state) : _state(std::move(state)) {}
    HttpCall(HttpCall&&) = default;
    HttpCall& operator=(HttpCall&& other) noexcept;
    ~HttpCall() { Cancel(); }

    bool Ready() const;
    HttpResponse Result();  // may be called once, when Ready() is true
    void Cancel();
    uint64_t TransferredBytes()
        const;  // bytes sent and received so far; if they don't grow, the connection may be lost
    explicit operator bool() const { return _state != nullptr; }

private:
    std::shared_ptr<State> _state;
};

class Http {
public:
    static HttpCall Send(HttpRequest request);
    // Calls `done` once, on the main thread, when the answer has arrived or the request has failed.
    static void Send(HttpRequest request, Function<void(HttpResponse)> done);

    static bool IsIdle();  // true if no answer is expected, except for long polls
};

}
