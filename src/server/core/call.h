// Defines Call, a request for one of the server's functions, and Route, which tells
// which function answers it.
#pragma once
#include "base/strings.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/error_row.h"
#include "server/core/database.h"
#include "server/core/packing.h"
#include "server/core/push.h"

namespace Lexaro::Server {

class Router;

struct Call {
    Router& router;
    Database& database;
    Push& push;
    int userId = 0;                // 0 if no player is signed in
    Text session = {};             // the token of the player's session
    std::vector<Text> pathArguments = {};  // the parts of the path in place of each {} in the route
    OrderedMap<Text, Text> query = {};
    ByteView body = {};
    bool isBatched = false;

    template <class R>
    Ref<R> Body() const {
        return Unpack<R>(body);
    }
};

// Only players who are signed in may use a route, unless it is for everybody.
struct Route {
    // Returns null if there is no answer yet. Then the request waits, and is run again. In a
    // batch, requests can't wait.
    using Handler = Ref<Response> (*)(Call& call);

    template <class Body, class Data>
    Route(const Endpoint<Body, Data>& endpoint, Handler handler, bool isForEverybody = false)
        : endpoint(endpoint), handler(handler), isForEverybody(isForEverybody) {
        if constexpr (std::derived_from<Body, Record>) bodyType = &Body::record;
    }

    // Returns the parts of the path in place of each {}, or nothing if the path
    // belongs to another route.
    std::optional<std::vector<Text>> MatchPath(HttpMethod method, std::span<const Text> path) const;

    EndpointBase endpoint;
    Handler handler;
    bool isForEverybody;
    const RecordType* bodyType = nullptr;  // null if the body is empty, or isn't a single record
    std::vector<Text> pattern = Split(endpoint.Path, "/");
};
using Routes = std::vector<Route>;

}
