// From the bytes of a request to those of its answer. Requests are answered one after the other, each wholly or not at
// all; one that comes again, because its answer was lost on the way, gets the same answer and changes nothing.
#pragma once
#include "server/call.h"

namespace Lexaro::Server {

struct Request {
    HttpMethod method;
    std::string_view route, query;      // as they were sent
    std::string_view token, signature;  // from its headers
    ByteView body;
};

class Router {
public:
    explicit Router(const std::filesystem::path& data);

    Bytes Answer(const Request& request);
    Push::Answer HandlePush(std::string_view method, std::string_view path, std::string_view query, std::string_view body) {
        return _push.Handle(method, path, query, body);
    }
    std::unique_lock<std::mutex> Pause() { return std::unique_lock(_lock); }  // no request is half done while it is held

private:
    Bytes Run(const Request& request, int userId);
    Ref<Response> Run(HttpMethod method, std::string_view route, Call call);
    Ref<Response> RunBatch(const Call& batch);

    std::mutex _lock;
    Database _database;
    Push _push;
    Routes _routes;
};

}
