/*
 * Decides what the menu of a match offers, why an entry is blocked, and how the questions before a
 * pass or a forfeit open and close. Hydrate reads the open game and fills the entries; opening the
 * menu doesn't recompute them. The menu and its two questions each have a state: the code sets
 * OPEN or CLOSE, and the view's report at the end of the animation leads to OPENED or CLOSED.
 * Passing, exchanging and forfeiting go through AcceptChoice, which closes the menu before the
 * owner is told. Changes of the connection, a question or the navigation lock lead to
 * RefreshDisabledEntries.
 */
#include "match/hud/menu_vm.h"

#include "app/games/api/question_popups.h"
#include "education/api/onboarding_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/api/word_power_meter_service.h"
#include "match/board/api/board_events.h"
#include "match/board/view/board_camera.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/open_match.h"
#include "metagame/api/charms_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/stats_events.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

// An opening animation counts as shown and a closing one doesn't, so the other entries are free
// again as soon as a question begins to close.
bool IsShown(HamburgerVM::TOPPING_STATE state) {
    return state == HamburgerVM::OPEN || state == HamburgerVM::OPENED;
}
// The end states map to themselves, so a second report from the view leaves the state as it is.
HamburgerVM::TOPPING_STATE EndStateOf(HamburgerVM::TOPPING_STATE state) {
    return IsShown(state) ? HamburgerVM::OPENED : HamburgerVM::CLOSED;
}
bool IsGuided() {
    return Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
}
bool HasSwapped() {
    Service<ILexaroTurnService> turns;
    return turns->GetBoostUsed(BoostType::SwapTileBoost) || turns->GetBoostUsed(BoostType::SwapTilesV2Boost);
}
// Whether no word can be made of the player's letters.
bool HasNoPossibleWord() {
    return Service<ILexaroGameService>()->Boosts().PossibleWords == 0;
}

// The game modes, one letter each:                  ?CMTSEDPGAHBWLV
constexpr ByMode<const Trigger*> HelpTriggersByMode{"--m-se---a-b---",
    {
        {'-', &Triggers::ClickBoardInfoClassic},
        {'m', &Triggers::ClickBoardInfoModern},
        {'s', &Triggers::ClickBoardInfoSitNGo},
        {'e', &Triggers::ClickBoardInfoExpress},
        {'a', &Triggers::ClickBoardInfoAdventures},
        {'b', &Triggers::ClickBoardInfoBlitz},
    }};
// Each character of the table belongs to the mode letter above it: the m under M picks the modern
// help, and the - under T the classic one. Without an open game, the classic help is used too.
const Trigger& HelpTrigger() {
    auto game = Service<ILexaroGameService>()->Game();
    return *HelpTriggersByMode(game ? game->GameMode() : GameMode::CLASSIC);
}

// The first kind that matches decides: tournament, then adventure, then gauntlet. Only a match
// that is none of these is checked for whether the forfeit counts as a loss.
LocalizableString CostOfForfeit(const OpenMatch& match) {
    auto& game = *match.Data;
    if (game.IsTournament()) return "MENU_RESIGN_TOURNAMENT"_text;
    // With the right charm, the player can try the level again at once.
    Service<ICharmsService> charms;
    if (game.AdventureDataParcel) {
        const bool isFree = charms->IsCharmGroupActive(CharmGroups::UnlimitedAdventureHearts);
        return isFree ? "MENU_RESIGN_FREE"_text : "MENU_RESIGN_HEART"_text;
    }
    if (game.GauntletDataParcel) {
        const bool isFree = charms->IsCharmGroupActive(CharmGroups::UnlimitedGauntlet);
        return isFree ? "MENU_RESIGN_FREE"_text : "MENU_RESIGN_LEVEL"_text;
    }
    // The newest record may have a turn of the opponent that the board hasn't shown yet.
    const bool counts = game.IsForfeitLoss() || TurnBasedGameEndEvent::IsQualified(*match.Record());
    return counts ? "MENU_RESIGN_LOSS"_text : "MENU_RESIGN_NO_LOSS"_text;
}

void Call(const Action<>& callback) {
    if (callback) callback();
}

}

