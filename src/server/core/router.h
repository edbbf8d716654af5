// From the bytes of a request to those of its answer. Requests are answered one after the other, each wholly or not at
// all; one that comes again, because its answer was lost on the way, gets the same answer and changes nothing.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

struct Request {
    HttpMethod method;
    std::string_view route, query;      // as they were sent
    std::string_view token, signature;  // from its headers
    ByteView body;
    Text guest = {};  // likewise: of one who has no token yet
    bool obfuscated = false;  // the body, and so the answer
};

class Router {
public:
    explicit Router(const std::filesystem::path& data);

    Bytes Answer(const Request& request);
    Ref<Response> Run(HttpMethod method, std::string_view path, Call call);  // within a request
    std::optional<std::pair<int, Text>> FindGuest(const Text& guest);  // his account and its token
    void RunErrands();           // what residents have to do by now; each request does so first
    [[noreturn]] void Attend();  // does it when it is due
    std::unique_lock<std::mutex> Pause() { return std::unique_lock(_lock); }  // no request is half done while it is held

    const Routes& AllRoutes() const { return _routes; }

    Push push;  // any thread
    std::function<void(const Route&)> BeforeRoute;  // of tests

private:
    Bytes AnswerSigned(const Request& request);
    std::optional<Bytes> TryToAnswer(const Request& request);
    void RunDueErrands();

    std::mutex _lock;
    std::condition_variable _answered;
    Database _database;
    Routes _routes;
};

}
