/*
 * Chooses and shows the messages of a match: titles about turns and the end, the countdown at the
 * start, and the toast for a refused play. LexaroMessageModel::Refresh copies the game's state and
 * then picks a title by rank: the end of the game, the turn counts, and last what the latest turn
 * did. LexaroMessageVM reads that result when a message begins, and moves on each time the view
 * reports a finished animation. It also offers a booster for purchase during the countdown.
 * LexaroToastVM works apart from both and gets everything through Bind.
 */
#include "match/hud/messages.h"

#include "engine/random.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/boost_model.h"
#include "match/hud/definitions.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/arena_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

using enum LexaroMessageTurnTypes;

// ---- Which message is shown ----

// Replaces a message about turns with the same one about boards.
static void ReplaceTurnsByBoards(LexaroMessageTurnTypes& message) {
    switch (message) {
        case FIRST_TURN: message = FIRST_BOARD; break;
        case TURNS_LEFT: message = BOARDS_LEFT; break;
        case LASTTURN: message = LAST_BOARD; break;
        case OUTOFTURNS: message = OUT_OF_BOARDS; break;
        // Messages that don't count turns, such as those about a play or a swap, stay as they are.
        default: break;
    }
}

void LexaroMessageModel::Refresh(const Ref<LexaroGameData>& data, Ref<::Lexaro::LexaroTurnData> turn,
    bool roundOver, bool hasToReshuffle) {
    // Without data, these two become false, while the fields copied in the block below keep their
    // former values.
    LastTurn = data && data->LastTurn;
    ShowTurnMessage = data && data->ShowTurnMessage;
    if (data) {
        if (auto boosts = data->BoostDataParcel) {
            AllowUpsell = boosts->AllowPreGameBoost;
            PreGameBoostStorefrontContext = StoreFrontContexts::PreGameBoosts(boosts->BoostStorefrontContext);
        }
        GameMode = data->GameMode();
        GameOverReason = data->GameOverReason();
        CurrentPlayer = data->CurrentPlayer();
        FirstTurn = data->FirstTurn;
        CanCancel = data->CanCancel();
        SelfTurn = data->SelfTurn;
        SelfTurnCount = data->SelfTurnCount;
    }
    LexaroTurnData = std::move(turn);
    RoundOver = roundOver;
    HasToReshuffle = hasToReshuffle;
    // Reads the fields copied above, so it has to follow them. Titles are chosen in terms of turns
    // first and changed to boards afterwards.
    CalculateTurnInfo();
    if (GameModeExtensions::ChangesBoards(GameMode)) {
        ReplaceTurnsByBoards(MessageTitleType);
        ReplaceTurnsByBoards(MessageTurnType);
    }
    // Comes last, so that listeners see the finished titles.
    RaiseChange();
}

void LexaroMessageModel::CalculateTurnInfo() {
    // Cleared first, because several paths below return without setting them, and the last message
    // would show through.
    MessageTurnType = UNKNOWN;
    Branding = false;
    MessageTitleType = TitleOfEnd();
    if (MessageTitleType != UNKNOWN) return;

    const bool countsTurns = LexaroRulesTypeExtensions::ShouldShowFirstTurnMessage(LexaroRulesType);
    // SelfTurn counts down from SelfTurnCount. With 20 of 20 left, the title is TURNS_LEFT with
    // the argument 20, and FIRST_TURN goes with it.
    const bool hasAllTurnsLeft = !LexaroTurnData || SelfTurn == SelfTurnCount;
    if (countsTurns && hasAllTurnsLeft) {
        MessageTitleType = TURNS_LEFT;
        MessageTurnType = FIRST_TURN;
        Branding = true;
        return;
    }
    // Without a turn there is nothing to describe, and the title stays UNKNOWN.
    if (!LexaroTurnData) return;
    // Besides being shown, this flag decides below whether the title counts turns or describes the
    // latest one.
    Branding = countsTurns && (ShowTurnMessage || LexaroTurnData->TurnType == TurnType::PLAY);
    // The last turn outranks both other titles, but only while the player is to move.
    if (CurrentPlayer == CurrentPlayer::SELF && LastTurn) {
        MessageTitleType = LASTTURN;
    } else if (Branding) {
        MessageTitleType = FirstTurn ? FIRST_TURN : TURNS_LEFT;
    } else {
        MessageTitleType = TitleOfTurn();
    }
    // A reshuffle is the one kind of turn that fills both the title and the second message.
    if (MessageTitleType == NO_AVAILABLE_MOVES) MessageTurnType = NO_AVAILABLE_MOVES;
}

