// What the player has allowed: to share his data, and what the laws on children's data (COPPA) and on privacy (GDPR) ask.
//
//   SdkService<PlayerConsents> consents;
//   if (consents->Status(ConsentKind::Gdpr) == ConsentStatus::Granted) …
//
// The choice about sharing is kept by the server, too, so that the player's other devices follow it.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

enum class ConsentKind : uint8_t { DataSharing, Coppa, Gdpr };
enum class ConsentStatus : int8_t { Unknown = -1, Revoked = 0, Granted = 1 };

class PlayerConsents : public IServiceBehaviour {
public:
    static const char* NameOf(ConsentKind kind);  // "share_data", "COPPA", "GDPR"

    ConsentStatus Status(ConsentKind kind) const;  // sharing is granted until the player says no
    bool IsGranted(ConsentKind kind) const { return Status(kind) == ConsentStatus::Granted; }
    void Set(ConsentKind kind, bool granted);  // the player's own choice
    Signal<ConsentKind, bool> OnStatusChanged;  // the first one after the start is always told
    Signal<ConsentKind, bool> OnChosen;  // the player himself has changed it, here

    // The server is asked at the start, when the player comes back, and when he or the network changes.
    bool AutoRefreshEnabled = true;
    void TryTriggerRefresh();  // now
    // {0} is this program's key there, {1} the player
    void OverrideDataSharingConsentUrl(const Text& address);

    int Priority() const override { return 1; }
    void Start() override;
    void OnApplicationFocus(bool hasFocus) override;

private:
    bool Apply(ConsentKind kind, bool granted);
    void Refresh() {
        if (AutoRefreshEnabled) TryTriggerRefresh();
    }
    Routine AskServer();
    Routine Exchange();

    std::array<bool, 3> _told{};
    // real time of the last choice: for five minutes no answer of the server undoes it
    double _chosenAt = -1e9;
    Text _chosenBy;  // empty: nobody was signed in
    Text _address;  // absent: the usual one
    bool _asking = false, _isNewer = false;  // he has chosen since the server was last asked
    Connections _connections;
    Routines _routines;
};

}
