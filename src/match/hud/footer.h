// The buttons below the rack. Callbacks tell the board manager which button the player has pressed.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/core/boost_model.h"
#include "match/hud/board_sharing.h"
#include "match/hud/online_state.h"
#include "match/core/api/enums/turns.h"
#include "match/core/api/rules_types.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct LexaroTurnData;
class LexaroScholarModel;

enum class LexaroFooterStates : int32_t { YOUR_TURN = 0, OPPONENT_TURN = 1 };
ENUM_NAMES(LexaroFooterStates, YOUR_TURN, OPPONENT_TURN)

enum class LexaroFooterTrayStates : int32_t { HIDDEN = 0, VISIBLE = 1 };
ENUM_NAMES(LexaroFooterTrayStates, HIDDEN, VISIBLE)

enum class ShuffleRecallState : int32_t { SHUFFLE = 0, RECALL = 1 };
ENUM_NAMES(ShuffleRecallState, SHUFFLE, RECALL)

enum class SubmitButtonTextState : int32_t { SUBMIT = 0, MOREGAMES = 1, WAITING = 2 };
ENUM_NAMES(SubmitButtonTextState, SUBMIT, MOREGAMES, WAITING)

enum class TrayObjectsVisiblityState : int32_t { HIDDEN = 0, VISIBLE = 1, CLOSING = 2 };
ENUM_NAMES(TrayObjectsVisiblityState, HIDDEN, VISIBLE, CLOSING)

class LexaroFooterModel : public ModelBase {
public:
    LexaroFooterModel(::Lexaro::LexaroRulesType rules, GameMode mode, bool isTournament, bool isMultiplayer)
        : LexaroRulesType(rules),
          LexaroMode(mode),
          IsTournament(isTournament),
          IsMultiplayer(isMultiplayer) {}

    const ::Lexaro::LexaroRulesType LexaroRulesType;
    const GameMode LexaroMode;
    const bool IsTournament, IsMultiplayer;

    ::Lexaro::CurrentPlayer CurrentPlayer{};
    ::Lexaro::CurrentPlayer MultiplayerSubmitStatus{};  // whose turn the board shows
    bool FirstTurn = false;                             // the player hasn't made a turn yet
    bool IsTileDragging = false;

    // What the tiles that the player has laid so far amount to.
    bool SubmitAvailable = false;
    int TurnScore = 0;
    CELEBRATION_STATES CelebrationState{};
    ::Lexaro::ShuffleRecallState ShuffleRecallState{};

    void SetLexaroTurnData(const Ref<LexaroTurnData>& turn, bool firstTurn);
    void SetMultiplayerSubmitStatus(::Lexaro::CurrentPlayer current);
};

class LexaroFooterVM final : public ViewModel<LexaroFooterModel> {
public:
    static void Describe(PartFields& f);

