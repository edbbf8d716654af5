/*
 * Copies the header model into observable fields that screens bind to, and runs the parts that
 * move by themselves: the turn clock, the sliding bars and the score that counts up tile by tile.
 * OnModelBind resets what the last match left, sets the values that stay fixed and subscribes to
 * events; after that OnModelUpdate refreshes players, turn, layout and chat. The turn is kept
 * twice: _turnStatus follows the model at once, while _delayedTurnStatus follows the bars. Binding
 * clears the callbacks, so RegisterCallbacks has to come after it.
 */
#include "match/hud/header_vm.h"

#include "base/numbers.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/timer_model.h"
#include "match/api/triggers.h"
#include "match/hud/api/score_events.h"
#include "match/hud/definitions.h"
#include "match/hud/target_score_meter.h"
#include "match/board/api/board_leave.h"
#include "match/board/view/drop_targets.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_tiles.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/board_ads.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

namespace {

// An unknown player gives an empty name, so a seat can be filled before its player has been
// loaded.
Text NameOf(const Ref<LexaroPlayerModel>& player) {
    return player ? player->DisplayName() : Text("");
}

// "Mira (Easy)"
Text WithDifficulty(const Text& name, const Text& difficultyKey) {
    if (difficultyKey.Empty()) return name;
    // For a key "X", this tries "X_SHORT" first. If that text is empty or comes back as the key
    // itself, there is no short form, and the full text is used.
    Text shortKey = difficultyKey + "_SHORT";
    Text difficulty = LocalizableString{shortKey}.Localize();
    if (difficulty.Empty() || difficulty == shortKey) {
        difficulty = LocalizableString{difficultyKey, difficultyKey}.Localize();
    }
    return Format("STRING_PLUS_STRING_IN_BRACKETS"_text.Localize(), name, difficulty);
}

PlayerStatus StatusOf(const LexaroPlayerData& player) {
    // Comes before the check for a pending player, so a negative id counts as searching whatever
    // the player's state says.
    if (player.UserId < 0) return PlayerStatus::SEARCHING;
    bool isPending = player.LexaroPlayerStateDataParcel &&
        player.LexaroPlayerStateDataParcel->Status == LexaroPlayerStatus::Pending;
    return isPending ? PlayerStatus::PENDING : PlayerStatus::LOADED;
}

void ShowPips(ObservableList<Ref<DuelsHeaderTurnPipModel>>& list, const LexaroHeaderModel::Pips& pips) {
    if (std::ranges::equal(list, pips)) return;  // the pips report their own changes
    list.Clear(false);
    list.AddRange(pips);
}

// Passing through false makes the flag change even if it was still true from the last time, so its
// animation can start again. The flag stays true afterwards.
void SwitchOffAndOn(Observable<bool>& flag) {
    flag.Set(false);
    flag.Set(true);
}

}

void DuelsHeaderTurnPipVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _isPlayerTurn, _isOvertime);
    ViewModel::Fields(binder);
}

void DuelsHeaderTurnPipVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _state.Set(Model()->State);
    _isPlayerTurn.Set(Model()->IsPlayerTurn);
    _isOvertime.Set(Model()->IsOvertime);
}

// ---- Setup ----

LexaroHeaderVM::LexaroHeaderVM() = default;
LexaroHeaderVM::~LexaroHeaderVM() = default;

void LexaroHeaderVM::PreInit() {
    // Holds avatars back until ShowPlayers has put the players in place and sets this to true.
    _canLoadAvatar.Set(false);
    // The rack of the opponent is optional; a header without that grid skips this.
    if (_opponentRackGrid) _opponentRackGrid->Arrange(BoardTiles::RackPositions, /*height=*/1, TileLayer::UI);
}

// Call this after the model is bound, because OnModelReset, which runs during binding, sets both
// callbacks to null.
void LexaroHeaderVM::RegisterCallbacks(Action<> backPressed, Action<> outOfTime) {
    _onBackPressed = std::move(backPressed);
    _onOutOfTime = std::move(outOfTime);
}

void LexaroHeaderVM::InitExtraDataModelPair(HeaderExtraDataController& controller) {
    auto pair = controller.ModelControllerPair();
    // The model receives the extra data before the pair is published, and the controller's Init
    // comes last, when both are in place. A model must already be bound.
    Model()->InitExtraData(pair->Model);
    _extraDataModelController.Set(pair);
    controller.Init();
}

