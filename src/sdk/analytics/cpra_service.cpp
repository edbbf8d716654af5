/*
 * Connects the users of ICPRAService with PlayerConsents. No copy of the consent is kept here:
 * reading and updating go directly to PlayerConsents, and its OnStatusChanged comes back as
 * OnConsentGrantedChanged. A console command can also trigger a refresh.
 */
#include "sdk/analytics/cpra_service.h"

#include "framework/mvvm/game_console.h"
#include "sdk/core/consent.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

using Corvane::ConsentKind;

CPRAService::CPRAService() {
    _connections += GameConsole::AddCallback(
        "force-data-sharing-consent-refresh",
        [] { Corvane::SdkService<Corvane::PlayerConsents>()->TryTriggerRefresh(); },
        "Asks the server whether the player shares his data");
    _connections += Corvane::SdkService<Corvane::PlayerConsents>()->OnStatusChanged.Connect(
        [this](ConsentKind kind, bool granted) {
            // The signal reports other kinds of consent too, which must not reach the listeners
            // here.
            if (kind == ConsentKind::DataSharing) OnConsentGrantedChanged.Raise(granted);
        });
}

bool CPRAService::IsConsentGranted() const {
    return Corvane::SdkService<Corvane::PlayerConsents>()->IsGranted(ConsentKind::DataSharing);
}
void CPRAService::UpdateDataSharingConsent(bool allow) {
    Corvane::SdkService<Corvane::PlayerConsents>()->Set(ConsentKind::DataSharing, allow);
}

}
