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

struct KindOfConsent {
    const char* name;
    const char* preference;
    ConsentStatus atFirst;
};
constexpr KindOfConsent kinds[] = {
    {.name = "share_data",
        .preference = "Zintera.PlayerProfile.DataSharingConsent",
        .atFirst = ConsentStatus::Granted},
    {.name = "COPPA", .preference = "Zintera.PlayerProfile.CoppaConsent", .atFirst = ConsentStatus::Unknown},
    {.name = "GDPR", .preference = "Zintera.PlayerProfile.GdprConsent", .atFirst = ConsentStatus::Unknown},
};
const KindOfConsent& Of(ConsentKind kind) {
    return kinds[int(kind)];
}

// The preference with a choice that the server doesn't know yet. Each player has one, because several may
// play on this device before the server can be reached.
std::string UntoldOf(const Text& user) {
    return Concat("Zintera.PlayerProfile.DataSharingConsentUntold/", user);
}
constexpr double keepsChoiceSeconds = 300;

}

const char* PlayerConsents::NameOf(ConsentKind kind) {
    return Of(kind).name;
}

ConsentStatus PlayerConsents::Status(ConsentKind kind) const {
    int kept = Preferences::Shared().GetInt(Of(kind).preference, int(Of(kind).atFirst));
    return kept == 0 || kept == 1 ? ConsentStatus(kept) : ConsentStatus::Unknown;
}

bool PlayerConsents::Apply(ConsentKind kind, bool granted) {
    const bool wasTold = std::exchange(_told[size_t(kind)], true);
    if (wasTold && IsGranted(kind) == granted && Status(kind) != ConsentStatus::Unknown) return false;
    Preferences::Shared().Set(Of(kind).preference, int(granted));
    Preferences::SaveShared();
    OnStatusChanged.Raise(kind, granted);
    return true;
}

void PlayerConsents::Set(ConsentKind kind, bool granted) {
    if (kind == ConsentKind::DataSharing) {
        _chosenAt = Frame::RealNow();
        _chosenBy = SdkService<UserIdProvider>()->Get();
        Preferences::Shared().Set(UntoldOf(_chosenBy), int(granted));
    }
    if (!Apply(kind, granted)) return;
    OnChosen.Raise(kind, granted);
    if (kind != ConsentKind::DataSharing) return;
    _isNewer = true;
    TryTriggerRefresh();
}

// ---- The server's copy ----

void PlayerConsents::Start() {
    _connections +=
        SdkService<UserIdProvider>()->Changed.Connect([this](const Text&) { TryTriggerRefresh(); });
    _connections += SdkService<ServiceHost>()->Changed.Connect([this] { TryTriggerRefresh(); });
    _connections +=
        Engine::Device::NetworkChanged().Connect([this](Engine::Reachability) { TryTriggerRefresh(); });
    TryTriggerRefresh();
}

void PlayerConsents::OnApplicationFocus(bool hasFocus) {
    if (hasFocus) TryTriggerRefresh();
}

void PlayerConsents::TryTriggerRefresh() {
    if (!_asking) _routines.Start(AskServer());
}

void PlayerConsents::OverrideDataSharingConsentUrl(const Text& address) {
    if (address.Empty()) throw InvalidArgument("Invalid Data Sharing Consent URL.");
    _address = address;
}

Routine PlayerConsents::AskServer() {
    _asking = true;
    struct Guard {
        bool& asking;
        ~Guard() { asking = false; }
    } guard{_asking};
    do {
        _isNewer = false;
        co_await Exchange();
    } while (_isNewer);
}

// Sends the player's choice to the server if the server doesn't know it yet. Otherwise it
// asks for the server's copy.
Routine PlayerConsents::Exchange() {
    SdkService<ServiceHost> host;
    Text user = SdkService<UserIdProvider>()->Get();
    if (user.Empty() || !host->IsReachable()) co_return;
    const bool isSending = Preferences::Shared().Has(UntoldOf(user));
    const bool isJustChosen = Frame::RealNow() - _chosenAt <= keepsChoiceSeconds;
    if (!isSending && isJustChosen && (_chosenBy.Empty() || _chosenBy == user)) co_return;
    const bool granted =
        isSending ? Preferences::Shared().GetInt(UntoldOf(user)) > 0 : IsGranted(ConsentKind::DataSharing);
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
        .timeout = 30,
    });
    // The player may have chosen again during the request.
    bool stillTheSame = IsGranted(ConsentKind::DataSharing) == granted;
    if (answer.status == 404) co_return;  // the player has never chosen
    if (!answer.Ok()) {
        QDLogger::LogWarning(
            Concat("The consent to share data is not in step with the server: ", answer.message));
    } else if (isSending && stillTheSame) {
        Preferences::Shared().Delete(UntoldOf(user));
    } else if (!isSending && stillTheSame && (answer.Text() == "true" || answer.Text() == "false")) {
        Apply(ConsentKind::DataSharing, answer.Text() == "true");
    }
}

}
