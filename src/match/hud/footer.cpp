/*
 * Derives what the footer's buttons, tray, chest and scholar show from the model, the board's
 * events and the live session. The model's setters raise a change, OnModelUpdate copies the model
 * into observables, and the smaller Show and Refresh methods work out values that depend on
 * several sources. Those methods also run when the board gets busy, the tray opens or the camera
 * zooms, so they read the current state afresh instead of relying on the caller. Presses go out
 * through _callbacks, except those that the footer handles itself, such as toggling the tray.
 */
#include "match/hud/footer.h"

#include "app/lobby/api/home_lobby_service.h"
#include "education/api/onboarding_service.h"
#include "engine/input.h"
#include "engine/parts.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/boosts/scholar.h"
#include "match/hud/end_of_turn_tray.h"
#include "match/board/api/board_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "match/summary/api/next_game_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using enum LexaroFooterTrayStates;

void LexaroFooterModel::SetLexaroTurnData(const Ref<LexaroTurnData>& turn, bool firstTurn) {
    // A missing turn counts as one without tiles: score 0, no celebration, and the button
    // shuffles. Tiles that don't form a valid play also score 0, but the button then offers to
    // recall them.
    auto status = turn ? turn->PlayWordStatus : PlayWordStatus::ERROR_NO_TILES;
    bool hasTiles = status != PlayWordStatus::PLAYED && status != PlayWordStatus::ERROR_NO_TILES;
    FirstTurn = firstTurn;
    SubmitAvailable = status == PlayWordStatus::VALID;
    TurnScore = SubmitAvailable ? turn->TurnScore : 0;
    CelebrationState = SubmitAvailable ? turn->CelebrationState : CELEBRATION_STATES::NONE;
    ShuffleRecallState = hasTiles ? ShuffleRecallState::RECALL : ShuffleRecallState::SHUFFLE;
    // Raised once, after all fields are set, so listeners don't see a mixture of old and new
    // values.
    RaiseChange();
}

void LexaroFooterModel::SetMultiplayerSubmitStatus(::Lexaro::CurrentPlayer current) {
    MultiplayerSubmitStatus = current;
    RaiseChange();
}

// ---- Setup ----

void LexaroFooterVM::Describe(PartFields& f) {
    PART_FIELDS(f, LexaroFooterVM, _frames);
}

void LexaroFooterVM::OnCreated() {
    // Makes an action that calls one of _callbacks, unless the button is disabled.
    auto callUnlessDisabled = [this](Action<> Callbacks::* callback,
                                  const Observable<bool>* disabled = nullptr) -> Action<> {
        // The callback is looked up at the press, through a member pointer, so callbacks may be
        // registered after this action is made. For the same reason, `disabled` is a pointer: the
        // action reads the flag's current value.
        return [this, callback, disabled] {
            if (_callbacks.*callback && !(disabled && *disabled)) (_callbacks.*callback)();
        };
    };
    _submitButton.Set({this, &LexaroFooterVM::OnSubmitPressed});
    _shuffleRecallButton.Set([this] { OnShuffleRecallPressed(false); });
    _shuffleRecallHoldButton.Set([this] { OnShuffleRecallPressed(true); });
    _hamburgerButton.Set([this, open = callUnlessDisabled(&Callbacks::onHamburger, &_disableHamburger)] {
        // A press while the button is disabled and the board is busy is remembered, and open()
        // then does nothing. In other states the press clears an older request, so the menu
        // doesn't open a second time later.
        _isMenuRequested = _disableHamburger && _isBoardBusy;
        open();
    });
    _gameLedgerButton.Set(callUnlessDisabled(&Callbacks::onGameLedger, &_disableGameLedger));
    // Passing has no flag of its own and is blocked together with the menu.
    _passButton.Set(callUnlessDisabled(&Callbacks::onPass, &_disableHamburger));
    _rematchButton.Set(callUnlessDisabled(&Callbacks::onRematchButton));
    _tileBagButton.Set([this, open = callUnlessDisabled(&Callbacks::onTileBagButton)] {
        SetTileBagEnabled();
        open();
    });
    _viewBoardButton.Set([this, back = callUnlessDisabled(&Callbacks::onViewBoardButton)] {
        back();
        _matchOverViewingBoard.Set(false);
    });
    _tournamentButton.Set([open = callUnlessDisabled(&Callbacks::onTournamentButton)] {
        // Ignored while two or more fingers touch the screen.
        if (Input::Touches().size() < 2) open();
    });
    _shareButton.Set({this, &LexaroFooterVM::OnSharePressed});
    // Once the chest has finished hiding, its object is switched off only if the scholar's button
    // is showing.
    _onHideDPCComplete.Set(
        [this] { _disableDPCObject.Set(_scholarVisibleState == TrayObjectsVisiblityState::VISIBLE); });
    _hideTray.Set([this] {
        if (Service<ITriggerService>()->FtueRunning()) return;  // the tap closes the tutorial's tip
        HideTrayTotally();
        HideBlackout();
    });
    SubscribeToEvents();
}

