// The strip above the board. The board manager controls it. It shows the game, but never changes it.
#pragma once
#include "framework/shell/timer_model.h"
#include "match/hud/header_model.h"
#include "match/hud/target_score_meter.h"
#include "match/core/api/dictionary_sources.h"
#include "match/summary/api/match_summary_enums.h"
#include "metagame/api/player_model.h"
#include "modes/api/blitz_clocks.h"

namespace Lexaro {

class BoardLeaveHelper;
class GridLayout3D;

enum class AdventuresInfoState : int32_t { DEFAULT = 0, ERROR = 1, YOUR_TURN = 2 };
ENUM_NAMES(AdventuresInfoState, DEFAULT, ERROR, YOUR_TURN)

enum class PlayerStatus : int32_t { LOADED = 0, SEARCHING = 1, PENDING = 2 };
ENUM_NAMES(PlayerStatus, LOADED, SEARCHING, PENDING)

enum class ProfileViewType : int32_t { HORIZONTAL = 0, VERTICAL = 1 };
ENUM_NAMES(ProfileViewType, HORIZONTAL, VERTICAL)

enum class MultiplayerHUDLayout : int32_t {
    LAYOUT_COMMON = 0,
    LAYOUT_VERTICAL_4_PLAYERS = 1,
    LAYOUT_VERTICAL_EXTRA_LONG = 2,
    LAYOUT_VERTICAL_LONG = 3
};
ENUM_NAMES(MultiplayerHUDLayout, LAYOUT_COMMON, LAYOUT_VERTICAL_4_PLAYERS, LAYOUT_VERTICAL_EXTRA_LONG,
    LAYOUT_VERTICAL_LONG)

enum class LexaroQuickReactionState : int32_t { ALLOWED = 0, DISABLED = 1 };
ENUM_NAMES(LexaroQuickReactionState, ALLOWED, DISABLED)

class DuelsHeaderTurnPipVM final : public ViewModel<DuelsHeaderTurnPipModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<DuelsHeaderTurnPipState> _state;
    Observable<bool> _isPlayerTurn, _isOvertime;
};

class LexaroHeaderVM final : public ViewModel<LexaroHeaderModel> {
public:
    LexaroHeaderVM();
    ~LexaroHeaderVM() override;
    static void Describe(PartFields& f);

    void PreInit();  // called before a match is loaded; makes room for the opponent's tiles
    // Bind() forgets the callbacks of the last match, so these are registered after it.
    void RegisterCallbacks(Action<> backPressed, Action<> outOfTime);
    void RegisterButtonCallbacks(Action<> onChat) { _onChat = std::move(onChat); }
    void OnModelReset();  // called when the player leaves the match; forgets the callbacks
    void InitExtraDataModelPair(HeaderExtraDataController& controller);
    ::Lexaro::GameMode GameMode{};

    // ---- Whose turn it is ----

    void ChangeBarState(BarState boost, BarState opponent);
    BarState GetOpponentBarState() const { return _opponentBarState; }
    void TriggerTurnIndicator() { _turnIndicatorHighlight.Set(_turnStatus); }
    // Shows whose turn it is. A player who has left the match is skipped, unless `forceUser` is set.
    void SetPlayerTurn(int playerId, bool forceUser);
    void GameRoundStatus(bool running) { _gameRoundStatus.Set(running); }
    void RoundExtended() { _roundExtended.Raise(); }
    void SetWinningPlayer(ViewBoardStatus status, MatchSummaryWinStates state, int winnerId);

    // ---- The clock of a turn; at its end, `outOfTime` is called once ----

    void TriggerTimerActive(bool on);
    void TriggerTimerPause(bool paused);
    bool IsOutOfTime() const { return !_timerActive; }  // also true before the clock has started

    // ---- The player's score counts up, tile by tile ----

    Vec2 SelfPipFlyUp() const;  // where the points fly to, in world coordinates
    void TriggerRackUp() { _rackUpActive.Set(true); }
    void LocalRackUp(int score, bool isFirstTileAnimating, bool isLastTileAnimating);
    // While this is set, the header ignores the model's score. The last tile resets it.
    bool IsLocalScoreAnimationLocked = false;

    // ---- Buttons ----

    void SetBackButtonDisabled(bool disabled) { _disableBackButton.Set(disabled); }
    void SetProfileButtonDisabled(bool disabled) { _disableProfileButton.Set(disabled); }
    bool GetBackButtonStatus() const { return _disableBackButton; }
    void EnableNavigationalButtons();
    void DisableNavigationalButtons();
    void SetChatDisabled(bool disabled);
    void ChangeQuickReactionState(LexaroQuickReactionState state) { _quickReactionsState.Set(state); }

private:
    // What the header shows of an opponent.
    struct OpponentSeat {
        Observable<Ref<LexaroPlayerModel>> player;
        Observable<Text> name, score;
        Observable<PlayerStatus> status;
        Observable<bool> hasLeft;
    };

    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void SetButtonActions();
    void SubscribeToEvents();

