// How the client does with players: the views they are on, what is loaded, what is logged and how long steps take. Each kind has a
// switch of the server's, all off by default; what the start needs of them counts from the next start on. The records lie in the
// folder "monitoring" of the player's data.
#pragma once
#include <fstream>

#include "base/ordered_map.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class MonitoringService : public Object, public Tracked {
public:
    using Attributes = OrderedMap<Text, Text>;
    MonitoringService();

    void StartView(const Text& key);
    void StopView(const Text& key);
    void StartTrace(const Text& name);
    void StopTrace(const Text& name);

private:
    void FollowSettings();
    void Write(const char* kind, const Text& name, double seconds = 0, const Attributes& attributes = {});

    std::ofstream _file;  // open only while monitoring runs
    std::map<Text, double> _views, _traces;  // when they began
    Text _view;
    Connections _connections;
};

}
