// The messages across the board: the countdown before a timed game, turns without a word, and the end of a
// round. Also the toast that says why a word was refused.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/shell/brand_controller.h"
#include "match/hud/header_model.h"
#include "match/core/api/dictionary_sources.h"
#include "metagame/api/player_model.h"
#include "rules/play/api/enums/boosts.h"

namespace Lexaro {

class LexaroGameData;
struct PurchaseItemModel;

enum class LexaroMessageTurnTypes : int32_t {
    UNKNOWN = 0,
    PLAY_SINGULAR = 1,
    PLAY_PLURAL = 2,
    SWAP_SINGULAR = 3,
    SWAP_PLURAL = 4,
    PASS = 5,
    OUTOFTIME = 6,
    OUTOFTURNS = 7,
    LASTTURN = 8,
    ROUNDOVER = 9,
    FORFEIT = 10,
    MATCHOVER = 11,
    AUTOPASS = 12,
    FORFEIT_OPPONENT = 13,
    PASS_OPPONENT = 14,
    CANCEL = 15,
    CANCEL_OPPONENT = 16,
    FIRST_TURN = 17,
    TURNS_LEFT = 18,
    NO_AVAILABLE_MOVES = 19,
    NO_VALID_PLAYS_LEFT = 20,
    MULTIPLAYER_FORFEIT_OPPONENT = 21,
    FIRST_BOARD = 22,  // from here on: where each turn has its own board
    BOARDS_LEFT = 23,
    LAST_BOARD = 24,
    OUT_OF_BOARDS = 25,
};
ENUM_NAMES(LexaroMessageTurnTypes, UNKNOWN, PLAY_SINGULAR, PLAY_PLURAL, SWAP_SINGULAR, SWAP_PLURAL, PASS,
    OUTOFTIME, OUTOFTURNS, LASTTURN, ROUNDOVER, FORFEIT, MATCHOVER, AUTOPASS, FORFEIT_OPPONENT, PASS_OPPONENT,
    CANCEL, CANCEL_OPPONENT, FIRST_TURN, TURNS_LEFT, NO_AVAILABLE_MOVES, NO_VALID_PLAYS_LEFT,
    MULTIPLAYER_FORFEIT_OPPONENT, FIRST_BOARD, BOARDS_LEFT, LAST_BOARD, OUT_OF_BOARDS)

enum class MessageTypes : int32_t { YOUR_TURN = 0, OPPONENT_TURN = 1 };
ENUM_NAMES(MessageTypes, YOUR_TURN, OPPONENT_TURN)

enum class GameStartStates : int32_t {
    HIDDEN = 0,
    INTRO = 1,
    COUNTDOWN_START_3 = 2,
    COUNTDOWN_START_2 = 3,
    COUNTDOWN_START_1 = 4,
    LOGO = 5,
    OUTRO = 6,
    COUNTDOWN_START_4 = 7,
    COUNTDOWN_START_5 = 8,
    COUNTDOWN_START = 9,
};
ENUM_NAMES(GameStartStates, HIDDEN, INTRO, COUNTDOWN_START_3, COUNTDOWN_START_2, COUNTDOWN_START_1, LOGO,
    OUTRO, COUNTDOWN_START_4, COUNTDOWN_START_5, COUNTDOWN_START)

enum class MessageStates : int32_t { HIDDEN = 0, INTRO = 1, OUTRO = 2, WAIT_FOR_INPUT = 3 };
ENUM_NAMES(MessageStates, HIDDEN, INTRO, OUTRO, WAIT_FOR_INPUT)

enum class PrePurchaseUpsellType : int32_t { NONE = 0, RACK_SWAP = 1 };
ENUM_NAMES(PrePurchaseUpsellType, NONE, RACK_SWAP)

class LexaroMessageModel : public ModelBase {
public:
    explicit LexaroMessageModel(::Lexaro::LexaroRulesType rules) : LexaroRulesType(rules) {}

    // `data` may be null. Then the model keeps what it knows about the game, and the message describes
    // the turn instead of announcing the turns left.
    void Refresh(const Ref<LexaroGameData>& data, Ref<::Lexaro::LexaroTurnData> turn, bool roundOver,
        bool hasToReshuffle);

    LexaroMessageTurnTypes MessageTitleType{}, MessageTurnType{};  // the large line and the small one
    bool Branding = false;
    MessageTypes CalculateMessageType() const;
    std::vector<Text> CalculateTurnArg(LexaroMessageTurnTypes type) const;

    // ---- What the message depends on ----

    const ::Lexaro::LexaroRulesType LexaroRulesType;
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::GameOverReason GameOverReason{};
    ::Lexaro::CurrentPlayer CurrentPlayer{};
    Ref<::Lexaro::LexaroTurnData> LexaroTurnData;
    bool FirstTurn = false, LastTurn = false, ShowTurnMessage = false, RoundOver = false,
         HasToReshuffle = false, CanCancel = false;
    int SelfTurn = 0, SelfTurnCount = 0;  // how many turns the player has left, and has in total

