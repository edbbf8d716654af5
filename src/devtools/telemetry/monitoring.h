// Records how the client runs on the player's machine: the views that the player opens, what the player taps,
// what is loaded and logged, and how long steps take. The server's settings switch on each kind; all of them
// are off by default. Settings arrive after the start, so the last known ones decide whether a start is
// recorded.
//
// Each start writes a file in the folder "monitoring" of the player's data. Only the last 20 files are kept.
#pragma once
#include <fstream>

#include "base/ordered_map.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class MonitoringService : public Object, public Tracked {
public:
    using Attributes = OrderedMap<Text, Text>;  // empty values aren't written
    MonitoringService();
    static std::filesystem::path Folder();

    // These functions write something only if this start is recorded and the settings switch on its kind.
    void StartView(const Text& key);
    void StopView(const Text& key);
    void StartTrace(const Text& name);
    void StopTrace(const Text& name);
    void AddUserAction(const Text& name, const Attributes& attributes = {});
    void AddResource(const Text& url, const Text& method, int status, size_t bytes, double seconds);

private:
    void StoreSettings();
    void StartRecording();  // opens the file, and records the log
    void RecordPlayer();  // records everything else
    void RecordRequests();
    void RecordLog();
    void Write(const char* kind, const Text& name, double seconds = 0, const Attributes& attributes = {});

    std::ofstream _file;  // open only if this start is recorded
    std::map<Text, double> _views, _traces;  // when each began, by name
    struct Request {
        Text route, method;
        double startTime;
    };
    std::map<Text, Request> _requests;  // those without an answer, by id
    Text _openView;  // the open view, or empty
    Connections _connections;
};

}