    void ShowPlayers();
    void ShowGems();
    void ShowTurn();
    void ShowLayout();
    void ShowChat();
    void SetLivePVPAvailability(bool available);
    void SetBoostBar(BarState state);
    void ResetTimer();
    Routine RunTimer();
    void ShowDailyPoints();
    void OnChatButton();
    void RequestBoostInformation();
    bool IsStillSearchingOpponent() const;

    // Players
    Observable<Ref<LexaroPlayerModel>> _self;
    Observable<Text> _selfScore;
    std::array<OpponentSeat, 3> _opponents;
    Observable<int> _seatOnTurn;   // 1: the player; 2 to 4: the opponents; 0: the match is over
    Observable<Text> _nameOnTurn;  // of the opponent whose turn it is, or was last
    Observable<bool> _hasOpponent, _isMultiplayerGame, _hasThreeOpponents, _isSearchingOpponent,
        _isVisibleBot, _canLoadAvatar;
    Observable<Text> _gems;
    Observable<bool> _hasPurse;  // whether the player's gems are shown, which pay for boosters
    Observable<bool> _rackUpActive, _rackUpAnimate, _firstRackUpAnimate;
    ObservableEvent _rackupEnd;

    // The turn
    Observable<LexaroTurnStatus> _turnStatus, _turnIndicatorHighlight;
    Observable<LexaroTurnStatus> _delayedTurnStatus;  // like _turnStatus, but changes when the bars move
    Observable<BarState> _boostBarState, _opponentBarState, _logoBarState, _syncedTurnState;
    Observable<Action<>> _onBoostBarEndAnimation;
    Observable<::Lexaro::TurnInfoState> _turnInfoState;
    Observable<std::vector<Text>> _turnInfoArgs;
    Observable<::Lexaro::ErrorTurnInfoState> _errorTurnInfoState;
    Observable<Text> _errorTurnInfoArgs;
    Observable<::Lexaro::VisibleTurnInfoState> _visibleTurnInfoState;
    Observable<AdventuresInfoState> _adventuresInfoState;

    // Limits
    Observable<int> _turnCount;
    ObservableList<Ref<DuelsHeaderTurnPipModel>> _selfTurnPips, _opponentTurnPips;
    Observable<float> _timePercent{1};
    Observable<Text> _secondsLeft;
    ObservableEvent _secondHasPassed, _roundExtended, _onReachScoreMoved;
    Observable<Ref<::Harbix::TimerModel>> _timerModel;
    Observable<Ref<BlitzGameModel>> _blitzHeaderModel;
    Observable<Ref<TargetScoreMeterModel>> _targetScoreMeter;
    Observable<int> _targetScore, _level;
    Observable<bool> _gameRoundStatus, _isOvertime, _isDifficultyHard;

    // The game
    Observable<GameLocale> _gameLocale;
    Observable<LexaroRulesType> _lexaroRulesType;
    Observable<MatchSummaryWinStates> _gameStatus;
    Observable<std::vector<Text>> _gameStatusArgs;
    Observable<bool> _matchOverViewingBoard, _isEducationGame;
    Observable<ProfileViewType> _viewType;
    Observable<MultiplayerHUDLayout> _multiplayerHUDLayout;
    Observable<bool> _isLivePVPFeatureEnabled, _showDailyPointChest, _useBoosterBarWithChest;
    Observable<Ref<IModelControllerPair>> _extraDataModelController;

    // Buttons
    Observable<Action<>> _backButton, _boostInformation, _toggleDictionaryTooltip, _hideDictionaryTooltip,
        _chatButton;
    Observable<bool> _disableBackButton, _isNavigationLocked, _disableProfileButton, _isBoostInfoVisible,
        _showDictionaryTooltip, _disableChat, _muteChat;
    Observable<bool> _hasChat;
    // An invitation to another live match waits for the end of the player's turn.
    Observable<bool> _isInvitedLive;
    ObservableList<Ref<DictionaryInfoModel>> _dictionaries;
    Observable<Text> _chatRoomId;
    Observable<LexaroQuickReactionState> _quickReactionsState;
    ObservableEvent _triggerDisabledChatTooltip;

    // From the screen file
    Weak<Transform> _selfPipFlyUp;
    Weak<GridLayout3D> _opponentRackGrid;
    float _finalSecondsTickerSound = 5;  // for how many last seconds of the player's turn the clock ticks

    Action<> _onBackPressed, _onOutOfTime, _onChat;
    RoutineHandle _timerRoutine;
    bool _timerActive = false, _chatDisabled = false;
    int _lastSecondRaised = 0;
    std::unique_ptr<BoardLeaveHelper> _boardLeaveHelper;
    Connections _connections;  // while a model is bound
};

}