    bool AllowUpsell = false;  // a booster may be offered during the countdown
    Text PreGameBoostStorefrontContext;

private:
    void CalculateTurnInfo();
    LexaroMessageTurnTypes TitleOfEnd() const;  // UNKNOWN while the match goes on
    LexaroMessageTurnTypes TitleOfTurn() const;
};

class LexaroMessageVM final : public ViewModel<LexaroMessageModel> {
public:
    void RegisterCallback(Action<> gameStartFinished, Action<> gameOverFinished,
        Action<Ref<PurchaseItemModel>> buyBooster = nullptr);
    bool IsBusy() const {
        return _gameStartState != GameStartStates::HIDDEN || _gameOverState != MessageStates::HIDDEN;
    }

    // INTRO starts the countdown, which then runs by itself and ends with `gameStartFinished`.
    void ChangeGameStartState(GameStartStates state);
    ::Lexaro::PrePurchaseUpsellType PrePurchaseUpsellType() const { return _prePurchaseUpsellType; }

    // INTRO shows the model's message for a moment, then calls `gameOverFinished`. Despite the name, this is
    // for all messages across the board except the countdown: also for passes, exchanges and the last turn.
    void ChangeGameOverState(MessageStates state);
    void ChangeGameOverStateDelayed(MessageStates state, float delaySeconds, bool waitForEndFtue);
    void StopDelayedMessage() { _delayedMessage.Stop(); }  // a message that is already visible stays
    void CancelDelayedStart();
    void ShowPlayerLeftMessage(const Ref<LexaroPlayerModel>& player);

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    void ShowMessage();
    void OnStartStepComplete();
    void OnGameOverStateComplete();
    Routine DelayGameOverState(MessageStates state, float delaySeconds, bool waitForEndFtue);
    void PickBooster();
    void OfferBooster();
    void PrePurchaseUpsell();

    Observable<MessageTypes> _messageType;
    Observable<LexaroMessageTurnTypes> _messageTitleType, _messageTurnType;
    Observable<std::vector<Text>> _titleArg, _turnArg;
    Observable<MessageStates> _gameOverState;
    Observable<GameStartStates> _gameStartState;
    Observable<Action<>> _gameStartStateComplete, _gameOverStateComplete;
    Observable<LexaroRulesType> _lexaroRuleType;
    Observable<GameMode> _gameMode;
    Observable<bool> _branding;
    Observable<Ref<LexaroPlayerModel>> _playerModel;  // the player who has left
    ObservableEvent _playPlayerLeftMessageTween;

    Observable<::Lexaro::PrePurchaseUpsellType> _prePurchaseUpsellType;
    Observable<Action<>> _prePurchaseUpsellPress;
    Observable<bool> _allowUpsell, _upsellPurchased;
    Observable<Text> _iacCost, _timeArg;
    Observable<Ref<AssetConfig>> _iacSprite, _tierLogo;
    Observable<bool> _hasTierLogo;
    Observable<GameBrand> _brand;
    Observable<BoostType> _boostType;  // the booster that the countdown shows
    Ref<PurchaseItemModel> _prePurchaseItem;

    Action<> _gameStartFinished, _gameOverFinished;
    Action<Ref<PurchaseItemModel>> _buyBooster;
    RoutineHandle _delayedMessage;
    Connection _pauseConnection;
};

class LexaroToastVM final : public ObservableBehaviour {
public:
    enum class VisualStates : int32_t { HIDE = 0, SHOW = 1 };
    enum class ErrorTurnReason : int32_t { DEFAULT = 0, INVALID_WORD_SINGULAR = 1, INVALID_WORD_PLURAL = 2 };

    static AssetConfig Asset() { return {"Lexaro_Toast", "gamemodes/lexaro/prefabs.ab"}; }

    // Shows the header's error. Without one, the toast says that there is no tile on the board.
    void Bind(const LexaroHeaderModel& header);
    void ChangeVisualState(VisualStates state);
    VisualStates VisualState() const { return _visualState; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;

    Observable<VisualStates> _visualState;
    Observable<ErrorTurnReason> _errorTurnReason;
    Observable<::Lexaro::ErrorTurnInfoState> _errorTurnInfoState;
    Observable<Text> _errorTurnInfoArgs;
    Observable<bool> _mayPlayRest;
    Observable<LexaroRulesType> _lexaroRulesType;
    ObservableList<Ref<DictionaryInfoModel>> _invalidDictionaries;  // those without the refused words
    Observable<bool> _showInvalidDictionaries;
    Observable<Action<>> _hide, _toggleInvalidDictionaries;
};
ENUM_NAMES(LexaroToastVM::VisualStates, HIDE, SHOW)
ENUM_NAMES(LexaroToastVM::ErrorTurnReason, DEFAULT, INVALID_WORD_SINGULAR, INVALID_WORD_PLURAL)

}
