// What new players may see first: the sign-in gate, the button that starts the first match, and three pages
// about the game.
#include "app/lobby/tooltips/visible_rects.h"
#include "app/startup/api/game_loader_service.h"
#include "app/startup/api/identity_providers.h"
#include "app/startup/api/records/settings.h"
#include "app/startup/api/web_pages.h"
#include "base/culture.h"
#include "education/api/fte_flow_event.h"
#include "education/api/ftue_service.h"
#include "education/api/ftue_step.h"
#include "education/api/records/settings.h"
#include "education/api/triggers.h"
#include "education/onboarding_service.h"
#include "education/tutorial/step_views.h"
#include "education/welcome/gdpr_service.h"
#include "education/welcome/register.h"
#include "education/welcome/terms_of_service.h"
#include "engine/canvas.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/api/account_service.h"
#include "social/api/contacts.h"
#include "social/api/facebook_connect_event.h"
#include "social/api/login_flow_event.h"

namespace Lexaro {

namespace {

// Both the gate's tutorial steps and the flow events of the welcome popup are reported under this
// number.
constexpr int FTUE_ID = 102;

// A press passes TryPressButton, may connect an account, and ends in Outro, which tells the loader
// that the gate is done. A failed sign-in doesn't hold the player back: it is reported, and then
// the player goes on as a guest.
class FtueAuthGateVM final : public ObservableBehaviour {
    using Analytics = IOnboardingAnalyticsController;

public:
    static void Describe(PartFields&) {}

private:
    // A missing value counts as true. Outro stores false, so events published before it still
    // belong to the first login.
    static constexpr const char* FirstLoginKey = "IsFirstLogin";
    // The value stored here is how often the confirmation has been shown. The limit comes from
    // Settings::FacebookConfirmMaxShow().
    static constexpr const char* FACEBOOK_CONFIRM_MAX_SHOW_KEY = "FACEBOOK_CONFIRM_MAX_SHOW";

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showFacebookButton, _showSIWAButton, _showOfflineError, _blockButtons,
            _isConfirmationPopupOpen, _hasConsented, _gdprNotice, _facebookConnect, _siwaConnect,
            _continueAsGuest);
    }

    void OnCreated() override {
        // This is asked once, when the gate appears. LoginGuest uses the answer, too, to decide
        // whether a confirmation makes sense.
        _showFacebookButton.Set(Service<IFacebookService>()->IsAvailable());
        _showSIWAButton.Set(
            Settings::AuthGateSignInOptionsEnabled() && Service<AppleSigninService>()->IsServiceAvailable());
        ShowGdprNotice();
        // Step 0 records that the gate appeared. Outro completes step 1 with the way that was
        // chosen.
        CompleteTutorialStep(0, "AUTH_GATE", "AUTH_GATE_IMPRESSION");
    }
    void ShowGdprNotice() {
        Service<GdprService> gdpr;
        // If the terms of service are switched on, the notice isn't needed, even for players who
        // haven't consented yet.
        _hasConsented.Set(Service<ITermsOfServiceService>()->IsEnabled() || gdpr->HasConsented());
        if (_hasConsented) return;
        // The localized text is a pattern with two places, filled in this order: the link to the
        // terms, then the link to the privacy page.
        _gdprNotice.Set(Format("GDPR_TOAST_LINK"_text.Localize(),
            WebPages::InLanguage(WebPages::TermsOfService()), WebPages::InLanguage(WebPages::Privacy())));
        gdpr->SendGdprShown();
        gdpr->SendGdprConsent();
    }