void HamburgerVM::OnCreated() {
    _close.Set([this] { ChangeState(CLOSE); });
    // The end state is worked out when the animation ends. If the menu was told to close while it
    // was still opening, it therefore ends as CLOSED.
    _stateTransitionComplete.Set([this] { ChangeState(EndStateOf(_state)); });
    _passStateComplete.Set([this] { SetQuestionState(_passState, EndStateOf(_passState)); });
    _forfeitStateComplete.Set([this] { SetQuestionState(_forfeitState, EndStateOf(_forfeitState)); });

    _buttonPass.Set([this] { ToggleQuestion(_passState, Triggers::ClickBoardPassTurn); });
    _buttonForfeit.Set([this] {
        // Read at the press and not here, because Hydrate sets it after the handlers are made.
        if (_isGroup) {
            OpenLeaveGroupPopup();
        } else {
            ToggleQuestion(_forfeitState, Triggers::ClickBoardForfeitGame);
        }
    });
    _buttonForfeitConfirm.Set({this, &HamburgerVM::ConfirmForfeit});
    _buttonPassConfirm.Set([this] {
        if (AcceptChoice()) Call(_callbacks.passPress);
    });
    _buttonTileExchange.Set([this] {
        if (AcceptChoice()) Call(_callbacks.tileExchangePress);
    });
    _buttonTileBag.Set([this] {
        // This doesn't go through AcceptChoice, so it also works while the menu is still opening.
        ChangeState(CLOSE);
        Call(_callbacks.tileBagPress);
    });
    _buttonHelp.Set([] { Service<ITriggerService>()->CheckTrigger(HelpTrigger()); });
    _buttonShare.Set([this] { Call(_callbacks.sharePress); });
    _buttonCameraZoom.Set({this, &HamburgerVM::ToggleZoom});
    _buttonWordPowerMeter.Set({this, &HamburgerVM::ToggleWordPowerMeter});
    _hidePlayerPreviewsButton.Set([this] {
        _hidePlayerPreviewsEnabled.Set(!_hidePlayerPreviewsEnabled);
        Call(_callbacks.hidePreviewsPress);
    });
    _onlineConnection = _onlineState.IsOnline.AddListener([this](bool) { RefreshDisabledEntries(); });
}

void HamburgerVM::OnEnabled() {
    _onlineState.Start();
    _consoleCommand = GameConsole::AddCallback(
        "toggle-share-availability", [this] { SetShareDisabled(!_shareDisabled); },
        "Toggle share button availability");
}

void HamburgerVM::OnDisabled() {
    _onlineState.Stop();
    _consoleCommand = {};
}

// ---- What is offered ----

