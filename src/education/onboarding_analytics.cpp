#include "education/onboarding_analytics.h"

#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

namespace {

using namespace UIInteractionType;

constexpr const char* StartGames = "start_multi_games_popup";
constexpr const char* EnableNotifications = "enable_notifications";

struct OnboardingAbTestCaseEvent : AnalyticsEvent {
    int UserId, VariantId;

    OnboardingAbTestCaseEvent(int userId, int variantId) : UserId(userId), VariantId(variantId) {}
    Text GetAnalyticsEventName() const override { return "client_abtest_assignment"; }
    int GetPriority() const override { return PRIORITY_HIGH; }
    Value::Map ToEventSpec() const override {
        return {
            {"user_id", UserId}, {"test_id", "onboarding"}, {"variant_id", VariantId}, {"is_new_user", true}};
    }
};

UIAnalyticsModel Report(std::string_view interaction, Text object, Text flow, int order, Text content = "") {
    UIAnalyticsModel report;
    report.InteractionType = interaction;
    report.InteractionObject = std::move(object);
    report.InteractionObjectCategory = UIInteractionObjectCategory::Display;
    report.FlowName = std::move(flow);
    report.FlowOrder = order;
    report.ScreenContent = std::move(content);
    report.ScreenSection = "";
    return report;
}

// IScreenContextService doesn't know these screens, so the functions name the screen and the one before it.
UIAnalyticsModel AtGate(UIAnalyticsModel report) {
    report.ScreenId = report.ScreenName = "facebook_connect_initial_screen";
    report.ScreenType = UIScreenType::Screen;
    report.ScreenCategory = "facebook";
    report.ScreenSubcategory = "connection";
    report.PreviousScreenId = report.PreviousScreenName = "loading_screen";
    report.PreviousScreenCategory = "loading";
    return report;
}
UIAnalyticsModel AtConfirmation(UIAnalyticsModel report) {
    report.ScreenId = report.ScreenName = "facebook_connect_popup";
    report.ScreenType = UIScreenType::Popup;
    report.ScreenCategory = "facebook";
    report.ScreenSubcategory = "connection";
    report.PreviousScreenId = report.PreviousScreenName = "facebook_connect_initial_screen";
    report.PreviousScreenCategory = "facebook";
    return report;
}
UIAnalyticsModel AtSystemsQuestion(UIAnalyticsModel report) {
    report.ScreenId = report.ScreenName = "native_notification_popup";
    report.ScreenType = UIScreenType::Popup;
    report.ScreenCategory = "notifications";
    report.ScreenSubcategory = "settings";
    report.PreviousScreenId = report.PreviousScreenName = "loading_screen";
    report.PreviousScreenCategory = "loading";
    return report;
}

// Fills in the player's current screen. A popup on it can replace the id, the name and the type by its own.
UIAnalyticsModel Here(UIAnalyticsModel report, const char* id = nullptr, const char* name = nullptr,
    std::string_view type = {}) {
    Service<IScreenContextService>()->FillInScreens(report);
    if (id) report.ScreenId = id;
    if (name) report.ScreenName = name;
    if (!type.empty()) report.ScreenType = type;
    return report;
}

}

using Controller = OnboardingAnalyticsController;

UIAnalyticsModel Controller::Next(Text object, Text content) {
    return Report(
        Tap, std::move(object), "facebook_connect", ++_facebookConnectFlowOrder, std::move(content));
}

void Controller::TrackAbtestAssignment(int userId, int caseNumber) {
    _analytics.Publish(OnboardingAbTestCaseEvent(userId, caseNumber));
}

void Controller::TrackAuthGateFacebookFriendsClick() {
    _analytics.Publish(AtGate(Next("play_with_friends")));
}
void Controller::TrackAuthGateFacebookFriendsClickFromConfirmationPopup() {
    _analytics.Publish(AtConfirmation(Next("play_with_friends")));
}
void Controller::TrackAuthGateFacebookGuestClick() {
    _analytics.Publish(AtGate(Next("play_as_guest")));
}
void Controller::TrackAuthGateFacebookGuestClickFromConfirmationPopup() {
    _analytics.Publish(AtConfirmation(Next("play_as_guest")));
}
void Controller::TrackFacebookPopupClose() {
    _analytics.Publish(Here(Next("play_as_guest")));
}
void Controller::TrackFacebookPopupAccept() {
    _analytics.Publish(Here(Next("play_with_friends")));
}

void Controller::TrackStartGamesPopup() {
    _analytics.Publish(Here(Report(Load, "screen", StartGames, 1), StartGames, nullptr, UIScreenType::Popup));
}
void Controller::TrackStartGamesPopupWithFacebook() {
    _analytics.Publish(Here(
        Report(Load, "screen", StartGames, 1, "facebook_connect"), StartGames, nullptr, UIScreenType::Popup));
}
void Controller::TrackStartGamesPopupClose() {
    _analytics.Publish(Here(Report(Tap, "close", StartGames, 2)));
}
void Controller::TrackStartGamesPopupLater() {
    _analytics.Publish(Here(Report(Tap, "later_button", StartGames, 2)));
}
void Controller::TrackStartGamesPopupWithFacebookClose() {
    _analytics.Publish(Here(Report(Tap, "close", StartGames, 2, "facebook_connect")));
}
void Controller::TrackStartGamesPopupAccept(int count, const Text& positions) {
    _analytics.Publish(Here(Report(Tap, Concat("start_", count, "_games"), StartGames, 2, positions)));
}
void Controller::TrackStartGamesPopupWithFacebookAccept(int count) {
    _analytics.Publish(
        Here(Report(Tap, Concat("start_", count, "_games"), StartGames, 2, "facebook_connect")));
}
void Controller::TrackStartGamesPopupWithFacebookConnect() {
    _analytics.Publish(Here(Next("facebook_connect_button", "facebook_connect")));
}

static UIAnalyticsModel AtInvitation(UIAnalyticsModel report) {
    return Here(std::move(report), "notification_popup", "notification_popup");
}

void Controller::TrackDontMissATurnPopup() {
    _analytics.Publish(AtInvitation(Report(Load, "screen", EnableNotifications, 1)));
}
void Controller::TrackDontMissATurnPopupClose() {
    _analytics.Publish(AtInvitation(Report(Tap, "close", EnableNotifications, 2)));
}
void Controller::TrackDontMissATurnPopupAccept() {
    _analytics.Publish(AtInvitation(Report(Tap, "enable_notifications", EnableNotifications, 2)));
}
void Controller::TrackNotificationsPopup() {
    _analytics.Publish(AtSystemsQuestion(Report(Load, "screen", EnableNotifications, 1)));
}
void Controller::TrackNotificationsPopupClose() {
    _analytics.Publish(AtSystemsQuestion(Report(Tap, "not_allow", EnableNotifications, 2)));
}
void Controller::TrackNotificationsPopupAccept() {
    _analytics.Publish(AtSystemsQuestion(Report(Tap, "allow", EnableNotifications, 2)));
}

}
