// The board manager of an adventure's levels. It adds special squares, the word finder, tutorials and the
// ways in which a level ends to the ordinary board manager.
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/api/hint_service.h"
#include "match/hud/header_vm.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_boosts.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "modes/adventures/adventures_service.h"
#include "modes/adventures/board_views.h"
#include "modes/adventures/popups.h"
#include "modes/adventures/special_squares.h"
#include "modes/api/arena_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/round_extension_service.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

namespace {

using enum BoardManagerStates;
using Popups = Service<IPopupsService>;

// The word finder, a booster. It lights every square on which a word can be laid. A tap on one of them lays
// such a word.
class VadiRiveerController {
public:
    // The manager passes itself in while it is being constructed. Its Board belongs to the base
    // class and therefore exists already. The connection is the last member, so it ends before the
    // list that its handler uses.
    explicit VadiRiveerController(BoardManager& manager) : _manager(manager) {
        _resetConnection = manager.Board.Boosts.OnReset.Connect([this] { RemoveHighlight(); });
    }

    // Has three outcomes: a word chosen earlier is laid again, a second press puts the lights out,
    // and otherwise a search begins. If the search gives no word, nothing lights up.
    void UseBoost(LexaroBoostModel& boost) {
        auto& boosts = _manager.Board.Boosts;
        if (boosts.LastSelectedWord()) {
            // The player has already chosen a word for this rack. The same word is laid again.
            boosts.VadiRiveerSelectBoost(boost, 0);
            return;
        }
        if (!_highlightedSquares.empty()) return RemoveHighlight();
        auto word = boosts.RadarBoost(boost);
        if (word) Highlight(word->CalculateTileIndicies(WordRequestType::VALID));
    }
    // Returns whether a word was laid.
    bool TrySelectWord(int square) {
        auto boost = FindBoost();
        // A tap beside the lit squares returns false, and the caller then treats it as an ordinary
        // tap on the board.
        if (!boost || std::ranges::count(_highlightedSquares, square) == 0) return false;
        // If no word can be laid, the squares stay lit and the player can pick another one.
        if (!_manager.Board.Boosts.VadiRiveerSelectBoost(*boost, square)) return false;
        RemoveHighlight();
        return true;
    }
    void RemoveHighlight() {
        // This makes repeated calls harmless to the display: state changes, tile moves and resets
        // all lead here, mostly with nothing lit. The list is emptied before the services are
        // told, so a call that comes back during the notifications ends here too.
        if (_highlightedSquares.empty()) return;
        Highlight({});
        _manager.Board.Boosts.HideRadar();
        if (auto boost = FindBoost()) boost->ToggleStatus = false;
        _manager.GameService->Boosts().Refresh();
    }

private:
    Ref<LexaroBoostModel> FindBoost() const {
        return _manager.GameService->Boosts().GetBoostByType(BoostType::VadiRiveerBoost);
    }
    void Highlight(std::vector<int> squares) {
        // The list is stored before the loop because CalculateHighlight() needs the whole set, not
        // just the square at hand. Squares outside the set are reset, so one call replaces the
        // previous lights completely.
        _highlightedSquares = std::move(squares);
        for (auto& square : _manager.Board.Squares.Squares) {
            const bool isLit = std::ranges::count(_highlightedSquares, square->Index);
            square->SetLayer(isLit ? SquareLayer::HIGHLIGHT : SquareLayer::DEFAULT);
            if (isLit) {
                square->CalculateHighlight(_highlightedSquares);
            } else {
                square->ResetHighlight();
            }
        }
        _manager.SetBoardDarken(!_highlightedSquares.empty());
    }

    BoardManager& _manager;
    // An empty list means that the finder is off. There is no separate flag that would have to
    // agree with it.
    std::vector<int> _highlightedSquares;
    Connection _resetConnection;
};

// Steers a level through the states of the ordinary manager. States with a course of their own are
// handled here and lead on by ChangeState(); the rest go to the base class.
class AdventuresBoardManager final : public BoardManager {
public:
    using BoardManager::BoardManager;

