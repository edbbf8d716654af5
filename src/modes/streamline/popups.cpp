/*
 * Opens the popups through which a player chooses between the modern and the streamline game, and
 * reports what is shown and clicked in them. SelectModePopupContent is the centre: its PopupMode
 * decides the preselected game, the confirmation that follows and the analytics flow. The
 * confirmations are separate prompts whose buttons act on the choice popup through a weak
 * reference, and the mode is changed by the game mode service. Closing the choice without a change
 * calls the dismiss callback, which for late users opens the hint that they can swap at any time.
 */
#include "modes/streamline/popups.h"

#include "app/games/api/question_popups.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "modes/api/streamline_service.h"
#include "modes/streamline/register.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using namespace StreamlineUtils;
using enum PopupMode;
using enum GameButtonColor;

namespace {

// ---- Analytics ----

// A screen in one of the analytics flows. The steps that lead through a flow are numbered from 1. All other
// events have the order 0.
struct Screen {
    const char* category;
    const char* flow;
    const char* name;
    const char* entity = "streamline_mode";

    // A null button means that the screen was shown, any other value that the button was clicked.
    // The flow is named only for numbered steps: order 2 sends it, order 0 leaves it out, and so a
    // screen without a flow must use order 0.
    void Publish(const char* button, int order = 0) const {
        ScreenInteractionEvent event;
        event.InteractionCategory = category;
        event.ScreenName = name;
        event.EntityName = entity;
        event.InteractionType = button ? "CLICK" : "IMPRESSION";
        event.ButtonName = button;
        event.FlowOrder = order;
        if (order) event.FlowIdentifier = flow;
        Service<IDataEventService>()->Publish(event);
    }
    void PublishShown(int order = 0) const { Publish(nullptr, order); }
    void PublishClosed() const { Publish("close"); }
};

// The numbers of the steps are spread over the code and must stay in sequence. Settings: entry 1,
// choice shown 2, warning shown 3, switch 4. Late users: welcome shown 1, accepted 2, choice shown
// 3, streamline chosen 4. New users: choice shown 1, streamline chosen 2, warning shown 3,
// confirmed 4.
constexpr const char* SwapFlow = "streamline_change_flow";
constexpr const char* LateFlow = "streamline_init_flow";
constexpr const char* NewFlow = "streamline_init_flow_no_vaudry";
// Columns: category, flow, name.
constexpr Screen OptionsScreen{SwapFlow, "streamline_mode_flow", "streamline_mode_options"};
constexpr Screen SwapChoiceScreen{SwapFlow, "streamline_mode_flow", "streamline_mode_settings"};
constexpr Screen SwapWarningScreen{SwapFlow, "streamline_mode_flow", "streamline_mode_warning"};
constexpr Screen LateWelcomeScreen{LateFlow, LateFlow, "streamline_welcome_vaudry"};
constexpr Screen LateChoiceScreen{LateFlow, LateFlow, "streamline_init_settings"};
// "steamline" is misspelt, but the collector knows the screen by this name.
constexpr Screen SwapAnytimeScreen{LateFlow, LateFlow, "steamline_swap_anytime"};
constexpr Screen NewChoiceScreen{NewFlow, NewFlow, "streamline_init_settings"};
constexpr Screen NewWarningScreen{NewFlow, NewFlow, "streamline_confirm"};
constexpr Screen KillSwitchScreen{"streamline_over", /*flow=*/nullptr, "streamline_over"};
// The null entity replaces the default "streamline_mode", so this screen is reported without one.
constexpr Screen MatchWarningScreen{
    "streamline_game_modern", /*flow=*/nullptr, "streamline_game_modern", /*entity=*/nullptr};

struct DefaultGameExperienceDataEvent : AnalyticsEvent {
    Value::Map Spec;
    Text GetAnalyticsEventName() const override { return "default_experience"; }
    int GetPriority() const override { return 0; }
    Value::Map ToEventSpec() const override { return Spec; }
};

// ---- Prompts ----

void OpenPopup(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

// The bundle's path follows from the name: "SwitchModeSwapAnytimePopup" gives
// "popups/streamline/switchmodeswapanytimepopup.ab". Whoever renames a prompt must rename its
// bundle as well.
Ref<GenericPromptPopup::Config> MakePrompt(
    const Text& name, Action<> onShown, Action<> onCancel, std::vector<GameButtonConfig> buttons) {
    auto config = Make<GenericPromptPopup::Config>(name, Concat("popups/streamline/", ToLower(name), ".ab"));
    config->OnConfigProcessed = std::move(onShown);
    config->OnCancel = std::move(onCancel);
    config->Buttons = std::move(buttons);
    return config;
}

// The pending key is deleted when the popup is closed, not when it opens. If the app ends while
// the popup is open, the welcome therefore stays due. `onClosed` learns whether the button was
// used.
void ShowWelcome(WelcomeModePopup::WelcomeStates state, const Action<bool>& onClosed) {
    auto makeCloseAction = [onClosed](bool byButton) {
        return [onClosed, byButton] {
            PlayerPrefsProxy::DeleteKey(PendingWelcomeKey);
            onClosed(byButton);
        };
    };
    auto config = Make<WelcomeModePopup::Config>(state);
    config->OnCancel = makeCloseAction(/*byButton=*/false);
    config->Buttons = {{"STREAMLINE_WELCOME_BUTTON"_text, makeCloseAction(/*byButton=*/true), Orange}};
    OpenPopup(config);
}

// Has no buttons, so closing is the only click that it reports.
void OpenSwitchModeSwapAnytimePopup() {
    OpenPopup(MakePrompt(
        "SwitchModeSwapAnytimePopup", [] { SwapAnytimeScreen.PublishShown(); },
        [] { SwapAnytimeScreen.PublishClosed(); }, {}));
}

// ---- The choice ----

class SelectModePopupContent final : public PopupContent {
public:
    enum class SelectedMode : int32_t { NONE, MODERN, STREAMLINE };

    struct Config : PopupConfig {
        const PopupMode Mode;
        // Called when the player leaves without changing the mode. It may be null.
        const Action<> OnDismissWithoutChange;

        Config(PopupMode mode, Action<> onDismiss)
            : PopupConfig("SelectModePopupContent", "popups/streamline/selectmodepopup.ab"),
              Mode(mode),
              OnDismissWithoutChange(std::move(onDismiss)) {}
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _swappingModes, _hasChangedMode, _currentMode, _selectedMode,
            _onModernModeTouch, _onStreamlineModeTouch);
        PopupContent::Fields(binder);
    }
    PopupMode Mode() const { return ConfigAs<Config>().Mode; }

    // Sets up the choice for its PopupMode and reports the screen with the number that it has in
    // that flow.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // True for players who already have a game and may swap it. It is also passed to
        // SetUserGameMode and decides whether Cancel reports the click.
        _swappingModes.Set(Mode() == SETTINGS_SWAP || Mode() == LATE_VAUDRY_USER);
        disableCloseFromBlackout = !_swappingModes;
        // Must be set before SelectMode, which compares the selection with it.
        _currentMode.Set(
            _streamline->IsGameStreamlineMode() ? SelectedMode::STREAMLINE : SelectedMode::MODERN);
        if (Mode() == NEW_USER) {
            SelectMode(SelectedMode::NONE);
        } else if (Mode() == SETTINGS_SWAP) {
            // Settings start with the present mode, so accepting without touching anything counts
            // as no change.
            SelectMode(_currentMode.Value());
        } else {
            // Late users find streamline already selected. If they play the modern game, accepting
            // at once is a change.
            SelectMode(SelectedMode::STREAMLINE);
        }
        if (Mode() == SETTINGS_SWAP) {
            SwapChoiceScreen.PublishShown(2);
        } else if (Mode() == LATE_VAUDRY_USER) {
            LateChoiceScreen.PublishShown(3);
        } else {
            NewChoiceScreen.PublishShown(1);
        }
    }
    void SelectMode(SelectedMode mode) {
        _selectedMode.Set(mode);
        _hasChangedMode.Set(mode != _currentMode);
    }

