// The address of the services that the SDK uses for consents, configuration and events. The packages
// start before it is known. The game calls SetAddress() when it has found its server, and again if the
// server has another address.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "engine/http.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class ServiceHost {
public:
    const Text& Address() const { return _address; }  // "http://127.0.0.1:4711"; absent until it is known
    void SetAddress(Text address);
    Signal<> Changed;

    // Makes the header with the player's session, which the server requires for changes to the player's data.
    std::function<std::pair<std::string, std::string>()> SessionHeader;

    // Whether the address is known and there is a network.
    bool IsReachable() const;

private:
    Text _address;
};

}
