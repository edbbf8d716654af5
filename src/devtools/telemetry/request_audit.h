// Which routes this client calls, how often, and what travels: "api-audit-start", then "api-audit-list", or "api-audit-log" for
// each request by itself.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Lexaro {

class RequestAudit {
public:
    struct Route {
        int calls = 0;
        size_t up = 0, down = 0;  // bytes
        double seconds = 0;  // of all its answers together
    };
    struct Entry {
        Text id, route;
        NetworkRequestPriority priority{};
        bool hasDependencies = false;  // it waits for another
        size_t up = 0, down = 0;
        DateTime asked = DateTime::UtcNow();
        std::optional<DateTime> answered = {};
    };
    RequestAudit();
    std::vector<std::pair<Text, Route>> Routes() const;  // the most called first
    const std::vector<Entry>& Log() const { return _log; }

private:
    std::vector<Entry> _log;
    Connections _connections;
};

void AddRequestAudit(Connections& commands);

}