void HamburgerVM::Hydrate(bool isOnTurn, Observable<int>& tilesLeft) {
    namespace Rules = LexaroRulesTypeExtensions;
    auto game = Service<ILexaroGameService>()->Game();
    // Without a game, the entries keep the values of the last Hydrate.
    if (!game) return;
    auto rules = game->LexaroRulesType;
    _rules.Set(rules);
    _isMyTurn = isOnTurn;  // not taken from the record, which may be ahead of the board
    _tilesLeftConnection = tilesLeft.AddListener([this](int left) { _tileBagTextArgs.Set(left); });
    // Kept in a field because RefreshDisabledEntries also runs later and needs it to tell an empty
    // bag from other reasons.
    _isBagTooEmpty = !game->CanTileSwap();

    // Both sources have to agree: the caller says whose turn the board shows, and CanTileExchange
    // asks the game itself.
    _canTileExchange.Set(_isMyTurn && CanTileExchange());
    // In the guided turns, passing is offered only when the player can't make a word.
    _canPass.Set(_isMyTurn && Rules::CanPass(rules) && (!IsGuided() || HasNoPossibleWord()));
    // With an empty bag, passing can end the match, and then the tiles left on the rack cost points.
    // In a match with a turn limit, they cost nothing.
    _isRackLoss.Set(game->TilesLeft() == 0 && !game->HasTurnLimit);
    _forfeitVisible.Set(GameModeExtensions::CanForfeit(game->GameMode()));
    // During the guided turns the entry is visible but not possible, and its obstacle becomes
    // FIRST_WORDS.
    _canForfeit.Set(_forfeitVisible && !IsGuided());
    // Two players get the question inside the menu, three or more the popup.
    _isGroup = game->GameDetailDto->Players.size() > 2;
    _canCancel.Set(game->CanCancel() && !IsGuided());
    RefreshForfeitCost();
    _recordConnection =
        Service<ILexaroGameService>()->Match()->OnNewRecord.Connect([this] { RefreshForfeitCost(); });
    _tileBagVisible.Set(Rules::ShouldShowTileBag(rules));
    // The rules must allow help, and the trigger for this game mode must have something to show.
    _helpVisible.Set(Rules::CanShowHelp(rules) && Service<ITriggerService>()->HasContentFor(HelpTrigger()));
    _shareVisible.Set(game->IsTournament() && Service<IShareService>()->IsAvailable());
    _cameraZoomVisible.Set(game->CanZoom());
    _cameraZoomOn.Set(LexaroBoardModel::GetCanZoom());
    _hidePlayerPreviewsEnabled.Set(true);
    _dailyPointChestVisible.Set(
        (rules == LexaroRulesType::REGULAR || rules == LexaroRulesType::TWO_PLAYER_TURNBASED) &&
        !Service<IStreamlineGameModeService>()->IsGameStreamlineMode());

    Service<IWordPowerMeterService> meter;
    bool hasMeter = GameModeExtensions::ShowPowerMeter(game->GameMode()) && game->WordPowerDataParcel;
    _wpmButtonVisible.Set(hasMeter && meter->IsEnabled() && !Service<ILivePVPService>()->IsConnected());
    // Reads the value set on the line before, so the meter is hidden whenever its button is.
    _wpmVisible.Set(_wpmButtonVisible && meter->IsSwitchedOn());
    // Has to come last, because the obstacles are derived from the turn, the bag and the entries
    // set above.
    RefreshDisabledEntries();
}

// Static, so it can be asked without a menu. It reads the game afresh on each call, and without a
// game the answer is no.
bool HamburgerVM::CanTileExchange() {
    auto game = Service<ILexaroGameService>()->Game();
    return game && game->CurrentPlayer() == CurrentPlayer::SELF && game->CanTileSwap() &&
        LexaroRulesTypeExtensions::CanTileSwap(game->LexaroRulesType) && !IsGuided() && !HasSwapped();
}

void HamburgerVM::RefreshForfeitCost() {
    // If there is no match when a record is reported, the last text stays.
    if (auto match = Service<ILexaroGameService>()->Match()) _forfeitCost.Set(CostOfForfeit(*match));
}

// While a question is open, only its own entry can be pressed.
void HamburgerVM::RefreshDisabledEntries() {
    const bool isOffline = !_onlineState.IsOnline;
    const bool isPassQuestionOpen = IsShown(_passState);
    const bool isForfeitQuestionOpen = IsShown(_forfeitState);
    const bool isQuestionOpen = isPassQuestionOpen || isForfeitQuestionOpen;
    // The pass question doesn't disable its own entry, so a second press can close it again. The
    // forfeit entry works the same way.
    _isPassDisabled.Set(isOffline || isForfeitQuestionOpen || (_navigationDisabled && !HasNoPossibleWord()));
    _isForfeitDisabled.Set(isOffline || isPassQuestionOpen || _navigationDisabled);
    _isTileExchangeDisabled.Set(isOffline || isQuestionOpen);
    _isHelpDisabled.Set(isOffline || isQuestionOpen);
    // Sharing goes by the connection and its own switch, and an open question leaves it as it is.
    _isShareDisabled.Set(isOffline || _shareDisabled);
    _isTileBagDisabled.Set(isQuestionOpen);
    _isCameraZoomDisabled.Set(isQuestionOpen);
    _isWordPowerMeterDisabled.Set(isQuestionOpen);

    const auto connectionObstacle = isOffline ? Obstacle::OFFLINE : Obstacle::NONE;
    _helpObstacle.Set(connectionObstacle);
    // Here the guided turns outrank the connection: offline during them still gives FIRST_WORDS.
    _forfeitObstacle.Set(_canForfeit ? connectionObstacle : Obstacle::FIRST_WORDS);
    // Not being on turn outranks being offline, and both outrank an entry's own reason. On the
    // opponent's turn, offline and with too few tiles in the bag, exchanging shows NOT_ON_TURN.
    auto commonObstacle = !_isMyTurn ? Obstacle::NOT_ON_TURN : connectionObstacle;
    auto commonOr = [&](Obstacle own) { return commonObstacle != Obstacle::NONE ? commonObstacle : own; };
    const auto otherObstacle = IsGuided() ? Obstacle::FIRST_WORDS : Obstacle::OTHER;
    _passObstacle.Set(commonOr(_canPass ? Obstacle::NONE : otherObstacle));
    auto exchangeObstacle = otherObstacle;
    if (_canTileExchange) {
        exchangeObstacle = Obstacle::NONE;
    } else if (_isBagTooEmpty) {
        // Checked before the booster, so a player who has swapped and now faces a bag that is too
        // empty sees BAG_TOO_EMPTY.
        exchangeObstacle = Obstacle::BAG_TOO_EMPTY;
    } else if (HasSwapped()) {
        exchangeObstacle = Obstacle::SWAPPED;
    }
    _exchangeObstacle.Set(commonOr(exchangeObstacle));
}

