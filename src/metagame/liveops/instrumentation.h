// Tells the server what has become of its content, a few events at a time. Those not told yet outlast the program's end.
#pragma once
#include "base/signal.h"
#include "metagame/api/records/dynamic_content.h"

namespace Lexaro {

class DynamicContentInstrumentation : public Tracked {
public:
    DynamicContentInstrumentation();  // for the signed-in player; sends what is left from before

private:
    using Events = std::vector<Ref<DynamicContentEvent>>;

    void LogEvent(const DynamicContentEvent& event);
    void FlushQueue();
    void Keep() const;

    Events _sending;  // until the server has answered
    Events _queue;  // repeats are one entry, with an amount
    Connection _listening;
};

}