    void StartRound() override { StartInState(BeginLevel()); }
    void OnVadiRiveerPressed(LexaroBoostModel& boost) override { _finder.UseBoost(boost); }
    void OnRecallPressed(Function<void()> onRecall, TileAnimationType anim) override {
        // SNAP means that a panel is opening over the board.
        if (anim == TileAnimationType::SNAP) _finder.RemoveHighlight();
        BoardManager::OnRecallPressed(std::move(onRecall), anim);
    }

private:
    void StateChanged() override;
    void LeaveBoard() override { LeaveLevel(/*triesAgain=*/false); }

    void Load();
    Routine BeginLevel();
    void LaunchTutorials(bool isAfterTurn);
    void RestartIdleTimer();
    Routine ShowBoosterHint();

    Routine ReachFinishLine();
    Routine EndTurnAnimations();
    void TilesComplete();

    void RoundOver();
    void OfferToKeepGoing();
    Routine GiveUp();
    Routine GameOver();
    bool HandleEventOver();
    Routine ShowEventOver();
    void OnNetworkHealth(bool isReachable);
    void LeaveLevel(bool triesAgain);

    const DataParcels& Parcels() const { return Board.Rules().Game->Data; }
    bool HasTargetGoal(WinningCondition goal) const;
    bool HasCompletedGoal(WinningCondition goal) const;
    bool HasWon() const;
    AdventuresShortfall Shortfall() const;

