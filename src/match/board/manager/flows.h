// The parts of BoardManager. Each of them runs one phase of a match, and reaches the others through the
// manager. BoardManager::StateChanged says which function does the work of which state.
#pragma once
#include "base/awaited.h"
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

// The player's turn: laying tiles and taking them back, playing, passing, giving up, and running out of time.
class TurnActions : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Ref<LexaroTurnData> Preview;  // the laid tiles as a turn that isn't played yet, or null
    Ref<LexaroTurnData> CommittedTurn;  // the turn that was just made, until BoardSync finds it in the record
    bool HasPlayedTurn = false;  // false before the player's first turn here, and after an automatic pass

    void BeginTurn();
    void OnTileMoved(const TileModel& moved);
    void UpdateTurnAttempt();
    void RecallTiles(Function<void()> callback, TileAnimationType anim);
    void RecallPress();
    void SetTilesAside();  // recalls the laid tiles while a panel covers the board
    void LayTilesAgain();  // puts them back on the board
    bool HasTilesAside() const { return !_tilesSetAside.empty(); }
    void ShufflePress(bool sortAlphabetically);
    void OnReshuffle();  // called when a rack without a possible move has been replaced

    void PlayPress();
    void GamePlayAttempt(BoardGameplayAttemptFlags flags);
    void PassTurnAttempt(BoardGameplayAttemptFlags flags);
    void ForfeitPress();  // if the last turn isn't in the record yet, the player gives up after that
    void OutOfTime();
    void EndWithoutWord(const Ref<LexaroTurnData>& turn);
    void ResetSquaresAndTiles();

private:
    void ClearInvalidMarks();
    Routine CallAfterRecall(int tiles, Function<void()> callback);
    Routine ShowReshuffle();
    Routine SubmitWord(BoardGameplayAttemptFlags flags);
    Ref<LexaroTurnData> CreatePreview();
    void GamePlayInvalid(const LexaroTurnData& turn);
    void TryToPlayValidWord(bool forcedPlay, Action<> onFail);
    void GamePlayValid(bool forcedPlay);
    void AutoPass();
    void ResumeTurn();
    Routine ForfeitAfterTurn();
    Routine AwaitConnection();
    Routine AwaitForfeit(Ref<LexaroTurnData> turn, Connection inputBlock);
    Routine HandleOutOfTimeWhenIdle();

    // A laid tile that SetTilesAside() has recalled.
    struct TileSetAside {
        Ref<TileModel> tile;
        Text letter;
        int square;
    };
    std::vector<TileSetAside> _tilesSetAside;
    bool _isRecalling = false;
    RoutineHandle _timeOut, _forfeit;
};

// Exchanges the player's tiles for others from the bag. This takes a turn, unless a booster pays for it.
class TileExchange : BoardFlow {
public:
    explicit TileExchange(BoardManager& manager);

    const Ref<TileSwapModel> Model;

    void OnSwapPressed();
    void ReopenForCoach(std::vector<Ref<TransferTile>> tilesAside, Action<> showAssessment);
    void CheckSwapTiles();
    void DoSwapTiles(BoardGameplayAttemptFlags flags);
    void Cancel();
    bool Close();  // returns whether it was open
    void ForceHide();
    bool CoversBoard() const;
    bool IsSwapping() const { return _isSwapping; }  // until the exchange has been shown
    void Unload() { _panel.Destroy(); }

private:
    void OpenPanel(TileSwapVM& panel);
    void OnClosing();
    void OnClosed();
    void MakeRoomForCoach();
    Routine ShowSwap(Ref<LexaroTurnData> turn, Connection inputBlock);

    Panel<TileSwapVM> _panel;
    Connection _escrow;
    bool _isSwapping = false;
};

// What happens between a played word and BoardSync: the tiles are animated, adverts, quests and offers
// follow, and the turn ends.
class EndOfTurn : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Routine AnimateWord();
    Routine CelebrateWord();
    Routine RefillRack();
    void ShowAd();
    Routine RewardQuests();
    void CheckTrigger();
    void EndTurn();
    void OnPopupsClosed();  // goes on, even if the popup that the state waits for hasn't called back

private:
    bool WouldPopupInterrupt() const;
    // Returns a callback that goes on to the next state, unless the board has left the present one before.
    Action<> ContinueWith(BoardManagerStates next);
};

// Keeps the board in sync with the server, and switches between the players' turns.
class BoardSync : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Routine GameSync();
    void SyncComplete(bool recordAgrees);
    void Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish);
    void BackgroundTurnPending(bool polling);
    void ResetBoard();
    Routine ResetAfterRefusal();
    void ShowTurnMessage();  // if one is due
    void OfferOtherGames();  // while the opponents are playing

    void ShowConnectionPopup(
        bool waitsForOpponent, Action<> onReconnect = nullptr, Action<> onFail = nullptr);
    void CloseConnectionPopup();
    bool IsConnectionPopupShown() const { return _connectionPopupShown; }

    double PollingDelay() const;  // seconds; 0: no polling, because the server reports new turns
    double SyncDelay() const;  // seconds

private:
    void SwitchTurn();
    Routine ShowTray();
    void ForceTray();

    bool _refreshDeferred = false;  // Refresh() was called while a turn was being submitted
    bool _connectionPopupShown = false;
    bool _mayShowTray = true;  // becomes false when the tray has been shown against a practice bot
};

// Waits for the opponents' turns and shows them.
class OpponentsTurn : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void GameReadyOpponent();
    bool IsReplaying() const { return _replay.IsRunning(); }
    bool AnswersAtOnce() const;

