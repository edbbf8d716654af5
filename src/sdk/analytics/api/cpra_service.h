// The player's consent to share data with others.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class ICPRAService {
public:
    virtual ~ICPRAService() = default;
    virtual bool IsAvailable() const = 0;  // whether the privacy options offer this choice
    virtual bool IsConsentGranted() const = 0;
    virtual void UpdateDataSharingConsent(bool allow) = 0;
    Signal<bool> OnConsentGrantedChanged;
};

}