    const Ref<AdventuresService> _adventures = GetAdventuresService();
    const Ref<AdventuresHeaderExtraDataController> _goals = Make<AdventuresHeaderExtraDataController>();
    VadiRiveerController _finder{*this};
    Panel<FlyingTilesVM> _flyingTiles;
    // The second handle also serves as a flag: while its routine runs, the end of the adventure
    // has been noticed and other popups have to give way.
    RoutineHandle _idleRoutine, _eventOverRoutine;
    bool _isResultCounted = false;  // the adventure's lobby knows how the level has ended
    // Handlers that capture this manager. They live from Load() to UNLOAD, and the console
    // commands with them.
    Connections _levelConnections;
};

// A case that returns keeps the base class out of that state, while a break lets it do its part at
// the end. Load() is special: it calls the base class itself, in the middle of its own work.
void AdventuresBoardManager::StateChanged() {
    // The lights have to survive READY_SELF_PLAYER, since that is where the player taps a lit
    // square. Other moves through the states put them out.
    if (!IsIn(READY_SELF_PLAYER, UNLOAD, UNLOADING_FINISHED)) _finder.RemoveHighlight();
    // When the time is up, the notice replaces the offer, so nobody pays for more turns in an
    // adventure that has ended.
    if (IsIn(OVERTIME) && HandleEventOver()) return;
    switch (State()) {
        case LOADING: return Load();
        case TILES_CELEBRATION: return StartInState(ReachFinishLine());
        case END_TURN_ANIMATIONS: return StartInState(EndTurnAnimations());
        case TILES_COMPLETE: return TilesComplete();
        case ROUND_OVER: return RoundOver();
        case OVERTIME: return OfferToKeepGoing();
        case GAME_OVER: return StartInState(GameOver());
        case END_TURN:
            if (!Board.IsGameOver()) LaunchTutorials(/*isAfterTurn=*/true);
            break;
        case READY_SELF_PLAYER:
            // The connection may have been lost while a word was shown.
            OnNetworkHealth(NetworkHealthHelper::IsInternetReachable());
            RestartIdleTimer();
            HandleEventOver();
            break;
        case UNLOAD:
            // A link may have led the player away before GameOver() could count the result.
            if (Board.IsGameOver() && !_isResultCounted) _adventures->SyncAfterResult(Board.GameId());
            // The handlers go before the views. Otherwise a late signal about flying tiles could
            // load the panel again after it was destroyed.
            _levelConnections.Clear();
            _flyingTiles.Destroy();
            if (Views.Board) Views.Board->RegisterTapCallback(nullptr);
            Service<IMinigameMusic>()->PlayOutro();
            break;
        default: break;
    }
    BoardManager::StateChanged();
}

// ---- Goals ----

bool AdventuresBoardManager::HasTargetGoal(WinningCondition goal) const {
    auto conditions = GetParcel<WinningConditionsDataParcel>(Parcels());
    // The goals are bits, so one level can have several: with both bits set, the answer is true
    // for the score and for the finish line. A record without this parcel counts as a level with a
    // score goal alone.
    return conditions ? int(conditions->TargetConditions) & int(goal)
                      : goal == WinningCondition::TARGET_SCORE;
}

bool AdventuresBoardManager::HasCompletedGoal(WinningCondition goal) const {
    auto conditions = GetParcel<WinningConditionsDataParcel>(Parcels());
    // Without the parcel there are no reached bits to read, so the score goal counts as completed
    // once the game is won.
    return conditions ? int(conditions->ReachedConditions) & int(goal)
                      : goal == WinningCondition::TARGET_SCORE && HasWon();
}

bool AdventuresBoardManager::HasWon() const {
    // A reason counts only when the game is over as well. Giving up and running out of turns are
    // no wins.
    const auto reason = Board.Rules().Game->GameOverReason;
    return Board.IsGameOver() &&
        (reason == GameOverReason::WINNING_CONDITIONS_REACHED ||
            reason == GameOverReason::TARGET_SCORE_REACHED);
}

AdventuresShortfall AdventuresBoardManager::Shortfall() const {
    auto target = GetParcel<TargetScoreDataParcel>(Parcels());
    AdventuresShortfall shortfall;
    // A level has a single player, so the first one is the player.
    shortfall.CurrentScore = Board.Rules().Game->Players.front()->Score;
    // Zero stands for a level without a target score. RoundOver() checks for it before it divides.
    shortfall.TargetScore = target ? target->TargetScore : 0;
    shortfall.HasFinishLine = HasTargetGoal(WinningCondition::FINISH_LINE);
    // The path is measured only while the finish line is still missing. In other cases the field
    // keeps its default.
    if (shortfall.HasFinishLine && !HasCompletedGoal(WinningCondition::FINISH_LINE)) {
        shortfall.ShortestFinishLinePathLength = SquaresToFinishLine(Board.Tiles);
    }
    return shortfall;
}

// ---- The beginning of a level ----

void AdventuresBoardManager::Load() {
    auto& adventure = *_adventures->Climb.Model;
    _adventures->Hearts.OnLevelOpened(Board.IsGameOver());
    // The level in the game's own record goes first. The adventure's current level is used only if
    // the record has none.
    Hud.Header->CurrentLevel =
        Game->AdventureDataParcel ? Game->AdventureDataParcel->Level : adventure.CurrentLevel();
    Hud.Header->IsDifficultyHard = adventure.Difficulty == AdventuresDifficulty::HARD;
    Hud.Header->TimerModel = adventure.TimerModel;
    _goals->Model->HasScoreGoal = HasTargetGoal(WinningCondition::TARGET_SCORE);
    _goals->Model->HasFinishLineGoal = HasTargetGoal(WinningCondition::FINISH_LINE);
    _goals->Model->IsFinishGoalLineCompleted = HasCompletedGoal(WinningCondition::FINISH_LINE);
    // The models above are filled before the base class loads the board, and the views below are
    // used only after it. Moving either part across this call would break that order.
    BoardManager::StateChanged();
    Views.Header->InitExtraDataModelPair(*_goals);
    // The finder gets each tap first. What it doesn't use goes on to typing, so a tap on an unlit
    // square still works while others are lit.
    Views.Board->RegisterTapCallback(Guard([this](int square) {
        if (!_finder.TrySelectWord(square)) Typing.OnSquareClicked(square);
    }));

    _levelConnections += Board.Tiles.OnTileMove.Connect([this](auto&) {
        _finder.RemoveHighlight();
        RestartIdleTimer();
    });
    _levelConnections +=
        Board.Tiles.OnFlyingTiles.Connect([this](const std::vector<FlyingGoldenTileModel>& flights) {
            // The list is copied into the callback because the panel may finish loading after the
            // signal has returned.
            _flyingTiles.WhenLoaded(*Views.Panels, [flights](FlyingTilesVM& view) { view.Show(flights); });
        });
    // An update can show that time is up. In other states it is left alone, because
    // READY_SELF_PLAYER, OVERTIME and GameOver() check again.
    _levelConnections += adventure.OnChange([this] {
        if (IsIn(READY_SELF_PLAYER, OVERTIME)) HandleEventOver();
    });
    _levelConnections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& health) { OnNetworkHealth(health.IsReachable()); });

    auto endLevel = [this](GameStatus status, GameOverReason reason) {
        Board.EndSoloGame(status, reason);
        Rounds.RoundOver();
    };
    _levelConnections += GameConsole::AddCallback(
        "adventures-win-game",
        [endLevel] { endLevel(GameStatus::Won, GameOverReason::WINNING_CONDITIONS_REACHED); },
        "Wins the level");
    _levelConnections += GameConsole::AddCallback(
        "adventures-lose-game", [endLevel] { endLevel(GameStatus::Resigned, GameOverReason::USER_RESIGNED); },
        "Gives the level up");
    _levelConnections += GameConsole::AddCallback(
        "adventures-reshuffle-tiles",
        [this] {
            // The turn is told only if the board really dealt new tiles.
            if (Board.Reshuffle()) Turn.OnReshuffle();
        },
        "Deals a new rack, as if this one had no move");
}