void LexaroHeaderVM::OnModelBind() {
    ViewModel::OnModelBind();
    // Clears the clock, pips, locks and subscriptions of an earlier match before anything is set
    // for the new one.
    OnModelReset();
    auto& model = *Model();
    GameMode = model.Game.GameMode;
    _lexaroRulesType.Set(model.Game.LexaroRulesType);
    _isEducationGame.Set(GameModeExtensions::IsCoached(GameMode));
    // With more than two players, the seats are too narrow for the gems.
    _hasPurse.Set(
        !model.Game.ShowLogo && model.Game.LexaroRulesType != LexaroRulesType::MULTIPLAYER_TURNBASED);
    ShowGems();
    Service<ITriggerService> triggers;
    // The button for information on boosts needs a match with boosters and content behind its
    // trigger. The mode and a running FTUE game can still hide it below.
    bool hasBoostInfo = !model.Game.ShowLogo && triggers->HasContentFor(Triggers::ClickInfoLexaroBoosts);
    _isBoostInfoVisible.Set(
        hasBoostInfo && GameModeExtensions::CanShowBoostInfo(GameMode) && !triggers->FtueGameRunning());
    _targetScoreMeter.Set(model.TargetScoreMeter);
    _targetScore.Set(model.TargetScoreMeter ? model.TargetScoreMeter->TargetScore : 0);
    _chatRoomId.Set(model.Game.ChatRoomId);
    _gameLocale.Set(model.Game.GameLocale);
    ShowDictionaries(_dictionaries, model.Game.GameLocale);
    // Stays UNKNOWN until SetWinningPlayer reports a result.
    _gameStatus.Set(MatchSummaryWinStates::UNKNOWN);
    _matchOverViewingBoard.Set(false);
    _showDictionaryTooltip.Set(false);
    _quickReactionsState.Set(LexaroQuickReactionState::ALLOWED);
    _turnIndicatorHighlight.Set(LexaroTurnStatus::UNKNOWN);
    // Must precede ChangeBarState, which compares this status with the delayed one to see whether
    // the turn has passed on.
    _turnStatus.Set(model.CalculateTurnStatus());
    ChangeBarState(model.StartBoostState, model.StartOpponentState);
    // ChangeBarState can return before it reaches the delayed status, so it is brought into line
    // here. A match then starts with both values equal.
    _delayedTurnStatus.Set(_turnStatus);
    ResetTimer();
    SetButtonActions();
    SubscribeToEvents();
}

void LexaroHeaderVM::SetButtonActions() {
    _backButton.Set([this] {
        // The lock is checked at the moment of the press, so the button doesn't have to be set
        // again when navigation is locked or released.
        if (_onBackPressed && !_disableBackButton) _onBackPressed();
    });
    _chatButton.Set({this, &LexaroHeaderVM::OnChatButton});
    _boostInformation.Set({this, &LexaroHeaderVM::RequestBoostInformation});
    _toggleDictionaryTooltip.Set([this] { _showDictionaryTooltip.Set(!_showDictionaryTooltip); });
    _hideDictionaryTooltip.Set([this] { _showDictionaryTooltip.Set(false); });
    // A finished slide leaves the bar in its resting state. This goes through SetBoostBar, so
    // listeners to its event hear of it too.
    _onBoostBarEndAnimation.Set([this] { SetBoostBar(BarState::IDLE); });
}