    // If the player's Facebook account belongs to another account of this game, the gate stays while the
    // player chooses one of the two. To switch to the other one, the client restarts.
    void LoginFacebook() {
        if (!TryPressButton(LoginType::Facebook, LoginFlowEvent::LOCATION_INITIAL_SCREEN)) return;
        // The click is tracked before the network is checked, so attempts without a connection
        // count as well.
        TrackClick(&Analytics::TrackAuthGateFacebookFriendsClick,
            &Analytics::TrackAuthGateFacebookFriendsClickFromConfirmationPopup);
        // The flag is set anew by each press, so a second try with a connection clears the
        // message. The buttons aren't blocked on the way out, which makes that try possible.
        _showOfflineError.Set(!NetworkHealthHelper::IsInternetReachable());
        if (_showOfflineError) return;
        _account->ConnectFacebook(
            [self = Weak(this)](bool success) {
                // The answer may come after the gate has gone, so the callbacks hold it only
                // weakly.
                if (!self) return;
                self->_analytics.Publish(FacebookConnectEvent(self->_account->UserId(),
                    FacebookConnectEvent::FTUEConnectPrompt, InteractionType::IMPRESSION, success));
                self->ReportLoginResult(LoginType::Facebook, success);
                if (success) {
                    self->Outro("ON_FACEBOOK_SELECT");
                } else {
                    // This path reports two results: the failure for Facebook, then a success for
                    // the guest.
                    self->ContinueAsGuest();
                }
            },
            [self = Weak(this)] {
                // The buttons are blocked without Outro, so the loader isn't told that the gate is
                // complete.
                if (self) self->_blockButtons.Set(true);
            });
    }

    void SiwaButtonPressed() {
        // Nothing has to be connected here, so only the guest result is reported, without a press
        // of this button.
        if (_account->IsSignInWithAppleAttached()) return ContinueAsGuest();
        if (!TryPressButton(LoginType::Siwa, LoginFlowEvent::LOCATION_INITIAL_SCREEN)) return;
        _account->ConnectSignInWithApple([self = Weak(this)](bool success) {
            if (!self) return;
            self->ReportLoginResult(LoginType::Siwa, success);
            // Success and failure both go on this way. The tutorial step therefore reads
            // ON_GUEST_SELECT even after a successful connection.
            self->ContinueAsGuest();
        });
    }

    // If there is another way to sign in, the player has to confirm this choice the first few times.
    void LoginGuest() {
        if (!TryPressButton(LoginType::Guest, LoginFlowEvent::LOCATION_CONFIRMATION_POPUP)) return;
        // This must come before the confirmation opens below. Otherwise the first click would be
        // tracked as one from the confirmation.
        TrackClick(&Analytics::TrackAuthGateFacebookGuestClick,
            &Analytics::TrackAuthGateFacebookGuestClickFromConfirmationPopup);
        int timesShown = PlayerPrefsProxy::GetInt(FACEBOOK_CONFIRM_MAX_SHOW_KEY);
        // A press while the confirmation is open is the answer to it. With a limit of 2, the
        // confirmation opens at the counts 0 and 1, and at 2 the first press is enough.
        if (!_showFacebookButton || _isConfirmationPopupOpen ||
            timesShown >= Settings::FacebookConfirmMaxShow()) {
            return ContinueAsGuest();
        }
        // The showing is counted when the confirmation opens, so it is used up even if the player
        // never answers.
        PlayerPrefsProxy::PutInt(FACEBOOK_CONFIRM_MAX_SHOW_KEY, timesShown + 1);
        _isConfirmationPopupOpen.Set(true);
    }

    void ContinueAsGuest() {
        ReportLoginResult(LoginType::Guest, true);
        Outro("ON_GUEST_SELECT");
    }
    // Callers report their login result first, because this changes the first-login flag that
    // those events contain. The buttons are blocked before anything else, so that no second choice
    // can start.
    void Outro(const char* step) {
        _blockButtons.Set(true);
        CompleteTutorialStep(1, "AUTH_GATE_RESOLUTION", step);
        PlayerPrefsProxy::PutBool(FirstLoginKey, false);
        Service<GameLoaderService>()->CompleteAuthGate();
    }

