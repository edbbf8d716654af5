// The popup in which the player chooses whether new games are regular or express ones.
#include "app/games/register.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {
namespace {

// Every event of this popup carries the same category and screen name. A null button or previous
// screen means that there is none to report, as with the impression, which has no button.
void ReportInteraction(InteractionType type, Text button, Text previousScreen = nullptr) {
    ScreenInteractionEvent event;
    event.InteractionType = EnumName(type);
    event.InteractionCategory = "default_game_mode";
    event.ScreenName = "default_game_mode_selection_popup";
    event.PreviousScreenName = std::move(previousScreen);
    event.ButtonName = std::move(button);
    Service<IDataEventService>()->Publish(event);
}

class SelectGameModeExpressPopupContent final : public PopupContent {
    void OnIntroComplete() override {
        PopupContent::OnIntroComplete();
        Service<ITriggerService>()->CheckTrigger(FtueSequences::EXPRESS_POPUP);
        ReportInteraction(InteractionType::IMPRESSION, nullptr, "lobby");
    }
    // Runs however the popup is closed, so each closing is reported as a click on the close
    // button.
    void OnClose() override {
        PopupContent::OnClose();
        ReportInteraction(InteractionType::CLICK, "close");
    }
};

// The button of a game mode. It shows whether this mode is the player's default.
class GameModeLexaroDefaultVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isDefault, _onPressed); }
    // Subscribes first and then shows the present state, so the button is right from the start and
    // follows later changes of the profile.
    void OnStarted() override {
        _changes = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
            [this](auto&) { ShowWhetherDefault(); });
        ShowWhetherDefault();
    }

    // A derived class has to set this before OnStarted, which compares it with the default mode of
    // the profile. GameModeLexaroExpressVM does so in its constructor.
    GameMode _gameMode = GameMode::MODERN;

private:
    void ShowWhetherDefault() { _isDefault.Set(_profile->Self()->DefaultGameMode == _gameMode); }
    // Doesn't touch _isDefault. The button changes when a LexaroProfileEvent arrives, and so does
    // the button of the other mode, which has to lose its mark.
    void OnPress() {
        _profile->ChangeDefaultGameMode(_gameMode, false);
        ReportInteraction(InteractionType::CLICK,
            GameModeExtensions::NeedsExpressKey(_gameMode) ? "express_game_mode" : "regular_game_mode");
    }

    Observable<bool> _isDefault;
    Observable<Action<>> _onPressed{{this, &GameModeLexaroDefaultVM::OnPress}};
    Service<ILexaroProfileService> _profile;
    Connection _changes;
};

// The button of express games. It also shows the board size, the turns and the event that apply now.
class GameModeLexaroExpressVM final : public GameModeLexaroDefaultVM {
public:
    GameModeLexaroExpressVM() { _gameMode = GameMode::EXPRESS; }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isLoading, _gameTurns, _tooltipParamsBoard, _burstTagEnabled, _burstBoardName,
            _endDate, _onTimerFinished);
        GameModeLexaroDefaultVM::Fields(binder);
    }
    void OnStarted() override {
        GameModeLexaroDefaultVM::OnStarted();
        // Without force here; only a timer that has run out asks for fresh data.
        RefreshExpressData(false);
    }
    void RefreshExpressData(bool force) {
        _isLoading.Set(true);
        // The answer may come after the button is gone, hence the weak reference.
        _express->GetCurrentEvent(
            [self = Weak(this)](Ref<LexaroExpressEventDto> event) {
                if (self) self->OnCurrentReceived(event);
            },
            force);
    }
    // The event may be null when none is running. Board size and turns come from the service and
    // are shown in either case.
    void OnCurrentReceived(const Ref<LexaroExpressEventDto>& event) {
        const Text size = Concat(_express->CurrentBoardSize());
        _isLoading.Set(false);
        _gameTurns.Set(_express->CurrentTurns());
        // The tooltip text takes two parameters, and both get the same size: 11 gives 11 and 11.
        _tooltipParamsBoard.Set({size, size});
        _burstTagEnabled.Set(event && event->BurstTagVisible);
        // Without an event there is no end date, so nothing is left to count down to.
        _endDate.Set(event ? std::optional(event->EndDate) : std::nullopt);
        // The flag can only be set if there is an event, so the lines below may use it without
        // another check.
        if (!_burstTagEnabled) return;
        _burstBoardName.Set(LocalizableString{event->BurstTag, event->Name}.Localize());
        // Reached only when the tag is visible; an event without a visible tag isn't recorded as
        // seen.
        _express->SetLastEventSeen(event->Id);
    }

    Observable<bool> _isLoading, _burstTagEnabled;
    Observable<int> _gameTurns;
    Observable<std::vector<Text>> _tooltipParamsBoard;
    Observable<Text> _burstBoardName;
    Observable<std::optional<DateTime>> _endDate;
    // When the countdown ends, the event at hand is out of date, so the data is requested again
    // with force.
    Observable<Action<>> _onTimerFinished{[this] { RefreshExpressData(true); }};
    Service<ILexaroExpressService> _express;
};

}

void RegisterExpressPopup() {
    REGISTER_PARTS(SelectGameModeExpressPopupContent, GameModeLexaroDefaultVM, GameModeLexaroExpressVM);
}

}