void LexaroHeaderVM::SubscribeToEvents() {
    _boardLeaveHelper = std::make_unique<BoardLeaveHelper>(
        [this] {
            auto game = Service<ILexaroGameService>()->Game();
            // Holds while the back button is enabled. Once the game is over it holds even with the
            // button disabled, so the player isn't kept on a finished board.
            return !_disableBackButton || (game && game->GameDetailDto->IsGameOver());
        },
        ELeaveBoardPriority::MEDIUM);
    // The handlers capture this object and read its model, so the connections are kept in
    // _connections, which OnModelReset empties when the model is unbound.
    _connections += Service<ILivePVPService>()->OnFeatureAvailabilityChanged.Connect(
        [this](bool available) { SetLivePVPAvailability(available); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { ShowGems(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomUserMuteStateChanged>([this](auto&) { ShowChat(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPOnPendingInviteUpdatedEvent>(
        [this](auto&) { ShowChat(); });
    _connections += DomainEvents::RegisterDomainEventHandler<AdsBannerServiceInitializedEvent>([this](auto&) {
        // Once the banner service has started, the room for the tall header is asked for again.
        // Only the layout depends on the answer, so ShowLayout is called directly instead of
        // raising a change of the model.
        Model()->ExtensionVisible = Service<ILexaroGameService>()->CanShowTallHeader();
        ShowLayout();
    });
}

void LexaroHeaderVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    OnModelReset();
}

void LexaroHeaderVM::OnModelReset() {
    // This runs when a model is bound as well as when it is unbound, so callbacks last for one
    // binding only.
    _onBackPressed = _onOutOfTime = _onChat = nullptr;
    // Stops the running clock, which would otherwise go on reading a model that is no longer
    // there.
    TriggerTimerActive(false);
    _timePercent.Set(1);
    _selfTurnPips.Clear(false);
    _opponentTurnPips.Clear(false);
    IsLocalScoreAnimationLocked = false;
    EnableNavigationalButtons();
    _boardLeaveHelper = nullptr;
    _connections = {};
}

// ---- Showing the model ----

void LexaroHeaderVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // The players come first: ShowPlayers sets _isMultiplayerGame, _hasThreeOpponents,
    // _isSearchingOpponent and _isVisibleBot, which ShowLayout and ShowChat then read.
    ShowPlayers();
    ShowTurn();
    ShowLayout();
    ShowChat();
}

void LexaroHeaderVM::ShowPlayers() {
    auto& model = *Model();
    auto showPlayer = [](Observable<Ref<LexaroPlayerModel>>& shown, const Ref<LexaroPlayerModel>& player) {
        if (shown.Value() != player) shown.Set(player);
    };
    showPlayer(_self, model.Self());
    // While the score is counting up tile by tile, the model's total would jump ahead of the
    // animation, so LocalRackUp writes the text until the lock is released.
    if (!IsLocalScoreAnimationLocked) _selfScore.Set(model.CalculateSelfScore());

    auto& players = model.Players;
    // Entry 0 has no opponent's seat, because seat 0 belongs to the player. players[1] goes to
    // _opponents[0], players[2] to _opponents[1], and so on until either the players or the seats
    // run out.
    for (size_t i = 1; i < players.size() && i <= _opponents.size(); ++i) {
        auto& seat = _opponents[i - 1];
        showPlayer(seat.player, players[i]->LexaroPlayerModel);
        seat.name.Set(NameOf(players[i]->LexaroPlayerModel));
        seat.score.Set(model.CalculateOpponentScore(players[i]));
        seat.status.Set(StatusOf(*players[i]));
        seat.hasLeft.Set(players[i]->HasLeft());
    }
    // In a match of two the list is empty, and the opponent comes from Game. Only here can the
    // name carry a difficulty in brackets.
    if (players.empty()) {
        auto& seat = _opponents[0];
        showPlayer(seat.player, model.Opponent());
        seat.name.Set(WithDifficulty(NameOf(model.Opponent()), model.Game.AIDifficultyText));
        seat.score.Set(model.CalculateOpponentScore(model.Game.OpponentData));
        seat.status.Set(IsStillSearchingOpponent() ? PlayerStatus::SEARCHING : PlayerStatus::LOADED);
        seat.hasLeft.Set(false);
    }
    _hasOpponent.Set(model.Game.OpponentData != nullptr);
    // Counts the entries of the list including the player, so three or more make a multiplayer
    // game. The empty list of a match of two gives false.
    _isMultiplayerGame.Set(players.size() > 2);
    _hasThreeOpponents.Set(players.size() > 3);
    _isSearchingOpponent.Set(IsStillSearchingOpponent());
    // Carries more than bots: the model also sets it when the match has no chest for another
    // reason.
    _isVisibleBot.Set(model.ShowDailyPointChest);
    _canLoadAvatar.Set(true);
}

void LexaroHeaderVM::ShowGems() {
    // Read from the profile, not from the model, so it is refreshed on binding and on profile
    // events and not in OnModelUpdate.
    _gems.Set(Format("{0:N0}", Service<ILexaroProfileService>()->Self()->Gems));
}

bool LexaroHeaderVM::IsStillSearchingOpponent() const {
    // Looks for the id -1 exactly. An opponent that is null doesn't count as being searched for.
    return Model()->Game.OpponentData && Model()->Game.OpponentData->UserId == -1;
}

void LexaroHeaderVM::ShowTurn() {
    auto& model = *Model();
    _turnStatus.Set(model.CalculateTurnStatus());
    // The first turn that the board hasn't shown yet decides who appears to be on turn. The header
    // thus keeps pace with the board rather than with the game, which may be further on.
    auto pending = model.Game.PendingTurns.empty() ? nullptr : model.Game.PendingTurns.front();
    if (_matchOverViewingBoard || (model.Game.IsOver && !pending)) {
        // 0 means that nobody is on turn. SetPlayerTurn stores the seat plus one, so the player is
        // 1 and the opponents start at 2.
        _seatOnTurn.Set(0);
    } else {
        const int playerId =
            pending && pending->PlayerData ? pending->PlayerData->UserId : model.Game.CurrentPlayerId;
        // With a pending turn the player is forced: even someone who has left is shown while their
        // last turn plays.
        SetPlayerTurn(playerId, pending != nullptr);
    }
    _turnCount.Set(model.TurnCount);
    ShowPips(_selfTurnPips, model.SelfTurnPips);
    ShowPips(_opponentTurnPips, model.OpponentTurnPips);
    _isOvertime.Set(model.IsOvertime);
    _isDifficultyHard.Set(model.IsDifficultyHard);
    _level.Set(model.CurrentLevel);
    _timerModel.Set(model.TimerModel);
    if (_blitzHeaderModel.Value() != model.BlitzClocks) _blitzHeaderModel.Set(model.BlitzClocks);

    // Hides the old text first, because it may not fit the new arguments.
    _turnInfoState.Set(TurnInfoState::HIDDEN);
    _turnInfoArgs.Set(model.TurnInfoArgs);
    // The arguments are in place by now, so the new text never appears with those of the previous
    // one.
    _turnInfoState.Set(model.TurnInfoState);
    _errorTurnInfoArgs.Set(model.ErrorTurnInfoArg);
    _errorTurnInfoState.Set(model.ErrorTurnInfoState, true);
    // The toast suppresses only the look of an error. The reason and its argument are still
    // published above.
    _visibleTurnInfoState.Set(
        model.IsErrorOnToast() ? VisibleTurnInfoState::DEFAULT : model.VisibleTurnInfoState);
    const bool hasToPlayWord =
        model.TurnInfoState == TurnInfoState::YOUR_TURN || model.TurnInfoState == TurnInfoState::BUILD_ON;
    auto adventuresInfo = AdventuresInfoState::DEFAULT;
    // Takes the model's own error state, not the one masked for the toast, so this field reads
    // ERROR even while the toast shows the message.
    if (hasToPlayWord) {
        adventuresInfo = AdventuresInfoState::YOUR_TURN;
    } else if (model.VisibleTurnInfoState == VisibleTurnInfoState::ERROR) {
        adventuresInfo = AdventuresInfoState::ERROR;
    }
    _adventuresInfoState.Set(adventuresInfo);
}

void LexaroHeaderVM::ShowLayout() {
    _viewType.Set(Model()->ExtensionVisible ? ProfileViewType::VERTICAL : ProfileViewType::HORIZONTAL);
    using enum MultiplayerHUDLayout;
    const auto form =
        Model()->ExtensionVisible ? Service<IDisplayService>()->ScreenType() : ScreenForm::SHORT;
    // Remains for a short form, and for a medium one with fewer than three opponents. Without room
    // for the tall header the form counts as short, whatever the screen.
    auto layout = LAYOUT_COMMON;
    if (form == ScreenForm::EXTRA_TALL) {
        layout = LAYOUT_VERTICAL_EXTRA_LONG;
    } else if (form == ScreenForm::TALL) {
        layout = LAYOUT_VERTICAL_LONG;
    } else if (form == ScreenForm::MEDIUM && _hasThreeOpponents) {
        layout = LAYOUT_VERTICAL_4_PLAYERS;
    }
    _multiplayerHUDLayout.Set(layout, true);
    // Repeated here because the result also depends on _isMultiplayerGame and _isVisibleBot, which
    // the latest update may have changed.
    SetLivePVPAvailability(Service<ILivePVPService>()->IsOfferedInGame());
}

void LexaroHeaderVM::SetLivePVPAvailability(bool available) {
    // A multiplayer game counts as enabled even if the service doesn't offer the feature. That
    // also keeps the daily chest out of such games, because the chest shows only while this is
    // false.
    _isLivePVPFeatureEnabled.Set(available || _isMultiplayerGame);
    _showDailyPointChest.Set(!_isVisibleBot && !_isLivePVPFeatureEnabled);
    _useBoosterBarWithChest.Set(_isLivePVPFeatureEnabled);
}

// ---- Whose turn it is ----

void LexaroHeaderVM::ChangeBarState(BarState boost, BarState opponent) {
    using enum BarState;
    if (!Model()) return;
    bool showLogo = Model()->Game.ShowLogo;
    // The logo takes the place of the booster bar, so the state goes to one of the two and the
    // other stays hidden.
    _logoBarState.Set(showLogo ? boost : HIDDEN);
    SetBoostBar(showLogo ? HIDDEN : boost);
    _opponentBarState.Set(opponent);

    bool isZoom = boost == SLIDE_UP || boost == SLIDE_DOWN;
    // The bar slides right to come in and left to go out. A slide to the right while the state is
    // already IDLE brings no new turn, so the turn and the clock below stay untouched.
    bool isInPlaceAlready = (boost == SLIDE_RIGHT && _syncedTurnState == IDLE) ||
        (boost == SLIDE_LEFT && _syncedTurnState == HIDDEN);
    if (isZoom || isInPlaceAlready) return;
    _syncedTurnState.Set(boost, true);
    // The clock goes back to full only when the turn has really passed to the other side, not on
    // each movement of the bars.
    if (_delayedTurnStatus.Value() == _turnStatus.Value()) return;
    _delayedTurnStatus.Set(_turnStatus);
    ResetTimer();
}

void LexaroHeaderVM::SetBoostBar(BarState state) {
    // The event follows on every call, even when the state is the same as before.
    _boostBarState.Set(state, true);
    LexaroHeaderBoosterBarStateEvent::Raise(state);
}

void LexaroHeaderVM::SetPlayerTurn(int playerId, bool forceUser) {
    if (!Model()) return;
    auto& players = Model()->Players;
    auto& self = Model()->Game.SelfData;
    // In a match of two, whoever isn't the player sits in seat 1. With a list of players, the
    // position in the list replaces this value.
    int seat = self && self->UserId == playerId ? 0 : 1;
    if (!players.empty()) {
        auto findPlayer = [&](int id) {
            return std::ranges::find_if(players, [&](auto& player) { return player->UserId == id; });
        };
        auto player = findPlayer(playerId);
        // Someone who has left can't be on turn, so the turn service names the next active player,
        // unless the caller forces this one for a pending turn.
        if (player != players.end() && (*player)->HasLeft() && !forceUser) {
            auto next = Service<ILexaroTurnService>()->GetNextActivePlayerData(playerId);
            player = next ? findPlayer(next->UserId) : players.end();
        }
        // If the id isn't in the list or no active player follows, the turn indicator stays as it
        // was.
        if (player == players.end()) return;
        seat = int(player - players.begin());
    }
    // Opponents are stored from 0 while their seats start at 1, hence the subtraction. For the
    // player's own seat the last opponent's name stays in place.
    if (seat > 0 && seat <= int(_opponents.size())) {
        _nameOnTurn.Set(NameOf(_opponents[size_t(seat - 1)].player));
    }
    // For players[2] the seat is 2, the name comes from _opponents[1], and the published value is
    // 3.
    _seatOnTurn.Set(seat + 1);
}

void LexaroHeaderVM::SetWinningPlayer(ViewBoardStatus status, MatchSummaryWinStates state, int winnerId) {
    using enum MatchSummaryWinStates;
    // Set before the model raises its change, so that ShowTurn sees it and marks nobody as being
    // on turn.
    _matchOverViewingBoard.Set(true);
    _chatDisabled = false;
    _quickReactionsState.Set(status == ViewBoardStatus::ENABLED ? LexaroQuickReactionState::ALLOWED
                                                                : LexaroQuickReactionState::DISABLED);
    SetBoostBar(BarState::HIDDEN);
    _opponentBarState.Set(BarState::IDLE);
    _disableBackButton.Set(false);
    if (Model()) {
        // From here on the scores include the tiles left on the racks. This has to precede the
        // arguments below, which are read from the scores on display.
        Model()->AreRacksCounted = true;
        Model()->RaiseChange();
    }

    const auto winningSeat = std::ranges::find_if(_opponents,
        [=](auto& seat) { return seat.player.Value() && seat.player.Value()->UserId == winnerId; });
    // If none of the opponents won, as after a win of the player, the first opponent stands for
    // the other side.
    auto& opponent = winningSeat == _opponents.end() ? _opponents[0] : *winningSeat;
    std::vector<Text> arguments;
    // The texts take their arguments in different orders: a win or a draw starts with the player's
    // score, while a loss starts with the name and score of the winner.
    if (state == WIN || state == DRAW) arguments = {_selfScore, opponent.score};
    if (state == LOSE) arguments = {opponent.name, opponent.score, _selfScore};
    if (state != UNKNOWN) _syncedTurnState.Set(state == LOSE ? BarState::HIDDEN : BarState::IDLE);
    _gameStatusArgs.Set(arguments);
    // Set after the arguments, so the text of the result finds the right ones when it appears.
    _gameStatus.Set(state);
}

// ---- The clock ----

void LexaroHeaderVM::TriggerTimerActive(bool on) {
    _timerActive = on;
    // Switching the clock on or off also ends any pause. TriggerTimerPause does the actual
    // starting and stopping.
    TriggerTimerPause(false);
}

void LexaroHeaderVM::TriggerTimerPause(bool paused) {
    // Stops the old routine in either case, so no two clocks run side by side. Resuming measures
    // from the same EndTurnTime, so a pause halts the display but doesn't give the player more
    // time.
    _timerRoutine.Stop();
    if (!paused && _timerActive && Model() && Model()->EndTurnTime) _timerRoutine = Start(RunTimer());
}

void LexaroHeaderVM::ResetTimer() {
    // Shows a full bar and the whole time limit. A clock that is still running isn't stopped and
    // overwrites both at its next step.
    _timePercent.Set(1);
    _secondsLeft.Set(Model()->CalculateTimeString(int(Model()->TimeLimit)));
}

Routine LexaroHeaderVM::RunTimer() {
    // The end and the owner of the turn are read once, so a change to either needs a restart of
    // the clock.
    DateTime end = *Model()->EndTurnTime;
    bool isOwnTurn = _turnStatus == LexaroTurnStatus::SELF;
    while (true) {
        // Measured afresh from the device's clock at each step, so late or skipped frames don't
        // add up to an error.
        const double left = (end - Clock::Instance()->DeviceTime()).TotalSeconds();
        if (left < 0) break;
        int seconds = RoundToInt(left);
        _secondsLeft.Set(Model()->CalculateTimeString(seconds));
        // With a limit of 30 and 12 seconds left, the bar stands at 0.4. It is held at 1 if more
        // time is left than the limit, which also avoids a division when the limit is 0.
        _timePercent.Set(left < Model()->TimeLimit ? float(left / Model()->TimeLimit) : 1);
        if (isOwnTurn && seconds <= _finalSecondsTickerSound) {
            // The loop passes several times within one second, so the last value is remembered and
            // the tick sounds once for each new second.
            const int lastRaised = std::exchange(_lastSecondRaised, seconds);
            if (lastRaised != seconds) _secondHasPassed.Raise();
        }
        co_await Seconds(0.15);
    }
    _timePercent.Set(0);
    // Cleared before the callback, because the callback may start the next clock, and clearing the
    // flag afterwards would undo that. A clock that is stopped early doesn't get here, so it
    // doesn't report that the time is up.
    _timerActive = false;
    if (_onOutOfTime) _onOutOfTime();
}

// ---- Counting up the score ----

Vec2 LexaroHeaderVM::SelfPipFlyUp() const {
    // Without a marked place for the flying points, the header's own position serves instead.
    return (_selfPipFlyUp ? _selfPipFlyUp.Get() : Place())->WorldPosition().Flat();
}

void LexaroHeaderVM::LocalRackUp(int score, bool isFirstTileAnimating, bool isLastTileAnimating) {
    if (!Model()) return;
    // Counts on from the text on display, not from the model, which may already hold the whole
    // word. "120" and a tile worth 6 give 126; a text that isn't a number counts as 0.
    int countedScore = ParseNumber<int>(_selfScore.Value()).value_or(0) + score;
    _selfScore.Set(Concat(countedScore));
    SwitchOffAndOn(_rackUpAnimate);
    // The daily points belong to the turn as a whole, so they are announced once, with the first
    // tile.
    if (isFirstTileAnimating) ShowDailyPoints();
    if (isLastTileAnimating) {
        auto& self = Model()->Game.SelfData;
        const bool wasLocked = std::exchange(IsLocalScoreAnimationLocked, false);
        // After the last tile the model takes over again, but only if its score has caught up.
        // With 134 counted and 120 still in the model, the text stays at 134 instead of dropping
        // back until a later update.
        if (wasLocked && self && self->Score >= countedScore) _selfScore.Set(Model()->CalculateSelfScore());
        _rackupEnd.Raise();
    }
    // A meter may have counted the whole word already, so it is set back before this tile's points are added.
    GameScoreUpdatedEvent::Raise(countedScore - score, /*IsAdditive=*/false);
    // For a tile worth 6 that brings the count to 126, listeners first receive 120 as the total
    // and then 6 to add.
    GameScoreUpdatedEvent::Raise(score, /*IsAdditive=*/true);
}

void LexaroHeaderVM::ShowDailyPoints() {
    Service<IDailyPointChestService> chest;
    auto challenge = chest->CurrentChallenge();
    // Nothing moves without points from this turn, without a current challenge, or while the chest
    // service is offline.
    if (Model()->DailyPointsEarned == 0 || !challenge || !chest->IsOnline()) return;
    SwitchOffAndOn(_firstRackUpAnimate);
    // Sends the points earned and the expected total as SetLexaroTurnData worked them out, so the
    // chest can be shown at its new value ahead of its own progress.
    ChallengeUpdatedLocalEvent::Raise(
        challenge->Id(), Model()->DailyPointsEarned, Model()->DailyPointsExpected);
}

// ---- Buttons ----

void LexaroHeaderVM::EnableNavigationalButtons() {
    // The three flags are switched together, here and in DisableNavigationalButtons.
    // SetWinningPlayer, in contrast, releases only the back button.
    _isNavigationLocked.Set(false);
    _disableBackButton.Set(false);
    _disableProfileButton.Set(false);
}

void LexaroHeaderVM::DisableNavigationalButtons() {
    _isNavigationLocked.Set(true);
    _disableBackButton.Set(true);
    _disableProfileButton.Set(true);
}

void LexaroHeaderVM::SetChatDisabled(bool disabled) {
    // While an opponent for a match of two is being searched for, a request to disable the chat
    // isn't stored. ShowChat disables it during the search anyway, and the chat opens by itself
    // once the opponent is found.
    _chatDisabled = disabled && (_isMultiplayerGame || !_isSearchingOpponent);
    if (Model()) ShowChat();
}

void LexaroHeaderVM::ShowChat() {
    // A missing opponent blocks the chat only in a match of two. In a larger game the others can
    // already talk.
    _disableChat.Set(_chatDisabled || (!_isMultiplayerGame && _isSearchingOpponent));
    Service<IChatRoomLexaroService> chat;
    _hasChat.Set(chat->IsAvailable() && Model()->Game.OpponentData);
    _muteChat.Set(chat->IsSilenced(Model()->Game.ChatRoomId));
    _isInvitedLive.Set(Service<ILivePVPService>()->IsInviteHeld());
}

void LexaroHeaderVM::OnChatButton() {
    // A held invitation to a live match takes precedence: the same button then shows it instead of
    // opening the chat.
    if (Service<ILivePVPService> live; live->IsInviteHeld()) return live->ShowHeldInvite();
    auto opponent = Model() ? Model()->Game.OpponentData : nullptr;
    // Only a match of two depends on whether the one opponent can chat; if not, or if there is
    // none yet, a tooltip says so. A larger game goes straight to the callback.
    if (!_isMultiplayerGame && !(opponent && opponent->CanChat())) {
        _triggerDisabledChatTooltip.Raise();
    } else if (_onChat) {
        _onChat();
    }
}

void LexaroHeaderVM::RequestBoostInformation() {
    // Without a connection the press does nothing.
    if (NetworkHealthHelper::IsInternetReachable()) {
        Service<ITriggerService>()->CheckTrigger(Triggers::ClickInfoLexaroBoosts);
    }
}

// ---- Fields for screen files ----

void LexaroHeaderVM::Describe(PartFields& f) {
    PART_FIELDS(f, LexaroHeaderVM, _selfPipFlyUp, _opponentRackGrid, _finalSecondsTickerSound);
}

void LexaroHeaderVM::Fields(ObservableBinder& binder) {
    // The names are written out because they follow no single pattern: the first seat has
    // "_opponent" but "_opponent1Status". The columns must keep the order player, name, score,
    // status, hasLeft, and there must be a row for each seat in _opponents.
    static constexpr std::string_view seatFields[][5] = {
        {"_opponent", "_opponentName", "_opponentScore", "_opponent1Status", "_opponent1HasLeft"},
        {"_opponent2", "_opponent2Name", "_opponent2Score", "_opponent2Status", "_opponent2HasLeft"},
        {"_opponent3", "_opponent3Name", "_opponent3Score", "_opponent3Status", "_opponent3HasLeft"},
    };
    for (size_t i = 0; i < _opponents.size(); ++i) {
        auto& [player, name, score, status, hasLeft] = seatFields[i];
        binder.Field(player, _opponents[i].player);
        binder.Field(name, _opponents[i].name);
        binder.Field(score, _opponents[i].score);
        binder.Field(status, _opponents[i].status);
        binder.Field(hasLeft, _opponents[i].hasLeft);
    }
    SCREEN_FIELDS(binder, _self, _selfScore, _gems, _hasPurse, _seatOnTurn, _nameOnTurn, _hasOpponent,
        _isMultiplayerGame, _hasThreeOpponents, _isSearchingOpponent, _isVisibleBot, _canLoadAvatar,
        _rackUpActive, _rackUpAnimate, _firstRackUpAnimate, _rackupEnd);

    SCREEN_FIELDS(binder, _turnStatus, _turnIndicatorHighlight, _delayedTurnStatus, _boostBarState,
        _opponentBarState, _logoBarState, _syncedTurnState, _onBoostBarEndAnimation, _turnInfoState,
        _turnInfoArgs, _errorTurnInfoState, _errorTurnInfoArgs, _visibleTurnInfoState, _adventuresInfoState);

    SCREEN_FIELDS(binder, _turnCount, _selfTurnPips, _opponentTurnPips, _timePercent, _secondsLeft,
        _secondHasPassed, _roundExtended, _onReachScoreMoved, _timerModel, _blitzHeaderModel,
        _targetScoreMeter, _targetScore, _level, _gameRoundStatus, _isOvertime, _isDifficultyHard);

    SCREEN_FIELDS(binder, _gameLocale, _lexaroRulesType, _gameStatus, _gameStatusArgs, _matchOverViewingBoard,
        _isEducationGame, _viewType, _multiplayerHUDLayout, _isLivePVPFeatureEnabled, _showDailyPointChest,
        _useBoosterBarWithChest, _extraDataModelController);

    SCREEN_FIELDS(binder, _backButton, _boostInformation, _hideDictionaryTooltip, _toggleDictionaryTooltip,
        _chatButton, _disableBackButton, _isNavigationLocked, _disableProfileButton, _isBoostInfoVisible,
        _showDictionaryTooltip, _hasChat, _disableChat, _muteChat, _isInvitedLive, _dictionaries, _chatRoomId,
        _quickReactionsState, _triggerDisabledChatTooltip);
    ViewModel::Fields(binder);
}

}