    // The order of the checks matters. An unchanged choice closes the popup, a change to modern is
    // made without confirmation, and only a change to streamline depends on the PopupMode: new
    // users and settings get a confirmation first, late users don't.
    void Accept() override {
        if (!_hasChangedMode) return CloseWithoutChange(true);
        if (_selectedMode == SelectedMode::MODERN) return ChangeMode(StreamlineGameMode::Modern);
        if (Mode() == NEW_USER) return OpenStartConfirmation();
        if (Mode() == SETTINGS_SWAP) return OpenSwapConfirmation();
        LateChoiceScreen.Publish("streamline_swap_classic", 4);
        ChangeMode(StreamlineGameMode::Streamline);
    }
    // Reports the close only in the two swapping modes, each under its own screen.
    void Cancel() override {
        if (_swappingModes) {
            const Screen& screen = Mode() == SETTINGS_SWAP ? SwapChoiceScreen : LateChoiceScreen;
            screen.PublishClosed();
        }
        CloseWithoutChange(false);
    }
    // The player keeps the present experience.
    void CloseWithoutChange(bool accepted) {
        // The callback runs before the popup closes, whether the player accepted the present mode
        // or cancelled.
        if (auto& onDismiss = ConfigAs<Config>().OnDismissWithoutChange) onDismiss();
        if (accepted) {
            PopupContent::Accept();
        } else {
            PopupContent::Cancel();
        }
    }
    void ChangeMode(StreamlineGameMode mode) {
        // The popup stays open until the service calls back, and may be gone by then, hence the
        // weak reference. The base class's Accept is called on purpose: the override would
        // evaluate the choice again instead of closing.
        _streamline->SetUserGameMode(mode, _swappingModes, [self = Weak(this)] {
            if (self) self->PopupContent::Accept();
        });
    }

