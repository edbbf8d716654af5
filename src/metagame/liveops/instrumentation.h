// Reports to the server how the player reacts to its dynamic content, several events at a time. Events that
// haven't been reported yet are kept on disk.
#pragma once
#include "base/signal.h"
#include "metagame/api/records/dynamic_content.h"

namespace Lexaro {

class DynamicContentInstrumentation : public Tracked {
public:
    // Also sends the events that are left from the last session of the signed-in player.
    DynamicContentInstrumentation();

private:
    using Events = std::vector<Ref<DynamicContentEvent>>;

    void LogEvent(const DynamicContentEvent& event);
    void FlushQueue();
    void SaveEvents();

    Events _sentEvents;  // the server hasn't answered yet
    Events _queuedEvents;    // equal events are a single entry with an Amount
    Connection _eventConnection;
};

}