// Begins the round once the popup with the level's intro has closed.
Routine AdventuresBoardManager::BeginLevel() {
    if (Popups()->IsPopupOpen()) {
        // The wait has a limit, so a popup that doesn't close can't keep the round from beginning.
        co_await Until([] { return !Popups()->IsPopupOpen(); }, BoardTiming::LoadingLimit);
    }
    Service<INavigationService>()->ClearBackNavigationView();
    Service<IDisplayService>()->EnableHighFPS(1);
    Service<IMinigameMusic>()->PlayIntro();
    if (!Board.IsGameOver()) LaunchTutorials(/*isAfterTurn=*/false);
    ChangeState(INSTANT_ROUND_START);
}

// ---- Tutorials and hints ----

// Asks for all tutorials that fit the level. The first one that the player hasn't seen yet runs.
void AdventuresBoardManager::LaunchTutorials(bool isAfterTurn) {
    using enum FtueSequences;
    // Squares have two tutorials each, one for before a turn and one for after it. Nothing is
    // asked for when the board lacks the square.
    auto launchTutorial = [&](bool isPresent, FtueSequences beforeTurn, FtueSequences afterTurn) {
        if (isPresent) LaunchAdventuresFtue(isAfterTurn ? afterTurn : beforeTurn);
    };
    auto hasSquare = [this](SquareTemplate kind) {
        return std::ranges::count(
                   Board.Squares.Squares, kind, [](auto& square) { return square->Template; }) > 0;
    };
    RenameSquaresForFtue(Board.Tiles);
    auto& goals = *_goals->Model;
    // Goals are explained before a turn only, and ahead of the squares, so an unseen goal tutorial
    // wins. A finish line with a score goal gets ADVENTURES_FINISHLINESCORE, a finish line alone
    // ADVENTURES_FINISHLINE, and anything else the tutorial about the target score.
    if (!isAfterTurn) {
        if (!goals.HasFinishLineGoal) {
            LaunchAdventuresFtue(ADVENTURES_TARGET_SCORE_REACHED);
        } else {
            LaunchAdventuresFtue(goals.HasScoreGoal ? ADVENTURES_FINISHLINESCORE : ADVENTURES_FINISHLINE);
        }
    }
    launchTutorial(Board.Squares.NumMultipleStartingPoints() > 1, ADVENTURES_MULTIPLE_STARTING_SQUARES_A,
        ADVENTURES_MULTIPLE_STARTING_SQUARES_B);
    launchTutorial(
        hasSquare(SquareTemplate::Generator), ADVENTURES_SQUAREGENERATOR_A, ADVENTURES_SQUAREGENERATOR_B);
    launchTutorial(hasSquare(SquareTemplate::GoldenTile), ADVENTURES_GOLDENTILE_A, ADVENTURES_GOLDENTILE_B);
    launchTutorial(hasSquare(SquareTemplate::RandomPremiumSquare), ADVENTURES_RANDOMPREMIUMSQUARE_A,
        ADVENTURES_RANDOMPREMIUMSQUARE_B);
}