    // Creates the action for a button of a confirmation popup. It reports the click, and then calls `then`
    // with this popup.
    Action<> MakeButtonAction(const Screen& screen, const char* button, int order = 0,
        void (*then)(SelectModePopupContent&) = nullptr) {
        // Holds the screen by reference, so only screens that live as long as the program, like
        // the constants above, may be passed. The click is reported even if the choice popup no
        // longer exists, but `then` needs it. With a null button the action reports an impression,
        // so it also serves as onShown.
        return [self = Weak(this), &screen, button, order, then] {
            screen.Publish(button, order);
            if (self && then) then(*self);
        };
    }
    // Static, because `then` is a plain function pointer and can't carry a captured popup.
    static void ChangeToStreamline(SelectModePopupContent& popup) {
        popup.ChangeMode(StreamlineGameMode::Streamline);
    }

    // Going back or closing only reports the click. The choice popup isn't closed by it, so the
    // player can select again, and only the confirmation changes the mode.
    void OpenStartConfirmation() {
        NewChoiceScreen.Publish("streamline_swap_classic", 2);
        OpenPopup(MakePrompt("SelectModeConfirmationPopup",
            MakeButtonAction(NewWarningScreen, /*button=*/nullptr, /*order=*/3),
            MakeButtonAction(NewWarningScreen, "close"),
            {
                {"STREAMLINE_SELECTYOURMODE_BUTTON_GOBACK"_text,
                    MakeButtonAction(NewWarningScreen, "streamline_go_back"), Blue},
                {"GENERAL_YES"_text,
                    MakeButtonAction(NewWarningScreen, "streamline_confirm", 4, ChangeToStreamline), Orange},
            }));
    }
    // Here every exit ends the choice as well. Closing the warning cancels it, the button to stay
    // accepts the present mode, and the switch changes it. The two exits without a change have
    // order 0, as they leave the flow.
    void OpenSwapConfirmation() {
        OpenPopup(MakePrompt("SwitchModeConfirmationPopup",
            MakeButtonAction(SwapWarningScreen, /*button=*/nullptr, /*order=*/3),
            MakeButtonAction(SwapWarningScreen, "close", /*order=*/0,
                [](auto& popup) { popup.CloseWithoutChange(/*accepted=*/false); }),
            {
                {"GAME_MODE_SWITCH"_text,
                    MakeButtonAction(
                        SwapWarningScreen, "streamline_flow_switch_warning", 4, ChangeToStreamline),
                    Blue},
                {"GAME_MODE_STAY_MODERN"_text,
                    MakeButtonAction(SwapWarningScreen, "streamline_flow_stay_warning", /*order=*/0,
                        [](auto& popup) { popup.CloseWithoutChange(/*accepted=*/true); }),
                    Orange},
            }));
    }

    Observable<bool> _swappingModes, _hasChangedMode;
    Observable<SelectedMode> _currentMode, _selectedMode;
    Observable<Action<>> _onModernModeTouch{[this] { SelectMode(SelectedMode::MODERN); }};
    Observable<Action<>> _onStreamlineModeTouch{[this] { SelectMode(SelectedMode::STREAMLINE); }};
    Service<IStreamlineGameModeService> _streamline;
};

// Gives a screen a flag with the present mode and keeps it current while the screen exists.
class IsStreamlineGameModeBinder final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isStreamline); }
    void OnStarted() override {
        auto update = [this] {
            _isStreamline.Set(Service<IStreamlineGameModeService>()->IsGameStreamlineMode());
        };
        // The event reports only later changes, so the first value is fetched separately below.
        // Subscribing first leaves no gap between the two.
        _modeChanges =
            DomainEvents::RegisterDomainEventHandler<StreamlineModeSetEvent>([update](auto&) { update(); });
        update();
    }

    Observable<bool> _isStreamline;
    Connection _modeChanges;
};

}

void StreamlineUtils::OpenSelectModePopup(PopupMode mode, Action<> onDismissWithoutChange) {
    OpenPopup(Make<SelectModePopupContent::Config>(mode, std::move(onDismissWithoutChange)));
}

