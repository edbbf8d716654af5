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

// The preference with the player's choice about shared data. While the player is signed in, the preference
// without the id has the same value.
std::string SavedChoiceKey(const Text& user) {
    return Concat(DefinitionOf(ConsentKind::DataSharing).preference, "/", user);
}
// The preference with a choice that the server doesn't know yet. Each player has one, because several may
// play on this device before the server can be reached.
std::string UnsentChoiceKey(const Text& user) {
    return Concat("Zintera.PlayerProfile.DataSharingConsentUntold/", user);
}
constexpr double KeepChoiceSeconds = 300;

bool SavedChoice(const Text& user) {
    const auto& preferences = Preferences::Shared();
    // Earlier versions saved a player's own choice only until the server knew it.
    const int unsentChoice = preferences.GetInt(UnsentChoiceKey(user), int(ConsentStatus::Granted));
    return preferences.GetInt(SavedChoiceKey(user), unsentChoice) > 0;
}

}

PlayerConsents::PlayerConsents() {
    SdkService<UserIdProvider> player;
    const Text user = player->Get();
    // Earlier versions saved only one choice for all players. It belongs to the one who was signed in last.
    if (!user.Empty() && !Preferences::Shared().Has(SavedChoiceKey(user))) {
        Preferences::Shared().Set(SavedChoiceKey(user), int(IsGranted(ConsentKind::DataSharing)));
    }
    // Start() would be too late: Analytics would learn of another player first, and the previous player's
    // choice would decide about the first event.
    _connections += player->Changed.Connect([this](const Text& newUser) { ApplySavedChoice(newUser); });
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
    const Text user = SdkService<UserIdProvider>()->Get();
    if (kind == ConsentKind::DataSharing && !user.Empty()) {
        Preferences::Shared().Set(SavedChoiceKey(user), int(granted));
    }
    const bool wasReported = std::exchange(_isReported[size_t(kind)], true);
    if (wasReported && IsGranted(kind) == granted && Status(kind) != ConsentStatus::Unknown) return false;
    Preferences::Shared().Set(DefinitionOf(kind).preference, int(granted));
    Preferences::SaveShared();
    OnStatusChanged.Raise(kind, granted);
    return true;
}

// While nobody is signed in, the last player's choice stays in force.
void PlayerConsents::ApplySavedChoice(const Text& user) {
    if (user.Empty() || SavedChoice(user) == IsGranted(ConsentKind::DataSharing)) return;
    Apply(ConsentKind::DataSharing, SavedChoice(user));
}

void PlayerConsents::Set(ConsentKind kind, bool granted) {
    if (kind == ConsentKind::DataSharing) {
        const Text user = SdkService<UserIdProvider>()->Get();
        _choiceTimes[user] = Frame::RealNow();
        Preferences::Shared().Set(UnsentChoiceKey(user), int(granted));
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
    SdkService<UserIdProvider> player;
    Text user;
    do {
        _hasNewChoice = false;
        user = player->Get();
        co_await ExchangeChoice(user);
    } while (_hasNewChoice || player->Get() != user);
}

// Sends the player's choice to the server if the server doesn't know it yet. Otherwise it
// asks for the server's copy.
Routine PlayerConsents::ExchangeChoice(Text user) {
    SdkService<ServiceHost> host;
    if (user.Empty() || !host->IsReachable()) co_return;
    const bool isSending = Preferences::Shared().Has(UnsentChoiceKey(user));
    const auto choiceTime = _choiceTimes.find(user);
    const bool isJustChosen =
        choiceTime != _choiceTimes.end() && Frame::RealNow() - choiceTime->second <= KeepChoiceSeconds;
    if (!isSending && isJustChosen) co_return;
    const bool granted =
        isSending ? Preferences::Shared().GetInt(UnsentChoiceKey(user)) > 0 : SavedChoice(user);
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
    // During the request, the player may have chosen again, or another one may have signed in.
    const bool isUnchanged = SavedChoice(user) == granted;
    const bool isSignedIn = SdkService<UserIdProvider>()->Get() == user;
    if (answer.status == 404) co_return;  // the player has never chosen
    if (!answer.Ok()) {
        QDLogger::LogWarning(
            Concat("The consent to share data is not in step with the server: ", answer.message));
    } else if (isSending && isUnchanged) {
        Preferences::Shared().Delete(UnsentChoiceKey(user));
    } else if (!isSending && isUnchanged && isSignedIn &&
        (answer.Text() == "true" || answer.Text() == "false")) {
        Apply(ConsentKind::DataSharing, answer.Text() == "true");
    }
}

}
