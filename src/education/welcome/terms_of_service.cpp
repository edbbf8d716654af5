/*
 * Finds out during startup whether the player still has to accept the terms, and holds the caller
 * back until that is settled. The status request runs in its own routine and leaves its result in
 * _status. The popup flow waits a limited time for that routine, then either reports true at once
 * or opens the popup and reports the player's choice. Acceptance is saved in the preferences and
 * sent to the server, so a later start without an answer can rely on the saved one.
 */
#include "education/welcome/terms_of_service.h"

#include "app/options/api/privacy_popups.h"
#include "app/startup/api/game_loader_service.h"
#include "app/startup/api/records/startup_routes.h"
#include "app/startup/api/web_pages.h"
#include "base/awaited.h"
#include "engine/app.h"
#include "framework/mvvm/measured_step.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/api/account_service.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

namespace {

constexpr const char* REQUEST_STATUS_PROCESS = "TermsOfService.RequestStatusToServer";
constexpr const char* SHOW_POPUP_PROCESS = "TermsOfService.ShowPopup";
constexpr const char* AcceptedByKey = "TermsOfServiceAcceptedBy";  // a preference: the player's id
constexpr int MAX_STATUS_REQUEST_ATTEMPTS = 3;
constexpr double TIMEOUT_SECONDS_FOR_STATUS_RESPONSE = 5;

struct TermsOfServiceConsentEvent : AnalyticsEvent {
    Text context;

    explicit TermsOfServiceConsentEvent(Text context) : context(std::move(context)) {}
    Text GetAnalyticsEventName() const override { return "core.player_consent"; }
    int GetPriority() const override { return PRIORITY_HIGH; }
    Value::Map ToEventSpec() const override {
        return {{"consent", "terms_of_service"}, {"status", "granted"}, {"context", context}};
    }
};

// Writes both keys together, because ShowPopup compares the saved id with the current account to
// notice a change of player.
void RememberAcceptance() {
    PlayerPrefsProxy::PutInt(TermsAcceptedKey, 1);
    PlayerPrefsProxy::PutInt(AcceptedByKey, Service<IAccountService>()->UserId());
}

}

bool TermsOfServiceService::IsEnabled() const {
    return Service<IFeatureCoordinator>()->IsEnabled(FeatureName::TERMS_OF_SERVICE);
}

void TermsOfServiceService::EnabledStatusChange(bool enabled) {
    if (!enabled || Service<IStartupService>()->IsComplete()) return;
    // The exchange sets the flag and returns its old value, so repeated calls start one request
    // until OnTeardown clears the flag.
    if (std::exchange(_hasRequestedStatus, true)) return;
    _statusRequest = _routines.Start(RequestStatusToServer());
}

// After the restart, there may be another player.
void TermsOfServiceService::OnTeardown() {
    // Stopping the routines comes first, so that none of them can store the old player's status
    // after it is cleared.
    _routines.StopAll();
    _hasRequestedStatus = false;
    _status = nullptr;
}

Routine TermsOfServiceService::RequestStatusToServer() {
    const MeasuredStep step(REQUEST_STATUS_PROCESS);
    // An answer without data leaves _status null and leads to the next attempt, up to three in
    // all.
    for (int attempt = 0; attempt < MAX_STATUS_REQUEST_ATTEMPTS && !_status; ++attempt) {
        Awaited<Ref<LatestTermsOfServiceResponse>> status;
        Service<INetworkRequestService>()->SendNetworkRequest(
            Api::GetTerms().At(NetworkRequestPriority::Alone),
            [storeStatus = status.Callback()](auto answer) { storeStatus(answer->Data); });
        _status = co_await status;
    }
}

