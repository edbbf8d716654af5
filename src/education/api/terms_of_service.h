// Asks the player to accept the terms of service, if the server's settings demand it.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class ITermsOfServiceService {
public:
    virtual ~ITermsOfServiceService() = default;
    virtual bool IsEnabled() const = 0;
    // Answers false only if the terms had to be accepted and the popup was removed before.
    virtual void StartTermsOfService(Answer<bool> finished) = 0;
};

}