void AdventuresBoardManager::RestartIdleTimer() {
    // The old timer is stopped first, so two of them can't each show a hint.
    _idleRoutine.Stop();
    _idleRoutine = Start(ShowBoosterHint());
}

// Shows a hint about a booster when the player hasn't moved a tile for a while.
Routine AdventuresBoardManager::ShowBoosterHint() {
    Service<ITriggerService> triggers;
    auto isBusy = [&] {
        return triggers->FtueRunning() || GameService->Boosts().IsAnyBoosterInUse() ||
            !IsIn(READY_SELF_PLAYER);
    };
    do {
        // The lower limit keeps a setting of 0 from turning the loop into one without a pause: it
        // then waits 1 second. If the player is busy afterwards, another full interval passes
        // before the next check.
        co_await Seconds(std::max(1, Settings::AdventuresBoardIdleTime()));
    } while (isBusy());
    for (auto& hint : {Triggers::HintVadiRiveer, Triggers::HintBlankTile}) {
        // A hint is in the queue just for the length of its check, and is taken out before the
        // routine can return. The first one that passes ends the search, so the finder's hint goes
        // before the one for blanks.
        triggers->HintQueueToggle(hint, /*remove=*/false);
        const bool isShown = triggers->CheckTrigger(hint, /*callback=*/nullptr, /*allowDynamic=*/false);
        triggers->HintQueueToggle(hint, /*remove=*/true);
        if (isShown) co_return DomainEvents::Raise(HintCheckEvent{hint});
    }
}

// ---- After the animation of a word ----

Routine AdventuresBoardManager::ReachFinishLine() {
    SetBoardDarken(false);
    auto goals = _goals->Model;
    // All squares of the committed turn are searched, since any of its tiles may lie on the finish
    // line.
    const auto covered = Turn.CommittedTurn->CalculateTileIndicies(WordRequestType::ALL);
    auto finishSquare = std::ranges::find(covered, SquareModifier::FINISH_LINE,
        [this](int square) { return Board.Squares.GetSquare(square)->Modifier; });
    // On a line that was reached earlier, another word must not start the celebration again.
    // Load() sets the same flag for a level that is reopened.
    if (finishSquare != covered.end() && !goals->IsFinishGoalLineCompleted) {
        goals->FinishLineReached.Raise(*finishSquare);
        // The listener to the signal reports back through this flag. The limit lets the turn go on
        // even if no view answers.
        co_await Until([goals] { return goals->IsFinishGoalLineCompleted; }, BoardTiming::ZoomLimit);
    }
    ChangeState(END_TURN_ANIMATIONS);
}

Routine AdventuresBoardManager::EndTurnAnimations() {
    co_await BoardTiming::PacedSeconds(0.3);
    // Lives in the routine's frame and so lasts until its animations have run.
    EndTurnAnimationsController animations(Board);
    co_await animations.Run();
    ChangeState(TILES_COMPLETE);
}