void LexaroFooterVM::SubscribeToEvents() {
    // While the tray is open, the submit button doesn't offer "More games".
    _connections += _gameTrayState.AddListener([this](auto) {
        // The tray's state can change while no model is bound, and ShowSubmitButton dereferences
        // the model.
        if (Model()) {
            ShowSubmitButton();
            RefreshScholarState();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<BoardBusyEvent>([this](auto& event) {
        // Stored first, because the calls below read it. The requested menu comes last, when the
        // footer already shows the new state.
        _isBoardBusy = event.IsBusy;
        if (Model()) ShowSubmitButton();
        ShowChest();
        RefreshScholarState();
        ShowTilesLeft();
        OpenRequestedMenu();
    });
    Service<ILivePVPService> live;
    _connections += live->OnSessionStatusChanged.Connect([this] { OnLiveSessionChanged(); });
    _connections += live->OnFeatureAvailabilityChanged.Connect(
        [this](bool available) { _livePVPFeatureEnabled.Set(available || _isMultiplayerGame); });
}

void LexaroFooterVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& model = *Model();
    _matchOverViewingBoard.Set(false);
    _canRematch.Set(false);
    // Clears what an earlier match may have left behind: a busy board, a zoomed camera or a menu
    // request would otherwise affect the new one.
    _submitDisabled = _isBoardBusy = _isCameraZoomedIn = _isMenuRequested = false;
    DisableFooterButtons(false);
    HideBlackout();
    _lexaroRulesType.Set(model.LexaroRulesType);
    _gameMode.Set(model.LexaroMode);
    _isMultiplayerGame.Set(model.IsMultiplayer);
    _isTournament.Set(model.IsTournament);
    _disableTileBag.Set(GameModeExtensions::IsRealTime(model.LexaroMode) ||
        GameModeExtensions::IsAdventures(model.LexaroMode));
    _showDailyPointChest.Set(LexaroRulesTypeExtensions::ShouldShowDailyPointChest(model.LexaroRulesType));
    _showHomeLobbyEOTT.Set(Service<IHomeLobbyService>()->IsEnabled());
    _onlineState.Start();
    Sharing.OnMatchStarted();
}

void LexaroFooterVM::Hydrate(Ref<LexaroScholarModel> scholar) {
    _scholar = std::move(scholar);
    // Listening moves to the new scholar. With null, an empty connection takes the place of the
    // old one, and the refresh below withdraws the advice.
    _scholarConnection = _scholar ? _scholar->OnChange([this] { RefreshScholarState(); }) : Connection();
    RefreshScholarState();
}

void LexaroFooterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& model = *Model();
    bool isOwnTurn = model.CurrentPlayer == CurrentPlayer::SELF;
    _lexaroFooterState.Set(isOwnTurn ? LexaroFooterStates::YOUR_TURN : LexaroFooterStates::OPPONENT_TURN);
    _firstTurn.Set(model.FirstTurn);
    _shuffleRecallState.Set(model.ShuffleRecallState);
    _duelsHintReady.Set(
        isOwnTurn && model.FirstTurn && model.LexaroRulesType == LexaroRulesType::TWO_PLAYER_TIMED);
    _lexaroHintReady.Set(isOwnTurn && LexaroRulesTypeExtensions::IsGameTypeTurnBased(model.LexaroRulesType));
    _livePVPFeatureEnabled.Set(Service<ILivePVPService>()->IsOfferedInGame() || model.IsMultiplayer);
    // A live match has no tray. Closing it here, before the calls below, lets them work with the
    // final tray state.
    if (IsLive() && GameTrayIsVisible()) HideTrayTotally();
    ShowSubmitButton();
    ShowChest();
    RefreshScholarState();
    ShowTilesLeft();
    Sharing.Update({model.LexaroRulesType, model.IsTournament, _matchOverViewingBoard});
}

void LexaroFooterVM::ShowSubmitButton() {
    using enum SubmitButtonTextState;
    auto& model = *Model();
    const bool isOpponentsTurn = model.CurrentPlayer == CurrentPlayer::OPPONENT;
    Service<ILivePVPService> live;
    const bool isOffered = !model.IsTileDragging && !_submitDisabled && !live->IsInvitePending();
    _submitAvailable.Set(isOffered && model.SubmitAvailable);
    if (_submitAvailable) {  // otherwise, the button fades out with the score that it had
        _turnScore.Set(model.TurnScore);
        _celebrationState.Set(model.CelebrationState);
    }
    // The button disappears only in a timed two-player game, in the opponent's turn, with nothing
    // to submit. In other games it stays, since it also serves to open the tray or to show that
    // the player is waiting.
    _visibleSubmitButton.Set(
        _submitAvailable || !isOpponentsTurn || model.LexaroRulesType != LexaroRulesType::TWO_PLAYER_TIMED);

    // Worked out anew at each call, so a lasting block has to go through SetSubmitDisabled, which
    // sets the flag read here. Dragging a tile isn't part of it: OnSubmitPressed checks that
    // itself.
    _disableSubmit.Set(
        _submitDisabled || (live->IsConnected() && isOpponentsTurn) || live->IsInvitePending());
    bool hasTray = !IsLive() && !_disableEOTT && !_isBoardBusy && !GameTrayIsVisible() &&
        LexaroRulesTypeExtensions::IsGameTypeTurnBased(model.LexaroRulesType);
    const bool isMultiplayer = model.LexaroRulesType == LexaroRulesType::MULTIPLAYER_TURNBASED;
    // In a turn-based multiplayer game, the label follows the player whose turn the board shows,
    // while the availability above still follows CurrentPlayer.
    const auto shownPlayer = isMultiplayer ? model.MultiplayerSubmitStatus : model.CurrentPlayer;
    const auto whileWaiting = hasTray ? MOREGAMES : WAITING;
    const auto* board = Service<ILexaroGameService>()->BoardModel();
    // The player still waits for an opponent's last word to be shown.
    const bool isOver = board && board->IsGameOver() && !board->OpponentTurnPending();
    // In the opponent's turn of a turn-based game, a closed tray gives MOREGAMES and an open one
    // WAITING. A busy board or a live match also gives WAITING. Once the game is over and no
    // opponent's turn is pending, the label is SUBMIT.
    _submitButtonTextState.Set(shownPlayer == CurrentPlayer::OPPONENT && !isOver ? whileWaiting : SUBMIT);
}

void LexaroFooterVM::ShowChest() {
    if (_isCameraZoomedIn || _isBoardBusy) {
        HideDPCChest();
    } else {
        ShowDPCChest();
    }
}

void LexaroFooterVM::ShowDPCChest() {
    // The object may have been switched off after the last hiding, so it is enabled again before
    // it is made visible.
    _disableDPCObject.Set(false);
    _dpcVisibleState.Set(TrayObjectsVisiblityState::VISIBLE);
}

// The scholar shows the best word that the player could have played in the last turn. The button for it is
// part of the tray. In a live match, which has no tray, it appears alone.
void LexaroFooterVM::RefreshScholarState() {
    auto boost = Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType::ScholarBoost);
    if (_scholarBoost.Value() != boost) _scholarBoost.Set(boost);
    _hasScholar.Set(boost != nullptr);
    // There is a last turn to judge only while the opponent is playing and the player has already
    // made a turn.
    const bool hasPlayed =
        Model() && Model()->CurrentPlayer == CurrentPlayer::OPPONENT && !Model()->FirstTurn;
    const bool hasAdvice = boost && boost->BoostState != BoostStates::DISABLED && _scholar &&
        _scholar->HasBetterMove && hasPlayed && !_isCameraZoomedIn &&
        !Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
    // The button takes the place of the tray's note. While the tray fades out, the note doesn't return.
    if (GameTrayIsVisible()) _trayHasAdvice.Set(hasAdvice);
    // hasAdvice is true only with both a boost and a scholar, so `_scholar` here and `boost` below
    // can be dereferenced after it. Keep it first in the condition.
    const bool isOffered = hasAdvice && !_scholar->IsVisible() && !_isBoardBusy;
    const bool isVisible = isOffered && (GameTrayIsVisible() || Service<ILivePVPService>()->IsConnected());
    _scholarVisibleState.Set(
        isVisible ? TrayObjectsVisiblityState::VISIBLE : TrayObjectsVisiblityState::CLOSING);
    _scholarHintReady.Set(isVisible && boost->BoostState != BoostStates::IN_USE);
}

