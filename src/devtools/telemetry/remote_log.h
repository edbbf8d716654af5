// Sends this client's warnings and errors to the server, which adds them to its log. The server's setting
// "logging-kibana-system-enabled" turns this on. After the console command "log-set-remote true", information
// is sent, too.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class RemoteLog : public Tracked {
public:
    RemoteLog();
    static bool SendsInfo();  // whether information is sent, too
    static void SetSendsInfo(bool enabled);
    void AddLine(const Text& line);
    void Send();  // sends the lines that have been added

private:
    static constexpr double SendIntervalSeconds = 10;
    static constexpr size_t MaxLines = 200;  // further lines are dropped until the next Send
    std::vector<Text> _lines;
    double _lastSendTime = 0;
    Connections _connections;
};

}