void AdventuresBoardManager::TilesComplete() {
    auto turn = Turn.CommittedTurn;
    OnSquish(false);
    Board.Tiles.UpdateTileVisualHighlightState(
        turn->CalculateTileIndicies(WordRequestType::ALL), TileLayer::BOARD, false);
    const int newTiles = Board.UpdateRack(turn);
    // As long as play continues, the turn stays committed and the next state follows after the
    // time that the new tiles need. The same path serves a board that has to be reshuffled.
    if (!Board.IsGameOver() || Board.HasToReshuffle()) {
        return ChangeState(SHOW_AD, BoardTiming::RefillTime(newTiles));
    }
    // The local reference keeps the turn alive for EndTurn() below, after the shared one has been
    // cleared.
    Turn.CommittedTurn = nullptr;
    Views.Header->IsLocalScoreAnimationLocked = false;
    Board.EndTurn(turn);
    Board.ShowFinalScores();
    ChangeState(ROUND_OVER);
}

// ---- The end of a level ----

void AdventuresBoardManager::RoundOver() {
    SetToastsPaused(true);
    if (HasWon()) return ChangeState(GAME_OVER, BoardTiming::RoundOver);
    const auto shortfall = Shortfall();
    const float threshold = Settings::AdventuresSoCloseScoreThreshold();
    // The check for a positive target comes first and prevents a division by zero. Without the
    // casts, 90 of 100 would give 0 instead of 0.9. At a threshold of 0.9 this isn't close,
    // because the ratio must exceed it.
    const bool isClose =
        shortfall.TargetScore > 0 && float(shortfall.CurrentScore) / float(shortfall.TargetScore) > threshold;
    // Only a player who ran out of turns sees the notice. One who resigned near the target goes
    // the ordinary way.
    if (!isClose || Game->GameOverReason() != GameOverReason::RAN_OUT_OF_TURNS) return Rounds.GameRoundOver();
    Popups()->OpenPopup(AdventuresNotice::SoClose());
    ChangeState(Rounds.StateAfterRound(), BoardTiming::RoundOver);
}

static void ShowAdvertAtEnd(Action<> onOver) {
    // The result is ignored, so the level also ends properly when no advert was shown.
    Service<IAdsService>()->ShowInterstitial(
        AdsPlacement::ADVENTURES_END_INTERSTITIAL, [onOver](bool) { onOver(); });
}

void AdventuresBoardManager::OfferToKeepGoing() {
    auto offer = Make<AdventuresKeepGoingPopup::AdventuresConfig>(Board.Rules().Game, Shortfall());
    offer->ExtendCallback = Guard([this](Ref<RoundExtension> metadata, Ref<PurchaseItemModel> item) {
        Rounds.ExtendRound(*metadata, *item);
    });
    offer->RejectCallback = Guard([this] { StartInState(GiveUp()); });
    Popups()->DestroyAllPopups();
    Popups()->OpenPopup(offer, /*forceNew=*/false, Guard([this](PopupContent* opened) {
        // Without this, a popup that fails to open would leave the board in OVERTIME with nothing
        // to tap.
        if (!opened) ChangeState(GAME_OVER);
    }));
}

Routine AdventuresBoardManager::GiveUp() {
    // The offer has to be gone before the advert opens, or the two would overlap.
    co_await PopupsGone();
    ShowAdvertAtEnd(Guard([this] { ChangeState(GAME_OVER); }));
}