// The order of the checks is the rank of the reasons. UNKNOWN means that no end is to be
// announced, and CalculateTurnInfo goes on to the turns.
LexaroMessageTurnTypes LexaroMessageModel::TitleOfEnd() const {
    if (GameOverReason == GameOverReason::RAN_OUT_OF_TIME) return OUTOFTIME;
    if (GameOverReason == GameOverReason::RAN_OUT_OF_TURNS) {
        // With one player and the round still going, running out of turns is announced as the last
        // turn. A timed match for two gives ROUNDOVER once the round is over and OUTOFTURNS before
        // that.
        if (LexaroRulesType == LexaroRulesType::ONE_PLAYER_TURNBASED && !RoundOver) return LASTTURN;
        if (LexaroRulesType == LexaroRulesType::TWO_PLAYER_TURNBASED) return MATCHOVER;
        return LexaroRulesType == LexaroRulesType::TWO_PLAYER_TIMED && RoundOver ? ROUNDOVER : OUTOFTURNS;
    }
    // A reshuffle that is due holds back all titles below, so missing moves don't look like the
    // end. Running out of time or turns is checked above and still counts.
    if (HasToReshuffle) return UNKNOWN;
    // Stands before the check of RoundOver, so it is announced even if the round isn't over yet.
    if (GameOverReason == GameOverReason::NO_MORE_VALID_MOVES) return NO_VALID_PLAYS_LEFT;
    if (!RoundOver) return UNKNOWN;
    if (GameOverReason == GameOverReason::USER_RESIGNED ||
        GameOverReason == GameOverReason::USER_RESIGNED_OUT_OF_TURN) {
        // A match that was resigned while it could still be cancelled is announced as cancelled.
        return CanCancel ? CANCEL : FORFEIT;
    }
    return GameModeExtensions::IsPersistentPvP(GameMode) ? MATCHOVER : ROUNDOVER;
}

LexaroMessageTurnTypes LexaroMessageModel::TitleOfTurn() const {
    // Needs a turn. CalculateTurnInfo returns before this call if there is none.
    auto& turn = *LexaroTurnData;
    bool isMultiplayer = LexaroRulesType == LexaroRulesType::MULTIPLAYER_TURNBASED;
    bool isOwn = turn.CurrentPlayer() == CurrentPlayer::SELF;
    switch (turn.TurnType) {
        // One tile takes the singular, and any other number, zero included, the plural.
        case TurnType::PLAY: return turn.TilesPlayed == 1 ? PLAY_SINGULAR : PLAY_PLURAL;
        case TurnType::SWAP: return turn.TilesSwapped == 1 ? SWAP_SINGULAR : SWAP_PLURAL;
        case TurnType::PASS: return isOwn ? PASS : PASS_OPPONENT;
        // Automatic passes get no title in a multiplayer match, while players who leave get one
        // only there.
        case TurnType::AUTOPASS: return isMultiplayer ? UNKNOWN : AUTOPASS;
        case TurnType::RESHUFFLE: return NO_AVAILABLE_MOVES;
        case TurnType::MULTIPLAYER_LEAVE:
        case TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN:
            if (!isMultiplayer) return UNKNOWN;
            return isOwn ? FORFEIT : FORFEIT_OPPONENT;
        default: return UNKNOWN;
    }
}

MessageTypes LexaroMessageModel::CalculateMessageType() const {
    // Any value other than OPPONENT, not just SELF, counts as the player's turn.
    return CurrentPlayer == CurrentPlayer::OPPONENT ? MessageTypes::OPPONENT_TURN : MessageTypes::YOUR_TURN;
}

