#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Where the server's settings ask for it, a player accepts the latest terms before a start lets him in.
class ITermsOfServiceService {
public:
    virtual ~ITermsOfServiceService() = default;
    virtual bool IsEnabled() const = 0;
    // false when he had to be asked, and could not be
    virtual void StartTermsOfService(Answer<bool> finished) = 0;
};

}
