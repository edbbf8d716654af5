// Whether what is known of the player may be shared with others.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class ICPRAService {
public:
    virtual ~ICPRAService() = default;
    virtual bool IsAvailable() const = 0;  // there is somebody to share it with
    virtual bool IsConsentGranted() const = 0;
    virtual void UpdateDataSharingConsent(bool allow) = 0;
    Signal<bool> OnConsentGrantedChanged;
};

}