std::vector<Text> LexaroMessageModel::CalculateTurnArg(LexaroMessageTurnTypes type) const {
    // Stands before the check of the turn, because the count can be shown before anyone has
    // played.
    if (type == TURNS_LEFT || type == BOARDS_LEFT) return {Concat(SelfTurn)};
    if (!LexaroTurnData) return {""};
    // The player's data or model can be missing, and then the name is empty.
    auto player = LexaroTurnData->PlayerData ? LexaroTurnData->PlayerData->LexaroPlayerModel : nullptr;
    Text name = player ? player->DisplayNameOrYou() : Text("");
    switch (type) {
        case PLAY_SINGULAR:
        // The name comes first and the number second: three tiles played give the name and "3".
        case PLAY_PLURAL: return {name, Concat(LexaroTurnData->TilesPlayed)};
        case SWAP_SINGULAR:
        case SWAP_PLURAL: return {name, Concat(LexaroTurnData->TilesSwapped)};
        case PASS:
        case PASS_OPPONENT:
        case AUTOPASS:
        case FORFEIT_OPPONENT:
        case CANCEL:
        case CANCEL_OPPONENT: return {name};
        // Titles that take no argument still get one empty text, not an empty list.
        default: return {""};
    }
}

// ---- Showing it ----

void LexaroMessageVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _messageType, _messageTitleType, _messageTurnType, _titleArg, _turnArg,
        _gameOverState, _gameStartState, _gameStartStateComplete, _gameOverStateComplete, _lexaroRuleType,
        _gameMode, _branding, _playerModel, _playPlayerLeftMessageTween, _prePurchaseUpsellType,
        _prePurchaseUpsellPress, _allowUpsell, _upsellPurchased, _iacCost, _iacSprite, _timeArg, _tierLogo,
        _hasTierLogo, _brand, _boostType);
    ViewModel::Fields(binder);
}

void LexaroMessageVM::OnCreated() {
    _brand.Set(Service<BrandController>()->GetBrand());
    _gameStartStateComplete.Set({this, &LexaroMessageVM::OnStartStepComplete});
    _gameOverStateComplete.Set({this, &LexaroMessageVM::OnGameOverStateComplete});
    _prePurchaseUpsellPress.Set({this, &LexaroMessageVM::PrePurchaseUpsell});
    _pauseConnection = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto&) {
        // A pause ends a running countdown early by going straight to OUTRO. The view's next
        // report then leads to HIDDEN and the usual callback, so the game still starts.
        if (!IsActiveAndEnabled() || _gameStartState == GameStartStates::HIDDEN) return;
        _allowUpsell.Set(false);
        ChangeGameStartState(GameStartStates::OUTRO);
    });
}

void LexaroMessageVM::RegisterCallback(
    Action<> gameStartFinished, Action<> gameOverFinished, Action<Ref<PurchaseItemModel>> buyBooster) {
    _gameStartFinished = std::move(gameStartFinished);
    _gameOverFinished = std::move(gameOverFinished);
    _buyBooster = std::move(buyBooster);
}

void LexaroMessageVM::OnModelBind() {
    ViewModel::OnModelBind();
    // Drops a message that was waiting for the previous model.
    CancelDelayedStart();
    // Set directly, because ChangeGameStartState would call _gameStartFinished for a countdown
    // that didn't run to its end.
    _gameStartState.Set(GameStartStates::HIDDEN);
    OfferBooster();
}

void LexaroMessageVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _lexaroRuleType.Set(Model()->LexaroRulesType);
    _gameMode.Set(Model()->GameMode);
    _allowUpsell.Set(Model()->AllowUpsell);
    auto game = LexaroRulesTypeExtensions::IsGameTypeTurnBased(Model()->LexaroRulesType)
        ? nullptr
        : Service<ILexaroGameService>()->Game();
    _tierLogo.Set(game ? Service<ILexaroArenaService>()->RoomLogoOf(*game->GameDetailDto) : nullptr);
    _hasTierLogo.Set(_tierLogo.Value() != nullptr);
}

void LexaroMessageVM::ShowMessage() {
    if (!Model()) return;
    auto& model = *Model();
    _messageType.Set(model.CalculateMessageType());
    _branding.Set(model.Branding);
    // Hides the old title first, because it may not fit the new arguments.
    _messageTitleType.Set(UNKNOWN);
    _titleArg.Set(model.CalculateTurnArg(model.MessageTitleType));
    _messageTitleType.Set(model.MessageTitleType);
    _turnArg.Set(model.CalculateTurnArg(model.MessageTurnType));
    _messageTurnType.Set(model.MessageTurnType);
}

