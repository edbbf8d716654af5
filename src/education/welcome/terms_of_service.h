// Asks the player to accept the latest terms of service. The server tells whether the player already has.
#pragma once
#include "base/routine.h"
#include "education/api/terms_of_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/records/progression.h"

namespace Lexaro {

class TermsOfServiceService : public ITermsOfServiceService, public IFeatureService, public Tracked {
public:
    bool IsEnabled() const override;
    void StartTermsOfService(Answer<bool> finished) override {
        _routines.Start(ShowPopupIfNeeded(std::move(finished)));
    }

    void Init() override { EnabledStatusChange(IsEnabled()); }
    void EnabledStatusChange(bool enabled) override;
    void OnTeardown() override;

private:
    Routine RequestStatusToServer();
    Routine ShowPopupIfNeeded(Answer<bool> finished);
    Routine ShowPopup(int version, Answer<bool> finished);

    RoutineHandle _statusRequest;
    bool _hasRequestedStatus = false;  // since the last start of the client
    Ref<LatestTermsOfServiceResponse> _status;  // null until the server has answered
    Routines _routines;
};

}
