#include "sdk/core/consent.h"

#include "base/culture.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/preferences.h"
#include "sdk/core/common_config.h"
#include "sdk/core/logger.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

using Engine::Preferences;

namespace {

struct ConsentDefinition {
    const char* name;
    const char* preference;
    ConsentStatus initialStatus;
};
constexpr ConsentDefinition ConsentDefinitions[] = {
    {.name = "share_data",
        .preference = "Zintera.PlayerProfile.DataSharingConsent",
        .initialStatus = ConsentStatus::Granted},
    {.name = "COPPA",
        .preference = "Zintera.PlayerProfile.CoppaConsent",
        .initialStatus = ConsentStatus::Unknown},
    {.name = "GDPR",
        .preference = "Zintera.PlayerProfile.GdprConsent",
        .initialStatus = ConsentStatus::Unknown},
};
const ConsentDefinition& DefinitionOf(ConsentKind kind) {
    return ConsentDefinitions[int(kind)];
}

// The preference with a choice that the server doesn't know yet. Each player has one, because several may
// play on this device before the server can be reached.
std::string UnsentChoiceKey(const Text& user) {
    return Concat("Zintera.PlayerProfile.DataSharingConsentUntold/", user);
}
constexpr double KeepChoiceSeconds = 300;

}

const char* PlayerConsents::NameOf(ConsentKind kind) {
    return DefinitionOf(kind).name;
}

ConsentStatus PlayerConsents::Status(ConsentKind kind) const {
    int savedStatus =
        Preferences::Shared().GetInt(DefinitionOf(kind).preference, int(DefinitionOf(kind).initialStatus));
    return savedStatus == 0 || savedStatus == 1 ? ConsentStatus(savedStatus) : ConsentStatus::Unknown;
}

bool PlayerConsents::Apply(ConsentKind kind, bool granted) {
    const bool wasReported = std::exchange(_isReported[size_t(kind)], true);
    if (wasReported && IsGranted(kind) == granted && Status(kind) != ConsentStatus::Unknown) return false;
    Preferences::Shared().Set(DefinitionOf(kind).preference, int(granted));
    Preferences::SaveShared();
    OnStatusChanged.Raise(kind, granted);
    return true;
}

void PlayerConsents::Set(ConsentKind kind, bool granted) {
    if (kind == ConsentKind::DataSharing) {
        _choiceTime = Frame::RealNow();
        _choosingPlayer = SdkService<UserIdProvider>()->Get();
        Preferences::Shared().Set(UnsentChoiceKey(_choosingPlayer), int(granted));
    }
    if (!Apply(kind, granted)) return;
    OnChosen.Raise(kind, granted);
    if (kind != ConsentKind::DataSharing) return;
    _hasNewChoice = true;
    TryTriggerRefresh();
}

// ---- The server's copy ----

void PlayerConsents::Start() {
    _connections +=
        SdkService<UserIdProvider>()->Changed.Connect([this](const Text&) { RefreshAutomatically(); });
    _connections += SdkService<ServiceHost>()->Changed.Connect([this] { RefreshAutomatically(); });
    _connections +=
        Engine::Device::NetworkChanged().Connect([this](Engine::Reachability) { RefreshAutomatically(); });
    RefreshAutomatically();
}

void PlayerConsents::OnApplicationFocus(bool hasFocus) {
    if (hasFocus) RefreshAutomatically();
}

void PlayerConsents::TryTriggerRefresh() {
    if (!_isSynchronizing) _routines.Start(Synchronize());
}

void PlayerConsents::OverrideDataSharingConsentUrl(const Text& address) {
    if (address.Empty()) throw InvalidArgument("Invalid Data Sharing Consent URL.");
    _address = address;
}

Routine PlayerConsents::Synchronize() {
    _isSynchronizing = true;
    struct Guard {
        bool& isSynchronizing;
        ~Guard() { isSynchronizing = false; }
    } guard{_isSynchronizing};
    do {
        _hasNewChoice = false;
        co_await ExchangeChoice();
    } while (_hasNewChoice);
}

// Sends the player's choice to the server if the server doesn't know it yet. Otherwise it
// asks for the server's copy.
Routine PlayerConsents::ExchangeChoice() {
    SdkService<ServiceHost> host;
    Text user = SdkService<UserIdProvider>()->Get();
    if (user.Empty() || !host->IsReachable()) co_return;
    const bool isSending = Preferences::Shared().Has(UnsentChoiceKey(user));
    const bool isJustChosen = Frame::RealNow() - _choiceTime <= KeepChoiceSeconds;
    if (!isSending && isJustChosen && (_choosingPlayer.Empty() || _choosingPlayer == user)) co_return;
    const bool granted = isSending ? Preferences::Shared().GetInt(UnsentChoiceKey(user)) > 0
                                   : IsGranted(ConsentKind::DataSharing);
    if (isSending) Apply(ConsentKind::DataSharing, granted);
    const char* choice = granted ? "true" : "false";

    auto answer = co_await Engine::Http::Send({
        .url = FormatInvariant(
            _address.OrIfEmpty(host->Address() + "/v1/apps/{0}/user/{1}/data_sharing_consent"),
            CommonConfig::GetConfig().ApiKey, user),
        .method = isSending ? "POST" : "GET",
        .headers = isSending && host->SessionHeader ? std::vector{host->SessionHeader()}
                                                    : std::vector<std::pair<std::string, std::string>>(),
        .body = AsBytes(isSending ? choice : ""),
        .timeoutSeconds = 30,
    });
    // The player may have chosen again during the request.
    bool isUnchanged = IsGranted(ConsentKind::DataSharing) == granted;
    if (answer.status == 404) co_return;  // the player has never chosen
    if (!answer.Ok()) {
        QDLogger::LogWarning(
            Concat("The consent to share data is not in step with the server: ", answer.message));
    } else if (isSending && isUnchanged) {
        Preferences::Shared().Delete(UnsentChoiceKey(user));
    } else if (!isSending && isUnchanged && (answer.Text() == "true" || answer.Text() == "false")) {
        Apply(ConsentKind::DataSharing, answer.Text() == "true");
    }
}

}
