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
    {"share_data", "Zintera.PlayerProfile.DataSharingConsent", ConsentStatus::Granted},
    {"COPPA", "Zintera.PlayerProfile.CoppaConsent", ConsentStatus::Unknown},
    {"GDPR", "Zintera.PlayerProfile.GdprConsent", ConsentStatus::Unknown},
};
const KindOfConsent& Of(ConsentKind kind) {
    return kinds[int(kind)];
}

// His choice, while the server has still to learn it. Others may play here meanwhile, and choose otherwise.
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
    if (std::exchange(_told[size_t(kind)], true) && IsGranted(kind) == granted &&
        Status(kind) != ConsentStatus::Unknown) {
        return false;
    }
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
    _connections += SdkService<UserIdProvider>()->Changed.Connect([this](const Text&) { Refresh(); });
    _connections += SdkService<ServiceHost>()->Changed.Connect([this] { Refresh(); });
    _connections += Engine::Device::NetworkChanged().Connect([this](Engine::Reachability) { Refresh(); });
    Refresh();
}

void PlayerConsents::OnApplicationFocus(bool hasFocus) {
    if (hasFocus) Refresh();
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

Routine PlayerConsents::Exchange() {
    SdkService<ServiceHost> host;
    Text user = SdkService<UserIdProvider>()->Get();
    if (user.Empty() || !host->IsReachable()) co_return;
    const bool tells = Preferences::Shared().Has(UntoldOf(user)),
               isJustChosen = Frame::RealNow() - _chosenAt <= keepsChoiceSeconds;
    if (!tells && isJustChosen && (_chosenBy.Empty() || _chosenBy == user)) co_return;
    const bool granted =
        tells ? Preferences::Shared().GetInt(UntoldOf(user)) > 0 : IsGranted(ConsentKind::DataSharing);
    if (tells) Apply(ConsentKind::DataSharing, granted);

    auto answer = co_await Engine::Http::Send({
        .url = FormatInvariant(
            _address.OrIfEmpty(host->Address() + "/v1/apps/{0}/user/{1}/data_sharing_consent"),
            CommonConfig::GetConfig().ApiKey, user),
        .method = tells ? "POST" : "GET",
        .headers = tells && host->SessionHeader ? std::vector{host->SessionHeader()}
                                                : std::vector<std::pair<std::string, std::string>>(),
        .body = AsBytes(!tells ? ""
                : granted      ? "true"
                               : "false"),
        .timeout = 30,
    });
    bool stillTheSame = IsGranted(ConsentKind::DataSharing) == granted;
    if (answer.status == 404) co_return;  // he never chose
    if (!answer.Ok()) {
        QDLogger::LogWarning(
            Concat("The consent to share data is not in step with the server: ", answer.message));
    } else if (tells && stillTheSame) {
        Preferences::Shared().Delete(UntoldOf(user));
    } else if (!tells && stillTheSame && (answer.Text() == "true" || answer.Text() == "false")) {
        Apply(ConsentKind::DataSharing, answer.Text() == "true");
    }
}

}
