// The switch of the privacy options about sharing data, over the SDK's consents.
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