    struct Callbacks {
        Action<> onSubmit, onHamburger;
        Action<bool> onShuffle;  // true: sort by the alphabet
        Action<> onRecall;       // the button stays disabled until SetShuffleRecallDisabled(false)
        Action<> onPass, onGameLedger, onTileBagButton, onEOTT, onViewBoardButton, onRematchButton,
            onTournamentButton;
        Action<Action<>> onShare;  // prepares the board for a picture, then calls its argument
    };
    void RegisterButtonCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }
    void Hydrate(Ref<LexaroScholarModel> scholar);  // or null

    // ---- The tray that opens when the player's turn is over ----

    void ShowTray(bool isAfterOurTurn);
    void HideTray();  // the button to the next game stays visible if there is one
    void HideTrayTotally();
    bool GameTrayIsVisible() const { return _gameTrayState == LexaroFooterTrayStates::VISIBLE; }
    bool CanShowNextGameButton() const;
    void ShowBlackout() { _blackoutState.Set(LexaroFooterTrayStates::VISIBLE); }  // under a panel
    void HideBlackout() { _blackoutState.Set(LexaroFooterTrayStates::HIDDEN); }

    // ---- Buttons ----

    void SetHamburgerDisabled(bool disabled);
    void ForgetMenuRequest() { _isMenuRequested = false; }
    void SetShuffleRecallDisabled(bool disabled) { _disableShuffleRecall.Set(disabled); }
    void SetGameLedgerDisabled(bool disabled) { _disableGameLedger.Set(disabled); }
    void SetEOTTDisabled(bool disabled);
    void SetShareDisabled(bool disabled) { _disableShare.Set(disabled, true); }
    void SetSubmitDisabled(bool disabled);
    void DisableFooterButtons(bool disabled);
    void EnableNavigationalButtons();
    // No button of the footer leads out of the match, so all stay enabled for the player to play on.
    void DisableNavigationalButtons() { EnableNavigationalButtons(); }

    void SetTileBagEnabled() { _isTileBagOpen.Set(true, /*forceSet=*/true); }
    void TilebagClosed() { _isTileBagOpen.Set(false, /*forceSet=*/true); }
    // The match is over, and the player looks at the board again.
    void SetWinningPlayer(bool canRematch);
    void OnCameraZoomed(bool isZoomedIn);
    void ShowDPCChest();
    void HideDPCChest() { _dpcVisibleState.Set(TrayObjectsVisiblityState::CLOSING); }

    Observable<int>& TilesLeft() { return _tileBagAmount; }

    void OnSharePressed();
    BoardSharing Sharing{_frames};

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnDisabled() override { _onlineState.Stop(); }
    void OnModelBind() override;
    void OnModelUpdate() override;
    void SubscribeToEvents();

    void ShowSubmitButton();
    void ShowChest();
    void RefreshScholarState();
    void ShowTilesLeft();
    void OpenRequestedMenu();
    void OnSubmitPressed();
    void OnShuffleRecallPressed(bool sortAlphabetically);
    void OnLiveSessionChanged();
    bool IsLive() const;  // a live match is on, or about to begin

    void CloseTray();
    void SetTrayBlackout(bool visible);

    Observable<Action<>> _submitButton, _hamburgerButton, _shuffleRecallButton, _shuffleRecallHoldButton,
        _gameLedgerButton, _tileBagButton, _passButton, _viewBoardButton, _rematchButton, _tournamentButton,
        _shareButton, _hideTray;
    Observable<bool> _disableSubmit, _disableHamburger, _disableShuffleRecall, _disableGameLedger,
        _disableTileBag, _disableShare, _disableEOTT;

    Observable<bool> _submitAvailable, _visibleSubmitButton{true};
    Observable<int> _turnScore;
    Observable<SubmitButtonTextState> _submitButtonTextState;
    Observable<CELEBRATION_STATES> _celebrationState;
    ObservableEvent _onMessageClick;  // the player tried to play without a connection
    Observable<::Lexaro::ShuffleRecallState> _shuffleRecallState;
    Observable<int> _tileBagAmount;
    Observable<bool> _isTileBagOpen, _offersPass;

    Observable<LexaroFooterTrayStates> _gameTrayState, _gameTrayBlackoutState, _blackoutState,
        _nextGameButtonState;
    Observable<TrayObjectsVisiblityState> _dpcVisibleState;  // the chest of daily points
    Observable<bool> _showHomeLobbyEOTT, _showDailyPointChest, _disableDPCObject;
    Observable<Action<>> _onHideDPCComplete;

    Observable<Ref<LexaroBoostModel>> _scholarBoost;
    Observable<TrayObjectsVisiblityState> _scholarVisibleState;
    Observable<bool> _hasScholar, _scholarHintReady, _trayHasAdvice;
    Ref<LexaroScholarModel> _scholar;
    Connection _scholarConnection;

    Observable<LexaroFooterStates> _lexaroFooterState;
    Observable<::Lexaro::LexaroRulesType> _lexaroRulesType;
    Observable<GameMode> _gameMode;
    Observable<bool> _firstTurn, _isTournament, _isMultiplayerGame, _matchOverViewingBoard, _canRematch;
    Observable<bool> _duelsHintReady, _lexaroHintReady, _livePVPFeatureEnabled, _playingLivePVP;

    Callbacks _callbacks;
    BoardSharing::Frames _frames;
    OnlineState _onlineState;
    bool _submitDisabled = false, _isCameraZoomedIn = false, _isBoardBusy = false;
    bool _isMenuRequested =
        false;  // the player asked for the menu while the board was busy, so it opens later
    Connections _connections;
};

}
