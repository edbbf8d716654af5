// Lets the privacy options show and change the player's consent to share data. The SDK keeps this
// consent (sdk/core/consent.h).
#pragma once
#include "sdk/analytics/api/cpra_service.h"

namespace Lexaro {

class CPRAService : public ICPRAService {
public:
    CPRAService();
    bool IsAvailable() const override { return true; }
    bool IsConsentGranted() const override;
    void UpdateDataSharingConsent(bool allow) override;

private:
    Connections _connections;
};

}