void StreamlineUtils::TryShowWelcomePopup(Action<> onClose) {
    using enum WelcomeModePopup::WelcomeStates;
    // Without a pending welcome nothing opens and `onClose` is never called, so a caller must not
    // wait for it.
    if (!PlayerPrefsProxy::HasKey(PendingWelcomeKey)) return;
    // The swap has already happened, so the present mode tells its direction: a player now in
    // streamline came from modern.
    ShowWelcome(
        Service<IStreamlineGameModeService>()->IsGameStreamlineMode() ? MODERN_TO_CLASSIC : CLASSIC_TO_MODERN,
        [onClose](bool) { onClose(); });
}

void StreamlineUtils::ShowKillswitchPopup(Action<> callback) {
    // Closing by the button and closing otherwise are reported differently, but both continue with
    // the callback.
    ShowWelcome(WelcomeModePopup::WelcomeStates::KILLSWITCH, [callback](bool byButton) {
        KillSwitchScreen.Publish(byButton ? "streamline_continue" : "close");
        callback();
    });
}

void StreamlineUtils::OpenStartMatchConflictPopup(Answer<bool> accepted) {
    // Two actions need the same answer, so it is moved into a shared object. Declining also covers
    // closing the popup, so the caller gets false in that case.
    auto answer = Make<Answer<bool>>(std::move(accepted));
    auto decline = [answer] {
        (*answer)(false);
        MatchWarningScreen.PublishClosed();
    };
    auto accept = [answer] {
        (*answer)(true);
        MatchWarningScreen.Publish("start_game_streamline");
    };
    OpenPopup(MakePrompt("StartWithStreamlineWarningPopup", [] { MatchWarningScreen.PublishShown(); },
        std::move(decline), {{"STREAMLINE_PLAY_CLASSIC"_text, std::move(accept), Green}}));
}

void StreamlineUtils::PublishSettingsEntry() {
    // This is step 1 of the settings flow. The choice popup continues it with step 2.
    OptionsScreen.Publish("streamline_flow_entry", 1);
}
void StreamlineUtils::PublishKillSwitchShown() {
    KillSwitchScreen.PublishShown();
}

// Reduces both game modes to "streamline" or "modern", so a change between two modes of the same
// kind is sent with equal names.
void StreamlineUtils::PublishExperienceChange(GameMode previous, GameMode current, const char* source) {
    auto name = [](GameMode mode) {
        return GameModeExtensions::IsStreamline(mode) ? "streamline" : "modern";
    };
    DefaultGameExperienceDataEvent event;
    event.Spec = {{"current_experience", name(current)}, {"previous_experience", name(previous)},
        {"source_of_change", source}};
    Service<IDataEventService>()->Publish(event);
}

// Prepares popups that the rule service knows by name. The registered names differ from those of
// the prompts, and nothing is opened here.
static void RegisterStreamlinePopupsForRules() {
    // Both ways to decline, closing and the button, lead to the hint about swapping. They differ
    // only in the reported button.
    auto decline = [](const char* button) {
        return [button] {
            LateWelcomeScreen.Publish(button);
            OpenSwitchModeSwapAnytimePopup();
        };
    };
    auto openChoice = [] {
        LateWelcomeScreen.Publish("streamline_welcome_swap_classic", 2);
        // The hint is also the dismiss callback, so a late user sees it after leaving the choice
        // without a change.
        OpenSelectModePopup(LATE_VAUDRY_USER, OpenSwitchModeSwapAnytimePopup);
    };
    Service<IDynamicContentRuleService> rules;
    rules->RegisterGamePopup("StreamlineWelcomeFromVaudryPopup",
        MakePrompt("WelcomeFromVaudryPopup", [] { LateWelcomeScreen.PublishShown(1); }, decline("close"),
            {
                {"STREAMLINE_NO_THANKS"_text, decline("streamline_welcome_no_thanks")},
                {"STREAMLINE_SHOW_ME"_text, openChoice, Green},
            }));

    auto welcome = Make<GenericPromptPopup::Config>(
        "FTUE_WelcomeToLexaroPopupStreamline", "ftue/welcometolexaro/shared.ab");
    welcome->OnCancel = [] {};
    welcome->Buttons = {{"STREAMLINE_WELCOME_BUTTON"_text, nullptr, Green}};
    rules->RegisterGamePopup("WelcomeToLexaroStreamlinePopup", welcome);
}

static void RegisterStreamline() {
    // Both classes are hidden in the unnamed namespace, so other files can't register them. A new
    // part of this kind must be added to this list.
    REGISTER_PARTS(SelectModePopupContent, IsStreamlineGameModeBinder);
}

const Feature StreamlineFeature{
    .parts = RegisterStreamline,
    .services = RegisterStreamlineService,
    .popups = RegisterStreamlinePopupsForRules,
    .start = {{StartStage::CONFIGURED, Initialize<IStreamlineGameModeService>}},
};

}