void LexaroMessageVM::ChangeGameOverState(MessageStates state) {
    // The text is taken from the model when the message appears. A delayed message thus shows the
    // state at that moment, not the one when it was scheduled.
    if (state == MessageStates::INTRO) ShowMessage();
    _gameOverState.Set(state);
}

void LexaroMessageVM::OnGameOverStateComplete() {
    // Ignores a late report from the view, for example after CancelDelayedStart has hidden the
    // message.
    if (_gameOverState == MessageStates::HIDDEN) return;
    // Hidden before the callback, or a message shown by the callback would be hidden again at
    // once.
    _gameOverState.Set(MessageStates::HIDDEN);
    if (_gameOverFinished) _gameOverFinished();  // may show the next message
}

void LexaroMessageVM::ChangeGameOverStateDelayed(
    MessageStates state, float delaySeconds, bool waitForEndFtue) {
    // Only one message can wait at a time, and a new one replaces it.
    _delayedMessage.Stop();
    _delayedMessage = Start(DelayGameOverState(state, delaySeconds, waitForEndFtue));
}

// Checks each frame until neither FTUE check holds, and only then starts the delay. A delay of two
// seconds is therefore counted from the end of the FTUE, not from the call.
Routine LexaroMessageVM::DelayGameOverState(MessageStates state, float delaySeconds, bool waitForEndFtue) {
    Service<ITriggerService> triggers;
    while (waitForEndFtue && (triggers->FtueGameRunning() || triggers->FtueRunning())) co_await NextFrame();
    co_await Seconds(delaySeconds);
    ChangeGameOverState(state);
}

// Acts on the game over message: it stops one that is waiting and hides one already shown, without
// calling _gameOverFinished.
void LexaroMessageVM::CancelDelayedStart() {
    _delayedMessage.Stop();
    _gameOverState.Set(MessageStates::HIDDEN);
}

void LexaroMessageVM::ShowPlayerLeftMessage(const Ref<LexaroPlayerModel>& player) {
    _playerModel.Set(player);
    // Reset first, so the title changes even when two players leave one after the other and the
    // type is the same both times.
    _messageTitleType.Set(UNKNOWN);
    _titleArg.Set({player ? player->DisplayName() : Text("")});
    _messageTitleType.Set(MULTIPLAYER_FORFEIT_OPPONENT);
    _messageTurnType.Set(MULTIPLAYER_FORFEIT_OPPONENT);
    // Set directly, because ChangeGameOverState would call ShowMessage and replace this title with
    // the model's.
    _gameOverState.Set(MessageStates::INTRO);
    _playPlayerLeftMessageTween.Raise();
}

// ---- The countdown ----

void LexaroMessageVM::ChangeGameStartState(GameStartStates state) {
    // Keeps a repeated HIDDEN from calling _gameStartFinished twice.
    if (state == _gameStartState) return;
    if (state == GameStartStates::INTRO || state == GameStartStates::OUTRO) _timeArg.Set("");
    // Picked before the state changes, so the booster is in place when the intro begins.
    if (state == GameStartStates::INTRO) PickBooster();
    _gameStartState.Set(state);
    if (state == GameStartStates::HIDDEN && _gameStartFinished) _gameStartFinished();
}

void LexaroMessageVM::PickBooster() {
    if (LexaroRulesTypeExtensions::IsGameTypeTurnBased(_lexaroRuleType)) return;
    auto& boosts = Service<ILexaroGameService>()->Boosts().Models;
    // Without boosters, the type set earlier stays.
    if (boosts.Any()) _boostType.Set(boosts[Random::Range(0, int(boosts.Count()))]->BoostType);
}

void LexaroMessageVM::OnStartStepComplete() {
    using enum GameStartStates;
    static constexpr GameStartStates steps[] = {INTRO, COUNTDOWN_START, COUNTDOWN_START_5, COUNTDOWN_START_4,
        COUNTDOWN_START_3, COUNTDOWN_START_2, COUNTDOWN_START_1, LOGO, OUTRO, HIDDEN};
    if (_gameStartState == HIDDEN) return;
    // HIDDEN is the last step and has returned above, so there is a next one. Each state that can
    // be set has to be in the list, or the search would run past its end.
    const auto next = *std::next(std::ranges::find(steps, _gameStartState.Value()));
    // The countdown begins at five if it offers a booster, otherwise at three.
    ChangeGameStartState(next == COUNTDOWN_START_5 && !_allowUpsell ? COUNTDOWN_START_3 : next);
}

