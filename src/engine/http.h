// Requests to servers, running beside the frames.
//
//   HttpResponse answer = co_await Http::Send({.url = address, .timeout = 10});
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
    double timeout = 0;                // seconds for the whole exchange; 0: no limit
    size_t mostBytes = 256 << 20;      // a longer answer is a data error
    bool listens = false;              // its answer comes when there is news, however long that takes
};

enum class HttpError : uint8_t {
    None,
    Connection,  // no answer: no way to the host, refused, timed out, cancelled
    Protocol,    // the server answered with a status of 400 or more
    Data,        // the answer was cut short or can't be read
};

struct HttpResponse {
    int status = 0;  // 0 when there was none
    HttpError error = HttpError::None;
    std::string message = {};  // for logs
    std::vector<std::pair<std::string, std::string>> headers = {};  // names in lower case
    Bytes body = {};

    bool Ok() const { return error == HttpError::None; }
    std::string_view Text() const { return AsChars(body); }
    std::string_view Header(std::string_view lowerCaseName) const;
};

// A request under way. Letting it go abandons it; it can be awaited by a routine or asked in every frame.
class HttpCall {
public:
    struct State;
    HttpCall() = default;
    explicit HttpCall(std::shared_ptr<State> state) : _state(std::move(state)) {}
    HttpCall(HttpCall&&) = default;
    HttpCall& operator=(HttpCall&& other) noexcept;
    ~HttpCall() { Cancel(); }

    bool Ready() const;
    HttpResponse Result();  // once, when ready
    void Cancel();
    uint64_t Moved() const;  // bytes sent and received so far: one that stands still has lost its server
    explicit operator bool() const { return _state != nullptr; }

private:
    std::shared_ptr<State> _state;
};

class Http {
public:
    static HttpCall Send(HttpRequest request);
    // The same with a callback, in a frame after the answer; on the main thread.
    static void Send(HttpRequest request, Function<void(HttpResponse)> done);

    static bool IsIdle();  // no answer is due: nothing is under way but what listens
};

}
