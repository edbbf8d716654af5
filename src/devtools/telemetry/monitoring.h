// How the client does with players: the views they are on, what they tap, what is loaded and logged, and how long steps take. Each
// kind has a switch of the server's, all off by default; what the start needs of them counts from the next start on. The records of
// the last starts lie in the folder "monitoring" of the player's data.
#pragma once
#include <fstream>

#include "base/ordered_map.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class MonitoringService : public Object, public Tracked {
public:
    using Attributes = OrderedMap<Text, Text>;  // empty ones are left out
    MonitoringService();
    static std::filesystem::path Folder();

    void StartView(const Text& key);
    void StopView(const Text& key);
    void StartTrace(const Text& name);
    void StopTrace(const Text& name);
    void AddUserAction(const Text& name, const Attributes& attributes = {});
    void AddResource(const Text& url, const Text& method, int status, size_t bytes, double seconds);

private:
    void FollowSettings();
    void Begin();
    void WatchRequests();
    void Write(const char* kind, const Text& name, double seconds = 0, const Attributes& attributes = {});

    std::ofstream _file;  // open only while monitoring runs
    std::map<Text, double> _views, _traces;  // when they began
    struct Request {
        Text route, method;
        double began;
    };
    std::map<Text, Request> _requests;  // under way, by id
    Text _view;
    Connections _connections;
};

}