private:
    bool IsPlayerWatching() const;
    Routine HoldBackOffers();
    Routine AwaitTurn();
    Routine PollServer();
    Routine ReplayTurn(Ref<LexaroTurnData> turn);
    void AnnounceTurn(const Ref<LexaroTurnData>& turn);

    RoutineHandle _replay;
};

// Begins and ends the rounds of a match. A timed or limited round can be extended.
class Rounds : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void ReadDeepLink();  // has to be called while the link still has its arguments
    void StartRound();
    void GameRoundStart();
    Routine GameTimedRoundStart();
    void GameInstantRoundStart();
    void TimedRoundStartFinished();

    void RoundOver();  // ends the round once the present turn has been shown
    bool IsFinishingRound() const { return _roundFinish.IsRunning(); }
    void ShowGameOverMessage();
    void GameRoundOver();
    void TimedRoundOverFinished();
    BoardManagerStates StateAfterRound() const;
    void GameOvertime();
    void ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& bought);
    // Has to be called when the match goes on although its end may have been announced: after a reset, and
    // when the player has bought more turns or time.
    void AllowGameOverMessage() { _isGameOverAnnounced = false; }
    Routine CloseGame();  // before the summary is shown
    Routine GameOver();

private:
    Routine EndRound();
    Routine DeclineOvertime();
    void ClearScreen();

    RoutineHandle _roundFinish;
    bool _isGameOverAnnounced = false;
    bool _opensChat = false;
};

// Shows the summary of a finished match, and leads the player away from the board.
class MatchExit : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void ShowSummary();
    void ShowSummary(Ref<IModeSummary> modeSummary);  // null: shows the standard summary
    // Callbacks for the buttons of a summary. ChatAction and ShareAction return null if that isn't available.
    Action<ViewBoardStatus> ViewBoard(MatchSummaryWinStates result);
    Action<> ChatAction();
    Action<> ShareAction(bool isDuel);

    // Both wait for the server behind a loading screen, until the loading screen gives up. If the server
    // can't be reached, they don't wait.
    Routine AwaitResults();
    Routine WaitBehindLoadingScreen(Awaited<void> answer);

    void OnRematchButton();
    void OnViewBoardFooter();
    void Unload();
    void LeaveBoard();
    void LeaveByKey();  // asks first, because the key is easily pressed once too often
    void NavigateHome() { LeaveTo(NavigationViews::LOBBY_HOME); }
    void LeaveTo(NavigationViews view, const Text& id = "");

private:
    void ShowLeaveQuestion(const char* title, const char* description, GameButtonConfig leave);
    bool HasSummaryToShow() const;
    void StartRematch();
    void SwitchView(ViewBoardStatus status, MatchSummaryWinStates result, bool canRematch);
    Routine Navigate(NavigationViews view, Text id);

    Ref<MatchSummaryModel> _summary;
    Panel<MatchSummaryVM> _summaryVM;
    Ref<IModeSummary> _modeSummary;
    bool _isViewingBoard = false;  // the finished board is shown instead of the summary
    bool _confirmsLeaving = false;  // true during LeaveByKey()
    RoutineHandle _leaving;
};

// The panels that open over the board, one at a time.
class BoardPanels : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    // Opens or closes the menu. With a `question`, the menu begins with it instead of its list.
    void ToggleHamburgerPress(void (HamburgerVM::*question)() = nullptr);
    void GameLedgerPress() { ToggleLedger(false); }
    void TileBagPress() { ToggleLedger(true); }
    void ChatPress();
    bool ChooseBlankLetter(const Text& letter);  // returns false if no blank needs a letter
    void OpenBlankChooser(const Ref<TileModel>& tile);
    bool IsChoosingBlankLetter() const { return bool(_blankLetterChoice); }
    void OpenWordDefinition(const std::vector<Text>& words);
    void DefineWords(const Ref<DefinitionWindowModel>& words);  // of a turn in the history
    void ShowTooltip(const Ref<BoardTooltipModel>& tooltip);
    void ShowInvalidPlay();
    bool HideInvalidPlay();  // returns whether it was shown
    void CloseTooltip();

    bool CloseAllVMs(BoardFooterNav exclude = BoardFooterNav::NONE);  // returns whether any was open
    bool IsBoardCovered() const;  // by the menu, the tile bag, the history, a definition or another panel
    void OnBackButton();
    void ChooseMenuEntryByKey(const Keystroke& key);
    void SetNavigationDisabled(bool disabled);
    void UpdateBlackoutState();  // has to be called when a panel has opened or closed
    void Unload();

private:
    void OpenMenu(HamburgerVM& menu);
    Routine SendKeyToMenu(Keystroke key);
    void ToggleLedger(bool showTileBag);
    void OpenLedger(GameLedgerAndTileBagVM& ledger, bool showTileBag);
    void ToggleQuickReactions();
    Routine DismissWhenRead(int seconds);
    // These three are also true while the panel is closing.
    bool IsMenuVisible() const;
    bool IsLedgerVisible() const;
    bool IsBlankChooserVisible() const;

    Panel<HamburgerVM> _menu;
    Panel<GameLedgerAndTileBagVM> _ledger;
    Panel<BlankTileVM> _blankTile;
    Connection _blankLetterChoice;  // holds the board while the player chooses a letter for a blank
    Panel<DefinitionWindowVM> _definitionWindow;
    Panel<LexaroToastVM> _toast;
    bool _isCovered = false;
    RoutineHandle _dismissal;
};

}