    // Returns false if the buttons are blocked, because the player has already chosen.
    bool TryPressButton(LoginType type, const char* location) {
        if (_blockButtons) return false;
        // The location is kept for the result, which may be reported long after the press.
        _authLocation = location;
        ReportLoginFlow(type, LoginFlowEvent::ACTION_PRESS_BUTTON);
        return true;
    }
    void ReportLoginResult(LoginType type, bool success) {
        ReportLoginFlow(type, success ? LoginFlowEvent::ACTION_SUCCESFUL : LoginFlowEvent::ACTION_FAILED);
    }
    void ReportLoginFlow(LoginType type, const char* action) {
        _analytics.Publish(LoginFlowEvent(type, action, PlayerPrefsProxy::GetBool(FirstLoginKey, true),
            _isConfirmationPopupOpen, _authLocation));
    }
    // Takes two member functions of the analytics controller and calls the one that fits the
    // screen, but only while the onboarding turns are being played.
    void TrackClick(void (Analytics::*atGate)(), void (Analytics::*atConfirmation)()) {
        Service<ILexaroOnboardingService> onboarding;
        if (onboarding->IsPlayingOnboardingTurns()) {
            const auto track = _isConfirmationPopupOpen ? atConfirmation : atGate;
            (*onboarding->AnalyticsController().*track)();
        }
    }
    static void CompleteTutorialStep(int number, const Text& trigger, const Text& name) {
        Service<IFtueService> tutorials;
        // A step is completed once. A gate that appears again, for instance after a teardown, adds
        // nothing for a step that is already complete.
        if (tutorials->IsComplete(trigger, "AUTH_GATE")) return;
        tutorials->CompleteStep(FtueSequences::AUTH_GATE, trigger, number, name, FTUE_ID);
    }

    Observable<bool> _showFacebookButton, _showSIWAButton, _showOfflineError, _blockButtons,
        _isConfirmationPopupOpen;
    // Starts as true, so that the notice isn't called for before ShowGdprNotice has decided.
    Observable<bool> _hasConsented{true};
    Observable<Text> _gdprNotice;
    Observable<Action<>> _facebookConnect{{this, &FtueAuthGateVM::LoginFacebook}};
    Observable<Action<>> _siwaConnect{{this, &FtueAuthGateVM::SiwaButtonPressed}};
    Observable<Action<>> _continueAsGuest{{this, &FtueAuthGateVM::LoginGuest}};
    // This default serves results that no press came before, as when an Apple sign-in is already
    // attached.
    Text _authLocation = LoginFlowEvent::LOCATION_INITIAL_SCREEN;
    Service<IAccountService> _account;
    AnalyticsModule _analytics;
};

// The button below the greeting in the first match, which begins the first turn. It disappears with the
// greeting.
class OnboardingPlayButtonVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isGreeted, _play); }
    void OnCreated() override {
        _tutorialSteps = DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([this](auto& event) {
            // The event may come without a step, so the pointer is tested before its type is read.
            if (event.FtueStep && event.FtueStep->StepType == FtueStepType::BLOCKING_TILE_MOVE) {
                node->Destroy();
            }
        });
    }
    // The place is computed again on each tick, so the button follows the greeting if that moves
    // or changes its size.
    void OnTick() override {
        if (!Service<ITriggerService>()->FtueRunning()) return node->Destroy();
        // The greeting may appear later than the button, so the search is repeated until it
        // succeeds. The weak reference becomes empty when the greeting is destroyed, and the
        // search starts again.
        if (!_greeting) _greeting = SearchPaths("Ftue_VM|FullScreen");
        // A fully transparent greeting isn't on the screen yet, so the button waits for it.
        if (!_greeting || _greeting->Get<CanvasGroup>()->alpha == 0) return;
        constexpr float gap = 28;
        // The rectangle is converted to the space of the button's parent, because the position set
        // below is relative to that parent.
        const auto greeting = RectSeenFrom(*_greeting, *node->Parent());
        // With the greeting's lower edge at 300 and a button 80 high, y becomes 300 - 28 - 40 =
        // 232. For a pivot in the middle, the button's upper edge is then at 272, which leaves the
        // gap of 28.
        Rect()->anchoredPosition = Vec2{greeting.Center().x, greeting.y - gap - Rect()->Size().y / 2};
        // This comes after the position, so that the button isn't announced while it is still in
        // its old place.
        _isGreeted.Set(true);
    }

    Observable<bool> _isGreeted;
    // The button stays until the greeting has gone, so that it can be pressed again if the first press was
    // too early.
    Observable<Action<>> _play{[] { Service<ITriggerService>()->FtueNextStep(); }};
    Connection _tutorialSteps;
    Weak<Node> _greeting;
};

