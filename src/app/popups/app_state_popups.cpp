/*
 * Supplies the popups about the app as a whole: quitting, updating, rating the game and a welcome
 * in slides. Whether a clock is running decides both the quit text and the answer of
 * MayRunOutOfTime, so the two rest on the same checks. The popup contents share a pattern: Fields
 * binds observables, ProcessConfig fills them from the config, and button handlers do their work
 * before they call the inherited Accept. In the rating popups, a button press is reported as a
 * conversion event before the review or the help article is requested.
 */
#include "app/popups/api/app_state_popups.h"

#include "engine/parts.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/blitz_clocks.h"
#include "platform/foundation/clock.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

static bool IsTimedMatchRunning() {
    Service<IBlitzService> blitz;
    // Either condition is enough: a fast clock that is running, or a list with at least one game
    // whose clock is running.
    return blitz->IsFastClockRunning() || !blitz->GamesWithRunningClock().empty();
}

static bool IsArenaRoundRunning() {
    // The time is read once, so that all rooms are compared with the same moment. A round that
    // expires exactly now no longer counts as running.
    const auto now = Clock::Instance()->ServerTime();
    return std::ranges::any_of(
        Service<ILexaroArenaService>()->GetRooms(), [now](auto& room) { return room->RoundExpiresOn > now; });
}

bool MayRunOutOfTime() {
    return IsTimedMatchRunning() || IsArenaRoundRunning();
}

static LocalizableString QuitMessage() {
    // The order decides when both checks hold: a timed match wins over an arena round. The plain
    // text is the fallback when neither is running.
    if (IsTimedMatchRunning()) return "QUIT_APP_TIME"_text;
    if (IsArenaRoundRunning()) return "QUIT_APP_CLOCK"_text;
    return "QUIT_APP_TEXT"_text;
}

// The message is chosen when the config is constructed. A config that is made early and opened
// later would still show the text for the earlier state of the clocks.
QuitAppPopupContent::Config::Config()
    : PopupConfig("QuitAppPopupContent", "globals/prefabs.ab"), Message(QuitMessage()) {}

void QuitAppPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _message);
    PopupContent::Fields(binder);
}

void QuitAppPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    _message.Set(ConfigAs<Config>().Message);
}

void QuitAppPopupContent::OnOutroAfterAcceptComplete() {
    Log::Warn("Player quit the game through the QuitAppPopup");
    Main::Quit();
}

void UpdateAvailablePopupContent::Accept() {
    Service<INavigationService>()->Navigate(NavigationViews::APP_STORE_PAGE);
    DynamicGamePopupContent::Accept();
}

// ---- Rating the game ----

static constexpr const char* AnalyticsName = "rate_us";

RateUsAndroidPopupContent::Config::Config(const Text& popupId)
    : DynamicGamePopupConfig("RateUsAndroidPopupContent", "popups/rateus.ab") {
    // This one popup id uses another asset and template within the same bundle. With any other id,
    // _templateId keeps its initial value.
    if (popupId == "RateUsAndroidPopupDynamic") {
        assetName = "RateUsPopupContent";
        _templateId = "RateUsPopup";
    }
    PopupContentAnalyticsModel->ScreenId = PopupContentAnalyticsModel->ScreenName = AnalyticsName;
}

void RateUsAndroidPopupContent::Config::FillDynamicEvent(DynamicContentEvent& event) const {
    DynamicGamePopupConfig::FillDynamicEvent(event);
    // ComponentId copies FeatureId as it stands after the base class has filled the event, so this
    // line must stay below that call.
    event.ComponentId = event.FeatureId;
    event.ComponentName = AnalyticsName;
    event.TemplateId = _templateId;
}

void RateUsAndroidPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _body, _rateUs, _rateUsText, _isRateUsIconActive, _leaveFeedback, _leaveFeedbackText);
    DynamicGamePopupContent::Fields(binder);
}