void LexaroFooterVM::ShowTilesLeft() {
    auto game = Service<ILexaroGameService>()->Game();
    _tileBagAmount.Set(game ? game->TilesLeft() : 0);
    // Tiles can't be exchanged with an empty bag, so a player who finds no word needs a button to
    // pass. In a narrow window, it takes the place of the history button, because the panel of the
    // tile bag also shows the history.
    _offersPass.Set(game && game->TilesLeft() == 0 &&
        LexaroRulesTypeExtensions::CanPass(game->LexaroRulesType) && !_matchOverViewingBoard);
}

// ---- Buttons ----

void LexaroFooterVM::OnSubmitPressed() {
    if (!Model() || Model()->IsTileDragging || _disableSubmit) return;
    // Without a connection, a press that needs the server shows a message and submits nothing.
    if (!_onlineState.IsOnline && _onlineState.NeedsServer()) return _onMessageClick.Raise();
    // In the opponent's turn the button normally opens or closes the tray. If the tray is disabled
    // or the board is busy, the press goes to onSubmit even then.
    if (Model()->CurrentPlayer == CurrentPlayer::SELF || _disableEOTT || _isBoardBusy) {
        if (_callbacks.onSubmit) _callbacks.onSubmit();
        // Lets the button fade at once, without waiting for the model to report the played turn.
        _submitAvailable.Set(false);
        Sharing.HidePip();
    } else if (GameTrayIsVisible()) {
        HideTray();
    } else {
        if (_callbacks.onEOTT) _callbacks.onEOTT();
        Service<IEottNextGameService>()->MoreGameButtonIsPressed();
        // The player has asked for the tray, so ShowTray is told to skip the test whether it is
        // worth opening.
        ShowTray(false);
    }
}