// Three pages about the game. The main button shows the next page, and closes the popup on the last one.
class FtueWelcomeToLexaroPopup final : public DynamicGamePopupContent {
    static constexpr int PageCount = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _slideIndex);
        DynamicGamePopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        // The start time must be set before the first page is shown, because ShowPage already
        // reports the seconds since then.
        _startViewTime = Clock::Instance()->ServerTime();
        ShowPage(0);
    }
    void Accept() override {
        // The pages count from 0, so 0 and 1 lead on, and only at 2 does the popup accept.
        if (_slideIndex + 1 < PageCount) return ShowPage(_slideIndex + 1);
        DynamicGamePopupContent::Accept();
        Instrument(PageCount, "ViewComplete", true);
    }
    void Cancel() override {
        DynamicGamePopupContent::Cancel();
        // Closing the popup on the last page counts as complete, since all pages have been seen by
        // then. The step number 3 follows the page numbers 0 to 2.
        Instrument(PageCount, "ViewCancel", _slideIndex == PageCount - 1);
    }
    // Accepting and cancelling both raise the same trigger, and only after the popup's outro, so
    // whatever it starts doesn't overlap with the closing popup.
    void OnOutroAfterAcceptComplete() override {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::ExitWelcomeFtue, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
    void OnOutroAfterCancelComplete() override { OnOutroAfterAcceptComplete(); }

    void ShowPage(int page) {
        _slideIndex.Set(page);
        // The step counts from 0 but its name from 1: the first page is step 0, ViewPanel_1.
        Instrument(page, Concat("ViewPanel_", page + 1), false);
    }
    void Instrument(int step, const Text& stepName, bool complete) {
        // The time runs from the opening of the popup, not from the last page. Fractions are cut
        // off, so 7.9 seconds are reported as 7.
        auto seconds = int64_t((Clock::Instance()->ServerTime() - _startViewTime).TotalSeconds());
        analyticsModule.Publish(FteFlowEvent(FTUE_ID, "FtueWelcomePopup", step, stepName, seconds, complete));
    }

    Observable<int> _slideIndex;
    DateTime _startViewTime;
};

}

static void RegisterWelcome() {
    REGISTER_PARTS(FtueAuthGateVM, FtueWelcomeToLexaroPopup, OnboardingPlayButtonVM);
}

static void NameWelcomePopups() {
    // The rule service knows the popup by a name without the prefix FTUE_, which the popup's own
    // name in the config has.
    Service<IDynamicContentRuleService>()->RegisterGamePopup("WelcomeToLexaroPopup",
        Make<DynamicGamePopupConfig>("FTUE_WelcomeToLexaroPopup", "ftue/welcometolexaro/shared.ab"));
}

static void RegisterWelcomeServices() {
    CommonServiceFactory::Register<ILexaroOnboardingService, LexaroOnboardingService>();
    // The setting is passed as a function, not as its current value, so it can be read when the
    // feature is asked for.
    RegisterFeatureService<ITermsOfServiceService, TermsOfServiceService>(FeatureName::TERMS_OF_SERVICE,
        {.IsOn = Settings::TermsOfServiceFeatureEnabled,
            .Name = "terms-of-service",
            .Lock = FeatureLocks::NONE,
            .InStreamline = true});
}

// The terms are initialized at the user stage and the onboarding only at the late one.
const Feature WelcomeFeature{
    .parts = RegisterWelcome,
    .services = RegisterWelcomeServices,
    .popups = NameWelcomePopups,
    .start = {{StartStage::USER, Initialize<FeatureName::TERMS_OF_SERVICE>},
        {StartStage::LATE, Initialize<ILexaroOnboardingService>}},
};

}
