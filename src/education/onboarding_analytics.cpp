/*
 * Turns the steps of a new player into analytics reports. A UI report is built in two layers: a
 * Describe function fills in the interaction and its place in a flow, then an At function names
 * the screen, and the Track method publishes the result. Popup flows have fixed orders, whereas
 * the taps that lead to a Facebook connection share a counter in the controller. The assignment of
 * a variant is an event of its own and skips both layers.
 */
#include "education/onboarding_analytics.h"

#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

namespace {

using namespace UIInteractionType;

constexpr const char* StartGamesFlow = "start_multi_games_popup";
constexpr const char* NotificationsFlow = "enable_notifications";

// is_new_user is fixed to true because LexaroOnboardingService::ChooseVariant() reports an
// assignment just for new users. A caller that reports other players would have to change that.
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

// Of the screen fields, this sets just the content and an empty section. An At function has to
// fill in the others before the report is published.
UIAnalyticsModel DescribeInteraction(
    std::string_view interaction, Text object, Text flow, int flowOrder, Text content = "") {
    UIAnalyticsModel report;
    report.InteractionType = interaction;
    report.InteractionObject = std::move(object);
    report.InteractionObjectCategory = UIInteractionObjectCategory::Display;
    report.FlowName = std::move(flow);
    report.FlowOrder = flowOrder;
    report.ScreenContent = std::move(content);
    report.ScreenSection = "";
    return report;
}

// A popup's flow has two steps: the popup is shown, and the player taps one of its buttons.
UIAnalyticsModel DescribePopup(Text flow, Text content = "") {
    return DescribeInteraction(Load, "screen", std::move(flow), /*flowOrder=*/1, std::move(content));
}
UIAnalyticsModel DescribeAnswer(Text button, Text flow, Text content = "") {
    return DescribeInteraction(Tap, std::move(button), std::move(flow), /*flowOrder=*/2, std::move(content));
}

// IScreenContextService doesn't know these screens, so the functions name the screen and the one before it.
UIAnalyticsModel AtSignInGate(UIAnalyticsModel report) {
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

// The other screens are known. A popup on them replaces some of their names by its own.
UIAnalyticsModel AtCurrentScreen(UIAnalyticsModel report) {
    Service<IScreenContextService>()->FillInScreens(report);
    return report;
}
// The current screen has to be filled in first, as it could otherwise replace the popup's own
// values. ScreenName stays as the service gave it.
UIAnalyticsModel AtStartGamesPopup(UIAnalyticsModel report) {
    report = AtCurrentScreen(std::move(report));
    report.ScreenId = StartGamesFlow;
    report.ScreenType = UIScreenType::Popup;
    return report;
}
// Replaces both names, but leaves the screen type to the service, unlike AtStartGamesPopup().
UIAnalyticsModel AtInvitation(UIAnalyticsModel report) {
    report = AtCurrentScreen(std::move(report));
    report.ScreenId = report.ScreenName = "notification_popup";
    return report;
}

}

using Controller = OnboardingAnalyticsController;

// Increments before use, so the first tap has order 1 and the next one 2, whichever screen they
// come from. Each call uses up a number, so there must be exactly one call per tap.
UIAnalyticsModel Controller::DescribeNextConnectTap(Text object, Text content) {
    return DescribeInteraction(
        Tap, std::move(object), "facebook_connect", ++_facebookConnectFlowOrder, std::move(content));
}

void Controller::TrackAbtestAssignment(int userId, int caseNumber) {
    _analytics.Publish(OnboardingAbTestCaseEvent(userId, caseNumber));
}

void Controller::TrackAuthGateFacebookFriendsClick() {
    _analytics.Publish(AtSignInGate(DescribeNextConnectTap("play_with_friends")));
}
// A tap at the gate and then one in the confirmation have orders 1 and 2 in the same flow; the
// screen tells them apart.
void Controller::TrackAuthGateFacebookFriendsClickFromConfirmationPopup() {
    _analytics.Publish(AtConfirmation(DescribeNextConnectTap("play_with_friends")));
}
void Controller::TrackAuthGateFacebookGuestClick() {
    _analytics.Publish(AtSignInGate(DescribeNextConnectTap("play_as_guest")));
}
void Controller::TrackAuthGateFacebookGuestClickFromConfirmationPopup() {
    _analytics.Publish(AtConfirmation(DescribeNextConnectTap("play_as_guest")));
}
// Closing and accepting are reported under the names of the gate's two buttons, so a choice has
// the same name on each of these screens.
void Controller::TrackFacebookPopupClose() {
    _analytics.Publish(AtCurrentScreen(DescribeNextConnectTap("play_as_guest")));
}
void Controller::TrackFacebookPopupAccept() {
    _analytics.Publish(AtCurrentScreen(DescribeNextConnectTap("play_with_friends")));
}

static Text StartButton(int gameCount) {
    return Concat("start_", gameCount, "_games");
}

void Controller::TrackStartGamesPopup() {
    _analytics.Publish(AtStartGamesPopup(DescribePopup(StartGamesFlow)));
}
void Controller::TrackStartGamesPopupWithFacebook() {
    _analytics.Publish(AtStartGamesPopup(DescribePopup(StartGamesFlow, "facebook_connect")));
}
// The answers keep the screen names that the service gives; the report that the popup is shown
// puts StartGamesFlow into ScreenId. The flow name ties the two together.
void Controller::TrackStartGamesPopupClose() {
    _analytics.Publish(AtCurrentScreen(DescribeAnswer("close", StartGamesFlow)));
}
void Controller::TrackStartGamesPopupLater() {
    _analytics.Publish(AtCurrentScreen(DescribeAnswer("later_button", StartGamesFlow)));
}
void Controller::TrackStartGamesPopupWithFacebookClose() {
    _analytics.Publish(AtCurrentScreen(DescribeAnswer("close", StartGamesFlow, "facebook_connect")));
}
// Three games give the object "start_3_games". The content holds the positions here, while the
// variant with Facebook puts its own name there and reports no positions.
void Controller::TrackStartGamesPopupAccept(int count, const Text& positions) {
    _analytics.Publish(AtCurrentScreen(DescribeAnswer(StartButton(count), StartGamesFlow, positions)));
}
void Controller::TrackStartGamesPopupWithFacebookAccept(int count) {
    _analytics.Publish(
        AtCurrentScreen(DescribeAnswer(StartButton(count), StartGamesFlow, "facebook_connect")));
}
// Belongs to the connect flow, not to StartGamesFlow: after two earlier connect taps, this one has
// order 3.
void Controller::TrackStartGamesPopupWithFacebookConnect() {
    _analytics.Publish(
        AtCurrentScreen(DescribeNextConnectTap("facebook_connect_button", "facebook_connect")));
}

// The game's own invitation and the system's question share NotificationsFlow, and each has its
// own steps 1 and 2. ScreenId tells them apart: notification_popup for the first,
// native_notification_popup for the second.
void Controller::TrackDontMissATurnPopup() {
    _analytics.Publish(AtInvitation(DescribePopup(NotificationsFlow)));
}
void Controller::TrackDontMissATurnPopupClose() {
    _analytics.Publish(AtInvitation(DescribeAnswer("close", NotificationsFlow)));
}
void Controller::TrackDontMissATurnPopupAccept() {
    _analytics.Publish(AtInvitation(DescribeAnswer("enable_notifications", NotificationsFlow)));
}
void Controller::TrackNotificationsPopup() {
    _analytics.Publish(AtSystemsQuestion(DescribePopup(NotificationsFlow)));
}
void Controller::TrackNotificationsPopupClose() {
    _analytics.Publish(AtSystemsQuestion(DescribeAnswer("not_allow", NotificationsFlow)));
}
void Controller::TrackNotificationsPopupAccept() {
    _analytics.Publish(AtSystemsQuestion(DescribeAnswer("allow", NotificationsFlow)));
}

}