void LexaroFooterVM::OnShuffleRecallPressed(bool sortAlphabetically) {
    if (!Model() || _disableShuffleRecall) return;
    HideTrayTotally();
    HideBlackout();
    if (Model()->ShuffleRecallState == ShuffleRecallState::SHUFFLE) {
        if (_callbacks.onShuffle) _callbacks.onShuffle(sortAlphabetically);
    } else if (_callbacks.onRecall) {
        // Disabled before the call, so that a callback which enables the button again straight
        // away isn't overruled.
        SetShuffleRecallDisabled(true);
        _callbacks.onRecall();
    }
}

void LexaroFooterVM::OnSharePressed() {
    if (!Model() || _disableShare || Input::Touches().size() > 1 || !_callbacks.onShare) return;
    _callbacks.onShare([self = Weak(this)] {
        // The picture is taken when the board reports that it is ready. By then the footer may be
        // gone or unbound, hence the weak reference and the second check of the model.
        if (self && self->Model()) self->Sharing.Share();
    });
}

void LexaroFooterVM::SetEOTTDisabled(bool disabled) {
    _disableEOTT.Set(disabled);
    if (Model()) ShowSubmitButton();
}

void LexaroFooterVM::SetHamburgerDisabled(bool disabled) {
    _disableHamburger.Set(disabled);
    OpenRequestedMenu();
}