Routine TermsOfServiceService::ShowPopupIfNeeded(Answer<bool> finished) {
    // Skipping reports true, as if the player had just accepted. The lambda refers to `finished`,
    // so it must not be called once that has been moved into ShowPopup.
    auto skip = [&finished](const char* reason) {
        Log::Info("TermsOfService: Skipping popup", {{"skip_reason", reason}});
        finished(true);
    };
    bool wasAccepted = PlayerPrefsProxy::HasKey(TermsAcceptedKey);
    if (!IsEnabled()) co_return skip("Feature disabled");
    if (wasAccepted && !NetworkHealthHelper::IsInternetHealthy()) {
        co_return skip("Network not healthy and it was accepted in a previous session");
    }

    // Three slow attempts can outlast these 5 seconds. The request then goes on, but the decision
    // below is made without a status.
    co_await Until([this] { return !_statusRequest.IsRunning(); }, TIMEOUT_SECONDS_FOR_STATUS_RESPONSE);
    if (_status && _status->Accepted) {
        RememberAcceptance();
        co_return skip("Already accepted");
    }
    if (!_status) {
        Log::Error("TermsOfService: Status request failed", {{"accepted", wasAccepted}});
        if (wasAccepted) co_return skip("Can't reach server and last local state was accepted");
    }
    // Reached when the server says the terms aren't accepted, even if an acceptance is saved, or
    // when neither source knows of one. Version 0 stands for an unknown version.
    co_await ShowPopup(_status ? _status->Version : 0, std::move(finished));
}

Routine TermsOfServiceService::ShowPopup(int version, Answer<bool> finished) {
    // Version 3 gives {"version":"3"}, which both analytics events carry.
    Text context = Concat(R"({"version":")", version, R"("})");
    std::optional<MeasuredStep> step(SHOW_POPUP_PROCESS);
    Service<GameLoaderService>()->ShowTOS.Set(true);
    Awaited<bool> answer;
    // Another account may have accepted the terms on this device. If a new password has signed it out, the
    // player is welcomed like a new one, and can choose it again. The id is 0 if it wasn't saved, or if a new
    // player had no connection.
    Service<IAccountService> account;
    const int acceptedBy = PlayerPrefsProxy::GetInt(AcceptedByKey);
    // If 41 is saved and 57 is signed in, the player counts as new.
    const bool isOtherPlayer = acceptedBy != 0 && acceptedBy != account->UserId();
    const bool isNew = account->IsNewUser() || !PlayerPrefsProxy::HasKey(TermsAcceptedKey) || isOtherPlayer;
    // If the player quits before answering, the next start can't take the old acceptance as a
    // reason to skip the popup.
    if (isNew) PlayerPrefsProxy::DeleteKey(TermsAcceptedKey);
    // Waits until the letters on the loading screen have stopped falling. A blurred picture of that screen is
    // the popup's background.
    constexpr double letterFallSeconds = 0.7;
    // The time counts from the scene's load: a status that comes after 0.3 seconds leaves 0.4 to
    // wait, one after 2 seconds none.
    co_await Until([] { return Time::SinceSceneLoad() >= letterFallSeconds; });
    Service<IPopupsService>()->OpenPopup(
        Make<TosPopupConfig>(answer.Callback(), isNew, WebPages::TermsOfService(), WebPages::Privacy()));
    AnalyticsModule().Publish(UIAnalyticsModel{.ScreenName = "terms_of_service",
        .ScreenType = UIScreenType::Popup,
        .ScreenCategory = "login",
        .InteractionType = UIInteractionType::Load,
        .InteractionObject = "screen",
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = "terms_of_service_consent",
        .FlowOrder = 1,
        .ScreenContent = context});

    bool isAccepted = co_await answer;
    Service<GameLoaderService>()->ShowTOS.Set(false);
    step.reset();
    if (isAccepted) {
        RememberAcceptance();
        AnalyticsModule().Publish(TermsOfServiceConsentEvent(context));
        // Nobody waits for this request, and a failure is only logged. If the server later reports
        // the terms as not accepted, the popup opens again.
        Service<INetworkRequestService>()->SendNetworkRequest(Api::AcceptTerms(), [](Ref<Response> response) {
            if (response->Error) {
                Log::Error("TermsOfService: Accept request failed", {{"error", response->Error->ToString()}});
            }
        });
    }
    finished(isAccepted);
}

}