void LexaroMessageVM::OfferBooster() {
    // Clears the offer of the previous model at once, because the products arrive through a
    // callback.
    _upsellPurchased.Set(false);
    _prePurchaseUpsellType.Set(PrePurchaseUpsellType::NONE);
    _prePurchaseItem = nullptr;
    if (!Model()->AllowUpsell || Model()->PreGameBoostStorefrontContext.Empty()) return;
    Service<ILexaroPurchaseService>()->GetProducts(
        Model()->PreGameBoostStorefrontContext, [self = Weak(this), model = Model()](auto products) {
            // By the time of the reply, the view may be gone or show another model, whose offer
            // this would overwrite.
            if (!self || self->Model() != model || products.empty()) return;
            self->_prePurchaseItem = products.front();
            if (!Service<ILexaroPurchaseService>()->CanAfford(*products.front())) return;
            self->_iacSprite.Set(
                Service<ICommodityIconService>()->GetCostSprite(products.front()->FirstDebit().CommodityKey));
            self->_iacCost.Set(Format("{0:N0}", products.front()->FirstDebitQuantity()));
            // Set after the price and its icon, so the offer is complete when it appears.
            self->_prePurchaseUpsellType.Set(PrePurchaseUpsellType::RACK_SWAP);
        });
}

void LexaroMessageVM::PrePurchaseUpsell() {
    if (_upsellPurchased || !_prePurchaseItem) return;
    // Set before the callback, so a second press does nothing. OfferBooster clears it for the next
    // model.
    _upsellPurchased.Set(true);
    if (_buyBooster) _buyBooster(_prePurchaseItem);
}

// ---- Why a play was refused ----

void LexaroToastVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _visualState, _errorTurnReason, _errorTurnInfoState, _errorTurnInfoArgs,
        _mayPlayRest, _lexaroRulesType, _invalidDictionaries, _showInvalidDictionaries, _hide,
        _toggleInvalidDictionaries);
}

void LexaroToastVM::OnCreated() {
    _hide.Set([this] { ChangeVisualState(VisualStates::HIDE); });
    _toggleInvalidDictionaries.Set([this] { _showInvalidDictionaries.Set(!_showInvalidDictionaries); });
}

void LexaroToastVM::Bind(const LexaroHeaderModel& header) {
    auto error = header.ErrorTurnInfoState;
    _lexaroRulesType.Set(header.Game.LexaroRulesType);
    auto reason = ErrorTurnReason::DEFAULT;
    if (error == ErrorTurnInfoState::CURRENT_TURN_INVALID_SINGULAR) {
        reason = ErrorTurnReason::INVALID_WORD_SINGULAR;
    } else if (error == ErrorTurnInfoState::CURRENT_TURN_INVALID_PLURAL) {
        reason = ErrorTurnReason::INVALID_WORD_PLURAL;
    }
    _errorTurnReason.Set(reason);
    // Emptied for each error, because ChangeVisualState opens the list of dictionaries whenever it
    // has entries. Errors other than invalid words leave it empty.
    _invalidDictionaries.Clear(false);
    if (_errorTurnReason != ErrorTurnReason::DEFAULT) {
        ShowDictionaries(_invalidDictionaries, header.Game.GameLocale);
        // The sequence about invalid words doesn't start while another FTUE is running.
        if (Service<ITriggerService> triggers; !triggers->FtueRunning()) {
            triggers->CheckTrigger(FtueSequences::INVALID_WORD);
        }
    }
    _errorTurnInfoArgs.Set(header.ErrorTurnInfoArgs);
    _mayPlayRest.Set(header.CanPlayRest());
    // Set after its arguments, and forced, so the same error twice in a row is reported again.
    _errorTurnInfoState.Set(error, true);
    ChangeVisualState(VisualStates::SHOW);
}

void LexaroToastVM::ChangeVisualState(VisualStates state) {
    // Each showing starts with the list open if there are dictionaries, even if the player closed
    // it the last time. Hiding leaves it as it is.
    if (state == VisualStates::SHOW) _showInvalidDictionaries.Set(_invalidDictionaries.Any());
    // Forced when the toast is shown again, so that its sound plays again.
    _visualState.Set(state, state == VisualStates::SHOW);
}

}