// Opens the menu if the player has asked for it while the board was busy.
void LexaroFooterVM::OpenRequestedMenu() {
    // Both conditions must have ended. They can end in either order, because SetHamburgerDisabled
    // and the board's event each call this method.
    if (_disableHamburger || _isBoardBusy) return;
    // The request is cleared before the callback runs, so a nested call can't open the menu twice.
    if (std::exchange(_isMenuRequested, false)) _callbacks.onHamburger();
}

void LexaroFooterVM::SetSubmitDisabled(bool disabled) {
    _submitDisabled = disabled;
    if (Model()) ShowSubmitButton();
}

void LexaroFooterVM::DisableFooterButtons(bool disabled) {
    // The tile bag is left out, because its flag depends on the game mode and is set when a model
    // is bound.
    for (auto* button : {&_disableHamburger, &_disableShuffleRecall, &_disableGameLedger, &_disableSubmit,
             &_disableShare, &_disableEOTT}) {
        button->Set(disabled, true);
    }
}

void LexaroFooterVM::EnableNavigationalButtons() {
    SetShuffleRecallDisabled(false);
    SetSubmitDisabled(false);
}

void LexaroFooterVM::SetWinningPlayer(bool canRematch) {
    _canRematch.Set(canRematch);
    // Set before the change is raised, since ShowTilesLeft and Sharing.Update read it: looking at
    // the finished board, the player isn't offered a pass.
    _matchOverViewingBoard.Set(true);
    SetGameLedgerDisabled(false);
    if (Model()) Model()->RaiseChange();
}

void LexaroFooterVM::OnCameraZoomed(bool isZoomedIn) {
    _isCameraZoomedIn = isZoomedIn;
    ShowChest();
    RefreshScholarState();
}

// ---- The tray ----

bool LexaroFooterVM::CanShowNextGameButton() const {
    // With the home lobby enabled, the button isn't shown, whatever the game mode.
    return Model() && Service<IEottNextGameService>()->IsFeatureActiveByGameMode(Model()->LexaroMode) &&
        !Service<IHomeLobbyService>()->IsEnabled();
}

void LexaroFooterVM::ShowTray(bool isAfterOurTurn) {
    if (!Model()) return;
    if (isAfterOurTurn) {
        // These tests apply when the tray would open by itself after the player's turn. If they
        // fail, HideTray still leaves the button to the next game where there is one.
        if (Service<IEottNextGameService>()->KeepsTrayClosed() || !EndOfTurnTray::IsWorthOpening()) {
            return HideTray();
        }
    }
    if (_disableEOTT || IsLive()) return;
    // Has to come before the state changes, because a tray that isn't visible yet is what tells
    // NotifyOpened that it was closed.
    EndOfTurnTray::NotifyOpened(!GameTrayIsVisible());
    _gameTrayState.Set(VISIBLE);
    _nextGameButtonState.Set(CanShowNextGameButton() ? VISIBLE : HIDDEN);
    SetTrayBlackout(true);
}

