// The permission, which only a phone asks for, to follow the player from one program to the next.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

enum class IDFAPrimerPopupLaunchType : int32_t { START = 0, TRIGGER = 1 };

class IAdTrackingService : public virtual IBaseService {
public:
    virtual bool CanRequestIDFAAuthorization() const = 0;
    virtual void TryPromptForIDFA(Answer<> done) = 0;
    virtual void TryPromptNativeTrackingAuthorization(const Text& context, bool goToNativeSettings) = 0;

    // What the popup that explains it tells.
    virtual void IDFAPrimerPopupOpened(IDFAPrimerPopupLaunchType) = 0;
    virtual void IDFAPrimerPopupAllowed(IDFAPrimerPopupLaunchType) = 0;
    virtual void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType) = 0;
};

}
