// The members of BoardManager: each runs one stretch of a match, and asks the manager for the others.
#pragma once
#include "framework/shell/api/navigation_views.h"
#include "match/board/api/board_states.h"
#include "match/board/api/move_assessment.h"
#include "match/board/manager/panel.h"
#include "match/core/api/enums/tiles.h"
#include "match/summary/api/match_summary_enums.h"
#include "match/summary/api/mode_summary.h"

namespace Lexaro {

class BlankTileVM;
class BoardManager;
class BoardTooltipModel;
class DefinitionWindowModel;
class DefinitionWindowVM;
class GameLedgerAndTileBagVM;
class HamburgerVM;
class LexaroToastVM;
class MatchSummaryModel;
class MatchSummaryVM;
class TileModel;
class TileSwapModel;
class TileSwapVM;
struct GameButtonConfig;
struct LexaroTurnData;
struct PurchaseItemModel;
struct RoundExtension;
struct TransferTile;

class BoardFlow {
public:
    explicit BoardFlow(BoardManager& manager) : _manager(manager) {}
    BoardFlow(const BoardFlow&) = delete;

protected:
    BoardManager& _manager;
};

// The player's turn: tiles are laid and taken back, then played; or the player passes, gives up or runs out of time.
class TurnActions : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Ref<LexaroTurnData> Preview;  // the tiles as they lie
    Ref<LexaroTurnData> Committed;  // from the moment it is made until the server's record has it
    bool TurnPlayed = false;  // by the player's own choice, since the board was opened

    void GameReady();
    void OnTileMoved(const TileModel& moved);
    void UpdateTurnAttempt();
    void Recall(Function<void()> callback, TileAnimationType anim);
    void RecallPress();
    void SetAside();  // recalls them for as long as a panel covers the board
    void LayAgain();
    bool IsAside() const { return !_aside.empty(); }
    void ShufflePress(bool sortAlphabetically);
    void OnReshuffle();  // the rules have replaced a rack that had no move

    void PlayPress();
    void GamePlayAttempt(BoardGameplayAttemptFlags flags);
    void PassTurnAttempt(BoardGameplayAttemptFlags flags);
    void ForfeitPress();
    void OutOfTime();
    void End(const Ref<LexaroTurnData>& turn);  // one that laid no tiles
    void ResetSquaresAndTiles();

private:
    void ClearInvalidMarks();
    Routine AfterRecall(int tiles, Function<void()> callback);
    Routine ShowReshuffle();
    Routine Submit(BoardGameplayAttemptFlags flags);
    Ref<LexaroTurnData> TryAsItLies();
    void GamePlayInvalid(const LexaroTurnData& turn);
    void TryToPlayValidWord(bool forcedPlay, Action<> onFail);
    void GamePlayValid(bool forcedPlay);
    void AutoPass();
    void Resume();
    Routine AwaitConnection();
    Routine AwaitForfeit(Ref<LexaroTurnData> turn, Connection hold);
    Routine OutOfTimeWhenIdle();

    struct Aside {
        Ref<TileModel> tile;
        Text letter;
        int square;
    };
    std::vector<Aside> _aside;
    bool _rackRecalling = false;
    RoutineHandle _timeOut;
};

// Tiles go back into the bag, in place of a turn or by a booster.
class TileExchange : BoardFlow {
public:
    explicit TileExchange(BoardManager& manager);

    const Ref<TileSwapModel> Model;

    void OnSwapPressed();
    void Reopen(std::vector<Ref<TransferTile>> aside, Action<> showAssessment);
    void CheckSwapTiles();
    void DoSwapTiles(BoardGameplayAttemptFlags flags);
    void Cancel();
    bool Close();  // whether it was open
    void ForceHide();
    bool CoversBoard() const;
    bool IsSwapping() const { return _isSwapping; }  // from the move until it has been shown
    void Unload() { _panel.Destroy(); }

private:
    void Open(TileSwapVM& panel);
    void WillClose();
    void Closed();
    void LeaveToCoach();
    Routine ShowSwap(Ref<LexaroTurnData> turn, Connection hold);

    Panel<TileSwapVM> _panel;
    Connection _escrow;
    bool _isSwapping = false;
};

// From the dance of a played word to the moment when the turn is handed to the sync.
class EndOfTurn : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Routine TilesAnimate();
    Routine TilesCelebration();
    Routine TilesComplete();
    void ShowAd();
    Routine RewardQuests();
    void CheckTrigger();
    void EndTurn();
    void OnPopupsClosed();

private:
    bool IsInterruption() const;
    // a way on from the present state that does nothing once that is over
    Action<> Then(BoardManagerStates next);
};

// Keeps the board in step with the server, and decides whose turn it is.
class BoardSync : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Routine GameSync();
    void SyncComplete(bool foundTurn);
    void Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish);
    void BackgroundTurnPending(bool polling);
    void Reset();
    Routine ResetAfterRefusal();
    void ShowTurnMessage();  // when one is due
    void OfferOtherGames();  // while the others think

    void ShowConnectionPopup(
        bool waitsForOpponent, Action<> onReconnect = nullptr, Action<> onFail = nullptr);
    void CloseConnectionPopup();
    bool IsConnectionPopupShown() const { return _connectionPopupShown; }

    double PollingDelay() const;  // 0: the board waits to be told
    double SyncDelay() const;

