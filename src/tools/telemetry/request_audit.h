// Which routes this client calls, how often, and what travels: "api-audit-start", then "api-audit-list".
#pragma once
#include "base/ordered_map.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class RequestAudit {
public:
    struct Route {
        int calls = 0;
        size_t up = 0, down = 0;  // bytes
        double seconds = 0;       // of all its answers together
    };
    RequestAudit();
    std::vector<std::pair<Text, Route>> Routes() const;  // the most called first

private:
    struct Open {
        Text route;
        double since;
    };
    OrderedMap<Text, Route> _routes;
    std::map<Text, Open> _open;  // by the request's id
    Connections _connections;
};

void AddRequestAudit(Connections& commands);

}
