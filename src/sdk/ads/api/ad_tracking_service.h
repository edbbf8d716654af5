// Asks for the permission to track the player across programs. Only phones need it.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

enum class IDFAPrimerPopupLaunchType : int32_t { START = 0, TRIGGER = 1 };

class IAdTrackingService : public virtual IBaseService {
public:
    virtual bool CanRequestIDFAAuthorization() const = 0;
    virtual void TryPromptForIDFA(Answer<> done) = 0;
    virtual void TryPromptNativeTrackingAuthorization(const Text& context, bool goToNativeSettings) = 0;

    // The popup that explains the permission calls these.
    virtual void IDFAPrimerPopupOpened(IDFAPrimerPopupLaunchType) = 0;
    virtual void IDFAPrimerPopupAllowed(IDFAPrimerPopupLaunchType) = 0;
    virtual void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType) = 0;
};

}
