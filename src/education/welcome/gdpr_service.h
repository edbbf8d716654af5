// Tells analytics that a player has seen the data protection notice and agreed to it. Players who aren't
// asked to accept the terms of service see this notice once, at the sign-in gate. The events wait until the
// player has an id.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class GdprService {
public:
    GdprService();
    bool HasConsented() const;
    void SendGdprShown() { SendEvent("gdpr_consent_shown"); }
    void SendGdprConsent();

private:
    void SendEvent(const char* event);

    std::vector<const char*> _waitingEvents;  // events that wait for the player's id
    Connection _startupChanges;
};

}
