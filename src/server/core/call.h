// What a request looks like to the function that answers it.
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
    int userId = 0;                // 0: nobody is signed in
    Text session;                  // his, by its token
    std::vector<Text> names;       // what stands in place of each {} of the route
    OrderedMap<Text, Text> query;
    ByteView body;
    bool isBatched = false;

    template <class R>
    Ref<R> Body() const {
        return Unpack<R>(body);
    }
};

// Most answer only somebody who is signed in.
struct Route {
    // null: nothing yet; the request waits, unless it is one of a batch, and is run again
    using Answer = Ref<Response> (*)(Call& call);

    template <class Body, class Data>
    Route(const Endpoint<Body, Data>& endpoint, Answer answer, bool everybody = false)
        : endpoint(endpoint), answer(answer), everybody(everybody) {
        if constexpr (std::derived_from<Body, Record>) body = &Body::record;
    }

    // The parts of the path that stand in place of each {}; none when it is another route's.
    std::optional<std::vector<Text>> Match(HttpMethod method, std::span<const Text> path) const;

    EndpointBase endpoint;
    Answer answer;
    bool everybody;
    const RecordType* body = nullptr;  // none: nothing is sent, or no single record
    std::vector<Text> pattern = Split(endpoint.Path, "/");
};
using Routes = std::vector<Route>;

}
