/*
 * Answers questions about the tracking permission with log entries and passes the explanatory
 * popup's events on as analytics reports. An opened popup gives the first report of a flow. The
 * player's answer gives the second, then a log entry if the player agreed, and last a stored flag.
 * Two console commands use the same code by hand: one logs the current status, the other takes the
 * path of a granted request.
 */
#include "sdk/ads/ad_tracking_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/core/native_info.h"

namespace Corvane {
ENUM_NAMES(NativeInfo::IDFAPermissionStatus, NotDetermined, Restricted, Denied, Authorized, Invalid)
}

namespace Harbix {

using Corvane::NativeInfo;
using Status = NativeInfo::IDFAPermissionStatus;

AdTrackingService::AdTrackingService() {
    _commands += GameConsole::AddCallback(
        "idfa-status",
        [this] {
            LogInfo()
                .WithDimension("command", "idfa-status")
                .WithDimension("message", Concat("IDFA status: ", EnumName(NativeInfo::IDFAStatus())))
                .Message("Console_Output");
        },
        "Tells whether the device lets programs follow the player");
    _commands += GameConsole::AddCallback(
        "idfa-prompt-native-popup", [this] { TryPromptNativeTrackingAuthorization("first_startup", true); },
        "Asks the device to let this program follow the player");
}

// NotDetermined, Denied and Authorized all yield true, so this tells whether the status rules a
// request out, not whether the player has yet to answer.
bool AdTrackingService::CanRequestIDFAAuthorization() const {
    const Status status = NativeInfo::IDFAStatus();
    return status != Status::Restricted && status != Status::Invalid;
}

// Calls done before it returns, so the caller's next step must be ready to run by then.
void AdTrackingService::TryPromptForIDFA(Answer<> done) {
    LogInfo()
        .WithDimension("idfa_permission_status", NativeInfo::IDFAStatus())
        .WithDimension("ADS_IDFA_ACCEPTED", true)
        .WithDimension("ADS_IDFA_AUTHORIZATION_ENABLED", CanRequestIDFAAuthorization())
        .Message("IDFA status at startup");
    done();
}

// The second argument has no effect. Each call writes one log entry, whatever the current status
// is.
void AdTrackingService::TryPromptNativeTrackingAuthorization(const Text& context, bool) {
    LogInfo()
        .WithDimension("idfa_permission_status", NativeInfo::IDFAStatus())
        .WithDimension("previous_screen_name", context)
        .Message("Incorrect status for requesting native tracking authorization");
}

// ---- The popup that explains the permission ----

static void ReportPopup(
    IDFAPrimerPopupLaunchType type, std::string_view interaction, Text object, int order) {
    UIAnalyticsModel report;
    report.ScreenId = report.ScreenName = "idfa_primer_interstitial";
    report.ScreenType = UIScreenType::Screen;
    report.ScreenCategory = "idfa";
    // Each launch type other than START is reported as "dycon", so a new type would be counted
    // there, too.
    report.PreviousScreenName = type == IDFAPrimerPopupLaunchType::START ? "first_startup" : "dycon";
    report.InteractionType = interaction;
    report.InteractionObject = std::move(object);
    report.InteractionObjectCategory = UIInteractionObjectCategory::Display;
    report.FlowName = "idfa_primer_flow";
    report.FlowOrder = order;
    AnalyticsModule().Publish(report);
}

void AdTrackingService::IDFAPrimerPopupOpened(IDFAPrimerPopupLaunchType type) {
    ReportPopup(type, UIInteractionType::Load, "screen", /*order=*/1);
}

// Both answers set the flag, so it records that the popup was answered, not that the player
// agreed.
void AdTrackingService::OnAnswered(IDFAPrimerPopupLaunchType type, bool allowed) {
    ReportPopup(type, UIInteractionType::Tap, allowed ? "ok" : "refused", /*order=*/2);
    if (allowed) TryPromptNativeTrackingAuthorization("idfa_primer_interstitial", true);
    PlayerPrefsProxy::PutBool("IDFAPrimerPopupSeen", true);
}

}
