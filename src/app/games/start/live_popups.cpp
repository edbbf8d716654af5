/*
 * Shows two popups about live matches: a general one, whose texts, timer and button actions come
 * from its config, and one that leads the player into a given game. In the general popup, buttons,
 * timer expiry, session changes and removal all compete for one closing flag, and the first of
 * them decides which action runs. The other popup reports loading, accepting and cancelling to
 * analytics, and navigates to the game after it has been accepted.
 */
#include "app/games/api/live_popups.h"

#include "app/games/register.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/player_model.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {
namespace {

// The text keys of a popup's two buttons.
struct ButtonTexts {
    const char *acceptKey = "ERROR_MESSAGING:OK", *rejectKey = "START_GAMES_LATER";
};
// A single key in the braces replaces the accept text only. OPPONENT_BUSY, for example, gives
// LIVEPVP_INVITE and keeps START_GAMES_LATER for the reject button, and types without a case keep
// both defaults.
ButtonTexts ButtonTextsOf(LivePVPInfoType type) {
    using enum LivePVPInfoType;
    switch (type) {
        case LEAVING_CONFIRMATION:
        case STOP_LIVE_CONFIRMATION: return {"LIVEPVP_STAY", "LIVEPVP_LEAVE"};
        case OPPONENT_BUSY:
        case OPPONENT_OFFLINE:
        case OPPONENT_OFFLINE_FROM_TOAST_INVITE: return {"LIVEPVP_INVITE"};
        case OPPONENT_REMATCH:
        case RECEIVE_INVITE_WHILE_IN_GAME: return {"LIVEPVP_PLAY"};
        default: return {};
    }
}

class LivePVPGenericInfoPopup final : public PopupContent {
public:
    void ProcessConfig() override {
        auto& config = Config();
        // WAIT_BEFORE_LEAVING blocks closing by the blackout whatever the config says, and the
        // cancel button is hidden along with it.
        disableCloseFromBlackout =
            config.InfoType == LivePVPInfoType::WAIT_BEFORE_LEAVING || config.DisableCloseFromBlackout;
        isCancelButtonVisible = !disableCloseFromBlackout;
        _template.Set(config.InfoType);
        _description.Set({"LIVEPVP_INFO:" + EnumName(config.InfoType), ""});
        _descriptionParam.Set(config.Opponent ? config.Opponent->DisplayName() : "");
        _opponentRef.Set(config.Opponent);
        _hasOpponent.Set(config.Opponent != nullptr);
        _canReject.Set(bool(config.RejectButtonAction));
        _acceptText.Set({ButtonTextsOf(config.InfoType).acceptKey, ""});
        _rejectText.Set({ButtonTextsOf(config.InfoType).rejectKey, ""});
        _endTime.Set(config.Timer ? config.Timer->ExpireTime() : std::nullopt);
        // A true value implies that the config has a timer, and OnTick relies on this when it
        // dereferences the timer.
        _hasTimer.Set(_endTime.Value().has_value());
        // Any status change closes the popup as a cancel, whatever the new status is.
        _statusChanges = Service<ILivePVPService>()->OnSessionStatusChanged.Connect([this] { Cancel(); });
        PopupContent::ProcessConfig();
        // Both players have invited each other, and their live match has begun while this popup was loading.
        if (config.InfoType == LivePVPInfoType::RECEIVE_INVITE_WHILE_IN_GAME &&
            Service<ILivePVPService>()->IsConnected()) {
            Cancel();
        }
    }
    void Accept() override { TryClose(Config().AcceptButtonAction, true); }
    void Cancel() override { TryClose(Config().CloseButtonAction, false); }
    // If the popup is removed without an answer, that counts as closing it.
    void Settle() override {
        const auto closeAction = Config().CloseButtonAction;
        // If a button, the timer or a session change has closed the popup before, its action was
        // chosen there, and the close action must not follow it.
        const bool wasClosing = std::exchange(_isClosing, true);
        if (!wasClosing && closeAction) closeAction();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _template, _description, _descriptionParam, _opponentRef, _hasOpponent,
            _endTime, _hasTimer, _canReject, _onReject, _acceptText, _rejectText);
        PopupContent::Fields(binder);
    }
    void OnTick() override {
        if (_hasTimer && Config().Timer->HasExpired()) Cancel();
    }
    LivePVPGenericInfoPopupConfig& Config() const { return ConfigAs<LivePVPGenericInfoPopupConfig>(); }
    void TryClose(Action<> action, bool accepted) {
        // The first caller wins, and nothing resets the flag. If the timer runs out just after a
        // tap on accept, the late Cancel returns here and the close action doesn't run.
        if (std::exchange(_isClosing, true)) return;
        if (accepted) {
            PopupContent::Accept();
        } else {
            PopupContent::Cancel();
        }
        // The action runs after the popup has been told to close. It is a copy held by this call,
        // so it needs neither the popup nor its config any more.
        if (action) action();
    }

    bool _isClosing = false;
    Observable<LivePVPInfoType> _template;
    Observable<LocalizableString> _description, _acceptText, _rejectText;
    Observable<Text> _descriptionParam;
    Observable<Ref<LexaroPlayerModel>> _opponentRef;
    Observable<std::optional<DateTime>> _endTime;
    Observable<bool> _hasOpponent, _hasTimer, _canReject;
    // Rejecting closes the popup the way Cancel does, but runs the reject action in place of the
    // close action.
    Observable<Action<>> _onReject{[this] { TryClose(Config().RejectButtonAction, false); }};
    Connection _statusChanges;
};

class LivePVPOnlinePopup final : public PopupContent {
public:
    void ProcessConfig() override {
        // The config must hold both an opponent and a game, as the lines below dereference them
        // unchecked.
        auto& config = ConfigAs<LivePVPOnlinePopupConfig>();
        _playerModel.Set(config.Opponent);
        _playerName.Set(config.Opponent->DisplayName());
        _isNewGame.Set(config.GameDetailDto->Status == GameStatus::Requested);
        // A game without a language of its own shows the opponent's primary language.
        _gameLocale.Set(config.GameDetailDto->GameLocale().value_or(config.Opponent->PrimaryLanguage));
        _live->PublishSysUIAnalytics(LivePVPUIAnalytics::ONLINE_NOW_POPUP_LOADED);
        PopupContent::ProcessConfig();
    }
    void Accept() override {
        // The game is copied out before the popup closes, so the navigation afterwards doesn't
        // depend on the config.
        auto game = ConfigAs<LivePVPOnlinePopupConfig>().GameDetailDto;
        _live->PublishSysUIAnalytics(LivePVPUIAnalytics::ONLINE_NOW_POPUP_ACCEPT);
        PopupContent::Accept();
        Service<INavigationService>()->NavigateToGame(game);
    }
    void Cancel() override {
        _live->PublishSysUIAnalytics(LivePVPUIAnalytics::ONLINE_NOW_POPUP_CANCEL);
        PopupContent::Cancel();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerModel, _playerName, _isNewGame, _gameLocale);
        PopupContent::Fields(binder);
    }

    Observable<Ref<LexaroPlayerModel>> _playerModel;
    Observable<Text> _playerName;
    Observable<bool> _isNewGame;
    Observable<GameLocale> _gameLocale;
    Service<ILivePVPService> _live;
};

}

// Both classes sit in an unnamed namespace, so other files can't name them and depend on this
// registration. A popup added above belongs in the list too.
void RegisterLivePopups() {
    REGISTER_PARTS(LivePVPGenericInfoPopup, LivePVPOnlinePopup);
}

}