Routine AdventuresBoardManager::GameOver() {
    co_await Rounds.CloseGame();
    Views.Header->SetBackButtonDisabled(true);
    Service<IMinigameMusic>()->PlayOutro();
    Service<IGameDataService> games;
    // EndGame asks for the adventure again. The server has to know the end of this level by then, or it would
    // answer with the previous state.
    auto isResultKnown = [&] { return !games->HasPendingAction(Board.GameId()); };
    // The wait is limited, so the result may still be unknown afterwards. That is why it is asked
    // for again below.
    if (!isResultKnown()) co_await Until(isResultKnown, BoardTiming::ResultsLimit);
    // From here on, UNLOAD leaves the result alone. If the player is led away during the wait
    // above, the flag is still false and UNLOAD starts the sync instead.
    _isResultCounted = true;
    _adventures->Climb.EndGame(HasWon());
    if (isResultKnown()) {
        games->OnGameResultsShown(Board.GameId());
    } else {
        // The answer to EndGame() may be out of date in this case, so the adventure is updated
        // once more when the result has arrived.
        _adventures->SyncAfterResult(Board.GameId());
    }

    const Action<> leaveLevel = Guard([this] { LeaveLevel(/*triesAgain=*/false); });
    // Comes after the result has been counted, so a level that ends just as time runs out is still
    // reported.
    if (HandleEventOver()) co_return;
    // A lost level can't be tried again without a connection, so the player leaves at once.
    if (!HasWon() && !NetworkHealthHelper::IsInternetReachable()) co_return leaveLevel();
    // Starts as false. The button on the winner's card sets it, so that the end of this routine
    // doesn't leave the board while the advert is still to come. It is shared because the callback
    // may outlive this routine's frame.
    auto wasClosed = std::make_shared<bool>();
    Ref<PopupConfig> outcome;
    if (HasWon()) {
        outcome = AdventuresNotice::LevelWon(Guard([leaveLevel, wasClosed] {
            *wasClosed = true;
            ShowAdvertAtEnd(leaveLevel);
        }));
    } else {
        outcome = Make<AdventuresTryAgainPopup::Config>(
            Shortfall(), Guard([this] { LeaveLevel(/*triesAgain=*/true); }), leaveLevel);
    }
    Popups()->OpenPopup(outcome);
    co_await PopupsGone();
    // The popup couldn't be opened, or a link has removed it.
    if (!*wasClosed) leaveLevel();
}

// Once the adventure's time is over, tells the player and returns true.
bool AdventuresBoardManager::HandleEventOver() {
    // A routine that is running isn't started twice, so this can be called from every state.
    // Callers that get true drop their own popups.
    if (_adventures->Climb.Model->IsExpired() && !_eventOverRoutine.IsRunning()) {
        _eventOverRoutine = Start(ShowEventOver());
    }
    return _eventOverRoutine.IsRunning();
}

// Only this notice leads the player off the board. So if a link removes the notice, it opens again.
Routine AdventuresBoardManager::ShowEventOver() {
    Popups()->DestroyAllPopups();
    // The loop has no end of its own. The accept button leaves it by unloading the board.
    for (;;) {
        Popups()->OpenPopup(AdventuresNotice::EventOver(Guard([this] { LeaveLevel(/*triesAgain=*/false); })));
        co_await PopupsGone();
    }
}

void AdventuresBoardManager::OnNetworkHealth(bool isReachable) {
    // A loss of connection in other states is passed over here, because StateChanged() asks again
    // on entering READY_SELF_PLAYER.
    if (isReachable || !IsIn(READY_SELF_PLAYER)) return;
    _finder.RemoveHighlight();
    Sync.ShowConnectionPopup(/*waitsForOpponent=*/false);
}

// Unloads the board. The scene stays visible behind the popup that opens next.
void AdventuresBoardManager::LeaveLevel(bool triesAgain) {
    // Unloading may end this manager's life. The service is therefore copied first, and no member
    // is used after ForceUnload().
    auto adventures = _adventures;
    ForceUnload();
    // Time may have run out while the popup was open. Another try then leads to the lobby instead
    // of a level.
    if (triesAgain && adventures->HasActiveEvent()) {
        adventures->Lobby->OpenGame();
    } else {
        adventures->NavigateToAdventuresLobby();
    }
}

}

void RegisterAdventuresBoard() {
    // Both entries have to be made before a game in ADVENTURE mode is opened, since its board and
    // manager are created through these factories.
    CommonServiceFactory::Register<IAdventuresBoard, SpecialSquares>();
    BoardManagerFactory::Register<AdventuresBoardManager>(GameMode::ADVENTURE);
}

}
