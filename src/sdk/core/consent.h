// The player's consents: to share data, and those that the laws on children's data (COPPA) and
// on privacy (GDPR) ask for.
//
//   SdkService<PlayerConsents> consents;
//   if (consents->Status(ConsentKind::Gdpr) == ConsentStatus::Granted) …
//
// Each player who signs in on this device has a separate consent to share data. The server keeps it, too, so
// that it applies to the player's other devices.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "base/text.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

enum class ConsentKind : uint8_t { DataSharing, Coppa, Gdpr };
enum class ConsentStatus : int8_t { Unknown = -1, Revoked = 0, Granted = 1 };

class PlayerConsents : public IServiceBehaviour {
public:
    static const char* NameOf(ConsentKind kind);  // "share_data", "COPPA", "GDPR"

    PlayerConsents();
    ConsentStatus Status(ConsentKind kind) const;  // data sharing is granted until the player refuses it
    bool IsGranted(ConsentKind kind) const { return Status(kind) == ConsentStatus::Granted; }
    void Set(ConsentKind kind, bool granted);  // called when the player has chosen
    // Raised when a consent has changed, also because another player has signed in. The first choice or
    // answer of a run raises it in any case.
    Signal<ConsentKind, bool> OnStatusChanged;
    Signal<ConsentKind, bool> OnChosen;  // raised when the player has changed a consent on this device

    // Whether the server is asked at the start, when the window gets the focus, and when the player or the
    // network changes.
    bool AutoRefreshEnabled = true;
    void TryTriggerRefresh();  // asks the server now, unless a request is running
    // In the address, {0} stands for the API key and {1} for the player's id.
    void OverrideDataSharingConsentUrl(const Text& address);

    int Priority() const override { return 1; }
    void Start() override;
    void OnApplicationFocus(bool hasFocus) override;

private:
    // Saves the consent and raises OnStatusChanged. Does neither and returns false if this run has already
    // done so with the same consent.
    bool Apply(ConsentKind kind, bool granted);
    void ApplySavedChoice(const Text& user);
    void RefreshAutomatically() {
        if (AutoRefreshEnabled) TryTriggerRefresh();
    }
    Routine Synchronize();
    Routine ExchangeChoice(Text user);

    std::array<bool, 3> _isReported{};  // by ConsentKind: whether OnStatusChanged has been raised in this run
    // When each player has chosen, as Frame::RealNow(). The server isn't asked for the player's choice in the
    // next five minutes, because its answer could be older.
    std::map<Text, double> _choiceTimes;
    Text _address;  // absent for the default address
    bool _isSynchronizing = false;
    bool _hasNewChoice = false;  // whether the player has chosen since the last request began
    Connections _connections;
    Routines _routines;
};

}