void HamburgerVM::SetShareDisabled(bool disabled) {
    // Kept in a field, because each refresh computes the observable anew and would overwrite a
    // value set there directly.
    _shareDisabled = disabled;
    RefreshDisabledEntries();
}

void HamburgerVM::DisableNavigationElements() {
    _navigationDisabled = true;
    RefreshDisabledEntries();
}

void HamburgerVM::EnableNavigationElements() {
    _navigationDisabled = false;
    RefreshDisabledEntries();
}

// ---- Opening and closing ----

void HamburgerVM::ChangeState(TOPPING_STATE state) {
    if (state == _state) return;
    if (state == OPEN && _state != CLOSED) return;
    // Closing a closed menu would end in a second CLOSED, and so in a second event and a second
    // onClosed.
    if (state == CLOSE && _state == CLOSED) return;
    // Set before the steps below, which read it. Closing a question can call ChangeState(CLOSE)
    // again, and that inner call then ends at the first check.
    _state.Set(state);
    RefreshListVisibility();
    if (state == OPEN) {
        // OpenOnlyQuestion sets this flag, so it has to be called after the menu is set to OPEN,
        // or the flag is lost here.
        _closesWithQuestion = false;
        Service<ITriggerService>()->CheckTrigger(Triggers::EnterHamburgerMenu);
        HamburgerMenuVisibilityStateChangedEvent::Raise(true);
    } else if (state == CLOSE) {
        CloseExtraOpenStates();
    } else if (state == CLOSED) {
        // The questions jump to CLOSED without waiting for their own animations, so the next
        // opening starts with the list.
        SetQuestionState(_passState, CLOSED);
        SetQuestionState(_forfeitState, CLOSED);
        HamburgerMenuVisibilityStateChangedEvent::Raise(false);
        // Called last, so an owner that opens the menu again from here finds everything closed.
        Call(_callbacks.onClosed);
    }
}

void HamburgerVM::OpenPassQuestion() {
    OpenOnlyQuestion(_canPass && !_isPassDisabled, _buttonPass);
}
void HamburgerVM::OpenResignQuestion() {
    OpenOnlyQuestion(_canForfeit && !_isForfeitDisabled, _buttonForfeit);
}
void HamburgerVM::OpenOnlyQuestion(bool isPossible, const Observable<Action<>>& button) {
    if (!isPossible) return;
    // Runs the entry's own action, so this way in passes the same trigger as a press by the
    // player.
    Call(button);
    // With more than two players, a popup over the menu asks, and the list stays.
    _closesWithQuestion = IsShown(_passState) || IsShown(_forfeitState);
}

void HamburgerVM::ToggleQuestion(ObservableState& question, const Text& trigger) {
    // The question changes in the callback of the trigger. By then the menu may be gone or
    // closing, so both are checked. The reference to the question points into the menu, so it must
    // not be used before the check of self.
    Service<ITriggerService>()->CheckTrigger(trigger, [self = Weak(this), &question](bool) {
        if (self && IsShown(self->_state)) self->SetQuestionState(question, IsShown(question) ? CLOSE : OPEN);
    });
}

