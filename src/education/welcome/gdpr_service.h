// Whoever is not asked to accept the terms reads at the gate what playing means, once. The collector hears of it as soon as
// the player has an id.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class GdprService {
public:
    GdprService();
    bool HasConsented() const;
    void SendGdprShown() { Send("gdpr_consent_shown"); }
    void SendGdprConsent();

private:
    void Send(const char* event);

    std::vector<const char*> _waiting;
    Connection _start;
};

}
