// This client's warnings and errors, in the server's log: with its setting "logging-kibana-system-enabled", and once a developer
// has asked for them with "log-set-remote".
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class RemoteLog : public Tracked {
public:
    RemoteLog();
    void Note(const Text& line);
    void Send();  // what has been noted; in any case every ten seconds

private:
    static constexpr size_t MostLines = 200;
    std::vector<Text> _lines;
    double _lastSent = 0;
    Connections _connections;
};

}