void LexaroFooterVM::HideTray() {
    CloseTray();
    bool hasButton = CanShowNextGameButton();
    _nextGameButtonState.Set(hasButton ? VISIBLE : HIDDEN);
    // The blackout stays for as long as the button to the next game is shown, even with the tray
    // closed.
    SetTrayBlackout(hasButton);
}

void LexaroFooterVM::HideTrayTotally() {
    CloseTray();
    _nextGameButtonState.Set(HIDDEN);
    SetTrayBlackout(false);
}

void LexaroFooterVM::CloseTray() {
    // Hiding is requested from many places, so a closed tray must not report its closing again.
    if (!GameTrayIsVisible()) return;
    EndOfTurnTray::NotifyClosed();
    // While onboarding forces the tray, it stays visible. SetTrayBlackout keeps the blackout by
    // the same condition.
    if (!Service<ILexaroOnboardingService>()->HasToForceEott()) _gameTrayState.Set(HIDDEN);
}

void LexaroFooterVM::SetTrayBlackout(bool visible) {
    if (visible || !Service<ILexaroOnboardingService>()->HasToForceEott()) {
        _gameTrayBlackoutState.Set(visible ? VISIBLE : HIDDEN);
    }
}

// ---- Live matches ----

bool LexaroFooterVM::IsLive() const {
    Service<ILivePVPService> live;
    return live->IsConnected() || live->IsInvitePending();
}

void LexaroFooterVM::OnLiveSessionChanged() {
    if (!Model()) return;
    _playingLivePVP.Set(Service<ILivePVPService>()->IsConnected());
    // IsLive covers a pending invite too, so the tray opens only when neither a match nor an
    // invite remains.
    const bool mayOpen = !GameTrayIsVisible() && !Service<IEottNextGameService>()->KeepsTrayClosed() &&
        !_disableEOTT && !IsLive();
    if (Model()->CurrentPlayer == CurrentPlayer::OPPONENT && mayOpen) {
        // Only in the opponent's turn, because onEOTT takes back the tiles that the player has laid.
        if (_callbacks.onEOTT) _callbacks.onEOTT();
        ShowTray(false);
    }
    // Raised for every session change, because the submit button and the scholar depend on the
    // session, which isn't part of the model.
    Model()->RaiseChange();
}

void LexaroFooterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _submitButton, _hamburgerButton, _shuffleRecallButton, _shuffleRecallHoldButton,
        _gameLedgerButton, _tileBagButton, _passButton, _viewBoardButton, _rematchButton, _tournamentButton,
        _shareButton, _hideTray, _disableSubmit, _disableHamburger, _disableShuffleRecall, _disableGameLedger,
        _disableTileBag, _disableShare, _disableEOTT);

    SCREEN_FIELDS(binder, _submitAvailable, _visibleSubmitButton, _turnScore, _submitButtonTextState,
        _celebrationState, _onMessageClick, _shuffleRecallState, _tileBagAmount, _isTileBagOpen, _offersPass);
    // Bound under an explicit name, because the value belongs to _onlineState and isn't a field of
    // this class.
    binder.Field("_isOnline", _onlineState.IsOnline);

    SCREEN_FIELDS(binder, _gameTrayState, _gameTrayBlackoutState, _blackoutState, _nextGameButtonState,
        _dpcVisibleState, _showHomeLobbyEOTT, _showDailyPointChest, _disableDPCObject, _onHideDPCComplete,
        _scholarBoost, _scholarVisibleState, _hasScholar, _scholarHintReady, _trayHasAdvice);
    Sharing.Fields(binder);

    SCREEN_FIELDS(binder, _lexaroFooterState, _lexaroRulesType, _gameMode, _firstTurn, _isTournament,
        _isMultiplayerGame, _matchOverViewingBoard, _canRematch, _duelsHintReady, _lexaroHintReady,
        _livePVPFeatureEnabled, _playingLivePVP);
    ViewModel::Fields(binder);
}

}
