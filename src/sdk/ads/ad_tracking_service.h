// On phones, programs need the player's permission to track the player across programs. A desktop has no such
// permission, so this service never asks and only writes log entries and reports.
#pragma once
#include "framework/mvvm/game_console.h"
#include "sdk/ads/api/ad_tracking_service.h"

namespace Harbix {

class AdTrackingService final : public BaseService, public IAdTrackingService {
public:
    AdTrackingService();

    bool CanRequestIDFAAuthorization() const override;
    void TryPromptForIDFA(Answer<> done) override;
    void TryPromptNativeTrackingAuthorization(const Text& context, bool goToNativeSettings) override;

    void IDFAPrimerPopupOpened(IDFAPrimerPopupLaunchType type) override;
    void IDFAPrimerPopupAllowed(IDFAPrimerPopupLaunchType type) override { OnAnswered(type, true); }
    void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType type) override { OnAnswered(type, false); }

private:
    void OnAnswered(IDFAPrimerPopupLaunchType type, bool allowed);

    Connections _commands;
};

}
