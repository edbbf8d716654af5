#include "sdk/analytics/cpra_service.h"

#include "sdk/core/consent.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

using Corvane::ConsentKind;

static Ref<Corvane::PlayerConsents> Consents() { return Corvane::CorvaneServiceFactory::GetService<Corvane::PlayerConsents>(); }

CPRAService::CPRAService() {
    _changed = Consents()->OnStatusChanged.Connect([this](ConsentKind kind, bool granted) {
        if (kind == ConsentKind::DataSharing) OnConsentGrantedChanged.Raise(granted);
    });
}

bool CPRAService::IsConsentGranted() const { return Consents()->IsGranted(ConsentKind::DataSharing); }
void CPRAService::UpdateDataSharingConsent(bool allow) { Consents()->Set(ConsentKind::DataSharing, allow); }

}
