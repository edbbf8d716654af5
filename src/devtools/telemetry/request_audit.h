// Counts the requests of this client and the bytes that they send and receive. Console commands:
//
//   api-audit-start  begins to count
//   api-audit-list   lists the routes, the most called first
//   api-audit-log    lists every request
//   log-network      switches the logging of requests and answers on or off
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Lexaro {

class RequestAudit {
public:
    struct Route {
        int calls = 0;
        size_t sentBytes = 0, receivedBytes = 0;  // bytes
        double seconds = 0;  // until the answers came, summed over all calls
    };
    struct Entry {
        Text id, route;
        NetworkRequestPriority priority{};
        bool hasDependencies = false;  // it waits for another request
        size_t sentBytes = 0, receivedBytes = 0;  // bytes
        DateTime startTime = DateTime::UtcNow();
        std::optional<DateTime> endTime = {};
    };
    RequestAudit();
    std::vector<std::pair<Text, Route>> Routes() const;  // the most called first
    const std::vector<Entry>& Log() const { return _log; }

private:
    std::vector<Entry> _log;
    Connections _connections;
};

void AddRequestAudit(Connections& commands);  // adds the console commands

}