private:
    void SwitchTurn();
    Routine ShowTray();
    void ForceTray();

    bool _refreshDeferred = false;  // one was asked for while a turn was being submitted
    bool _connectionPopupShown = false;
    bool _showsTray = true;  // against a practice bot, it comes only once
};

// Waits for what the others do, and shows it.
class OpponentsTurn : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void GameReadyOpponent();
    bool IsReplaying() const { return _replay.Running(); }
    bool AnswersAtOnce() const;

private:
    bool IsQuiet() const;
    Routine Idle();
    Routine Await();
    Routine Poll();
    Routine Replay(Ref<LexaroTurnData> turn);
    void Announce(const Ref<LexaroTurnData>& turn);

    RoutineHandle _replay;
};

// How a round begins and how it ends.
class Rounds : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void NoteDeepLink();  // while it still has its arguments
    void StartRound();
    void GameRoundStart();
    Routine GameTimedRoundStart();
    void GameInstantRoundStart();
    void TimedRoundStartFinished();

    void RoundOver();  // once the turn under way has been shown
    bool IsRoundOverStarted() const { return _roundOver.Running(); }
    void ShowGameOverMessage();
    void GameRoundOver();
    void TimedRoundOverFinished();
    BoardManagerStates AfterRound() const;
    void GameOvertime();
    void Extend(const RoundExtension& metadata, const PurchaseItemModel& bought);
    void GoOn() { _toldGameOver = false; }  // it wasn't the end after all
    Routine CloseGame();  // all that comes before its summary
    Routine GameOver();

private:
    Routine EndRound();
    Routine GiveUp();
    void ClearScreen();

    RoutineHandle _roundOver;
    bool _toldGameOver = false;
    bool _opensChat = false;
};

// A callback that only notes that it was called.
struct Answered {
    std::shared_ptr<bool> flag = std::make_shared<bool>();
    void operator()(auto&&...) const { *flag = true; }
};

// The summary of a finished match, and the ways off the board.
class MatchExit : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void ShowSummary();
    void ShowSummary(Ref<IModeSummary> ofMode);  // in place of the usual one; that one comes when it is null
    Action<ViewBoardStatus> ViewBoard(MatchSummaryWinStates result);
    Action<> Chat();  // null when there is none, as with the next
    Action<> Share(bool isDuel);

    // The server is waited for, but never for long.
    Routine AwaitResults();
    Routine BehindLoadingScreen(Answered answered);

    void OnRematchButton();
    void OnViewBoardFooter();
    void Unload();
    void LeaveBoard();
    void LeaveByKey();  // which is pressed too often to lead away at once
    void NavigateHome() { Leave(NavigationViews::LOBBY_HOME); }
    void Leave(NavigationViews view, const Text& id = "");

private:
    void Ask(const char* title, const char* description, GameButtonConfig leave);
    bool HasSummaryToShow() const;
    void Rematch();
    void SwitchView(ViewBoardStatus status, MatchSummaryWinStates result, bool canRematch);
    Routine Navigate(NavigationViews view, Text id);

    Ref<MatchSummaryModel> _summary;
    Panel<MatchSummaryVM> _summaryVM;
    Ref<IModeSummary> _modeSummary;
    bool _isViewingBoard = false;  // the finished one
    bool _asksFirst = false;
    RoutineHandle _leaving;
};

// What opens over the board, one at a time.
class BoardPanels : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void ToggleHamburgerPress(void (HamburgerVM::*ask)() = nullptr);  // what it begins with, if not the list
    void GameLedgerPress() { ToggleLedger(false); }
    void TileBagPress() { ToggleLedger(true); }
    void ChatPress();
    bool ChooseBlankLetter(const Text& letter);  // false: no blank waits for one
    void OpenBlankTile(const Ref<TileModel>& tile);
    bool IsChoosing() const { return bool(_choosing); }
    void OpenWordDefinition(const std::vector<Text>& words);
    void DefineWords(const Ref<DefinitionWindowModel>& words);  // all of a turn
    void ShowTooltip(const Ref<BoardTooltipModel>& tooltip);
    void ShowInvalidPlay();
    bool HideInvalidPlay();  // whether it was shown
    void CloseTooltip();

    bool CloseAllVMs(BoardFooterNav exclude = BoardFooterNav::NONE);  // whether any was open
    bool IsCovered() const;  // by menu, tile bag, history, the meaning of a word or the like
    void OnBackButton();
    void ChooseByKey(const Keystroke& key);  // what stands in the menu
    void SetNavigationDisabled(bool disabled);
    void UpdateBlackoutState();  // when a panel has opened or closed
    void Unload();

private:
    void OpenMenu(HamburgerVM& menu);
    Routine HandToMenu(Keystroke key);
    void ToggleLedger(bool tileBag);
    void ToggleQuickReactions();
    Routine DismissWhenRead(int seconds);

    Panel<HamburgerVM> _menu;
    Panel<GameLedgerAndTileBagVM> _ledger;
    Panel<BlankTileVM> _blankTile;
    Connection _choosing;  // while a blank has no letter
    Panel<DefinitionWindowVM> _definitionWindow;
    Panel<LexaroToastVM> _toast;
    bool _isCovered = false;
    RoutineHandle _reading;
};

}
