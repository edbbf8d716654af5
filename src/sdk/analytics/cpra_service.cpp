#include "sdk/analytics/cpra_service.h"

#include "sdk/core/consent.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

using Corvane::ConsentKind;

CPRAService::CPRAService() {
    _changed = Corvane::SdkService<Corvane::PlayerConsents>()->OnStatusChanged.Connect([this](ConsentKind kind, bool granted) {
        if (kind == ConsentKind::DataSharing) OnConsentGrantedChanged.Raise(granted);
    });
}

bool CPRAService::IsConsentGranted() const { return Corvane::SdkService<Corvane::PlayerConsents>()->IsGranted(ConsentKind::DataSharing); }
void CPRAService::UpdateDataSharingConsent(bool allow) { Corvane::SdkService<Corvane::PlayerConsents>()->Set(ConsentKind::DataSharing, allow); }

}