void RateUsAndroidPopupContent::ProcessConfig() {
    DynamicGamePopupContent::ProcessConfig();
    auto model = ConfigAs<Config>().DynamicGamePopupModel.As<RateUsPopupModel>();
    // Without a rating model the popup keeps what the base class has set up, and none of the texts
    // below are replaced.
    if (!model) return;
    isCancelButtonVisible = model->EnableCloseButton;
    _isRateUsIconActive.Set(model->EnableAcceptButtonStar);
    // The server sends either keys or plain texts.
    const auto toLocalizable = [](const Text& text) { return LocalizableString{text, text}; };
    // The title is handed over as finished text, so it is localized here. The other texts are
    // passed on as LocalizableString, with the server's text as both key and default.
    PopupSkeleton->SetTitle(toLocalizable(model->HeaderCopy).Localize());
    _body.Set(toLocalizable(model->BodyCopy));
    _rateUsText.Set(toLocalizable(model->AcceptButtonCopy));
    _leaveFeedbackText.Set(toLocalizable(model->DismissButtonCopy));
}

void RateUsAndroidPopupContent::ReportConversion(const char* button) const {
    auto event = ConfigAs<Config>().GetDynamicEvent<DynamicConversionEvent>();
    // Set after the event has been obtained, so that it names the button that was pressed,
    // whatever name the config gave.
    event.ComponentName = button;
    DomainEvents::Raise(event);
}

void RateUsAndroidPopupContent::RateUs() {
    ReportConversion("button_cta_rate_us");
    Corvane::SdkService<Corvane::CoreApi>()->RequestAppReview();
    Accept();
}

void RateUsAndroidPopupContent::LeaveFeedback() {
    ReportConversion("button_cta_leave_feedback");
    Service<INavigationService>()->OpenFaqArticle(
        CustomerSupportButtonModel::HELPSHIFT_FEEDBACK_AND_QUESTIONS_ARTICLE_ID);
    Accept();
}

RateUsInterstitial::RateUsInterstitial() {
    Title = "RATE_US_IOS_TITLE"_text;
    Message = "RATE_US_IOS_MESSAGE"_text;
    AcceptButton = "RATE_US_IOS_ACCEPT"_text;
    CancelButton = "RATE_US_IOS_CANCEL"_text;
}

void RateUsInterstitial::OnClickHandler(bool accepted) {
    // Analytics knows the question and its buttons by these numbers.
    constexpr int questionId = 262, acceptButtonId = 500, declineButtonId = 1;
    NativePopupDialog::OnClickHandler(accepted);
    DynamicConversionEvent event;
    event.FeatureId = questionId;
    // Both answers are reported with the same FeatureId and differ in ComponentId and
    // ComponentName: accepting gives 500, declining gives 1.
    event.ComponentId = accepted ? acceptButtonId : declineButtonId;
    event.ComponentName = accepted ? "button_cta_rate_us" : "button_close_decline";
    DomainEvents::Raise(event);
    if (accepted) Corvane::SdkService<Corvane::CoreApi>()->RequestAppReview();
}

// ---- Welcome ----

void WelcomeToLexaroVaudryPopupContent::Describe(PartFields& f) {
    DynamicGamePopupContent::Describe(f);
    PART_FIELDS(f, WelcomeToLexaroVaudryPopupContent, _slides);
}

void WelcomeToLexaroVaudryPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, SlideIndex);
    DynamicGamePopupContent::Fields(binder);
}

void WelcomeToLexaroVaudryPopupContent::Accept() {
    // With _slides at 3, accepting moves the index from 0 to 1 and from 1 to 2. At 2 the test 3 <
    // 3 fails, so the next press accepts the popup. With one slide or none, the first press does
    // so.
    if (SlideIndex + 1 < _slides) {
        SlideIndex.Set(SlideIndex + 1);
    } else {
        DynamicGamePopupContent::Accept();
    }
}

}
