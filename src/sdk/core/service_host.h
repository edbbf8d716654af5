// Where the services that the SDK talks to listen: consents, configuration, events. The packages start before anybody
// knows; whoever finds the game's server says so here, again when it has moved.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "engine/http.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class ServiceHost {
public:
    const Text& Address() const { return _address; }  // "http://127.0.0.1:4711"; absent until it is found
    void Found(Text address);
    Signal<> Changed;

    // The player's, as the server wants to see it before he changes something of his.
    std::function<std::pair<std::string, std::string>()> SessionHeader;

    // For routines: the address is there, and so is the network.
    bool IsReachable() const;

private:
    Text _address;
};

}
