// This client's warnings and errors, in the server's log: with its setting "logging-kibana-system-enabled". A developer's
// "log-set-remote" adds what is only information.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class RemoteLog : public Tracked {
public:
    RemoteLog();
    static bool TellsAll();
    void Note(const Text& line);
    void Send();  // what has been noted; in any case every ten seconds

private:
    static constexpr size_t MostLines = 200;
    std::vector<Text> _lines;
    double _lastSent = 0;
    Connections _connections;
};

}