// Asks in a popup, which shows the opponents that the player would leave.
void HamburgerVM::OpenLeaveGroupPopup() {
    Service<ITriggerService>()->CheckTrigger(Triggers::ClickBoardForfeitGame, [self = Weak(this)](bool) {
        if (!self || !IsShown(self->_state)) return;
        Service<IPopupsService>()->OpenPopup(Make<ConfirmationPopupContent::Config>(
            "MultiplayerAbandonGamePopup", "popups/multiplayer.ab", [self] {
                // The popup can outlive the menu, hence a second check. ConfirmForfeit then still
                // needs the menu to be fully open.
                if (self) self->ConfirmForfeit();
            }));
    });
}

void HamburgerVM::SetQuestionState(ObservableState& question, TOPPING_STATE state) {
    // Comes first, because both refreshes read the new state.
    question.Set(state);
    RefreshListVisibility();
    RefreshDisabledEntries();
    if (state == CLOSE && _closesWithQuestion) ChangeState(CLOSE);
}

void HamburgerVM::RefreshListVisibility() {
    _isListSeen.Set(IsShown(_state) && !IsShown(_passState) && !IsShown(_forfeitState));
}

bool HamburgerVM::CloseExtraOpenStates() {
    bool wasOpen = false;
    for (auto* question : {&_passState, &_forfeitState}) {
        if (!IsShown(*question)) continue;
        SetQuestionState(*question, CLOSE);
        wasOpen = true;
    }
    return wasOpen;
}

// ---- Choices ----

bool HamburgerVM::AcceptChoice() {
    if (_state != OPENED) return false;
    ChangeState(CLOSE);
    return true;
}

void HamburgerVM::ConfirmForfeit() {
    if (!AcceptChoice()) return;
    Service<ILivePVPService> live;
    // While a live session is starting, the owner isn't told of the forfeit, and the loading popup
    // opens instead. The menu is closed either way.
    if (live->IsSessionStarting()) {
        live->OpenLoadingPopup();
    } else {
        Call(_callbacks.forfeitPress);
    }
}

void HamburgerVM::ToggleZoom() {
    Call(_callbacks.cameraZoomPress);
    _cameraZoomOn.Set(!_cameraZoomOn);
    // The setting lives in the board model and not in the menu, and Hydrate reads it back from
    // there.
    LexaroBoardModel::SetCanZoom(_cameraZoomOn);
}

void HamburgerVM::ToggleWordPowerMeter() {
    Service<IWordPowerMeterService> meter;
    meter->SetSwitchedOn(!meter->IsSwitchedOn());
    // Taken from the service after the change, so the view shows what the service holds.
    _wpmVisible.Set(meter->IsSwitchedOn());
    Call(_callbacks.wordPowerPress);
}

void HamburgerVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _isListSeen, _passState, _forfeitState, _stateTransitionComplete,
        _passStateComplete, _forfeitStateComplete, _close, _buttonTileExchange, _buttonPass,
        _buttonPassConfirm, _buttonForfeit, _buttonForfeitConfirm, _buttonTileBag, _buttonHelp, _buttonShare,
        _buttonCameraZoom, _buttonWordPowerMeter, _hidePlayerPreviewsButton);

    SCREEN_FIELDS(binder, _canTileExchange, _canPass, _canForfeit, _forfeitVisible, _canCancel,
        _tileBagVisible, _helpVisible, _shareVisible, _cameraZoomVisible, _wpmButtonVisible,
        _hidePlayerPreviewsVisible, _dailyPointChestVisible);

    SCREEN_FIELDS(binder, _isTileExchangeDisabled, _isPassDisabled, _isForfeitDisabled, _isTileBagDisabled,
        _isHelpDisabled, _isShareDisabled, _isCameraZoomDisabled, _isWordPowerMeterDisabled);

    SCREEN_FIELDS(binder, _exchangeObstacle, _passObstacle, _helpObstacle, _forfeitObstacle, _isRackLoss,
        _forfeitCost, _cameraZoomOn, _wpmVisible, _hidePlayerPreviewsEnabled, _tileBagTextArgs, _rules);
    // The online state belongs to another object, so it is bound under a name given by hand.
    binder.Field("_internetAvailable", _onlineState.IsOnline);
}

}
