// Runs a match on the classic board. The manager is a state machine (BoardManagerStates). Its members, such
// as Turn and Sync, do the work of the states.
#pragma once
#include "match/hud/boosts/board_boost_module.h"
#include "match/hud/hud_models.h"
#include "match/hud/meter/word_power_meter.h"
#include "match/board/api/board_events.h"
#include "match/board/manager/mode_flows.h"
#include "match/board/manager/scholar_flow.h"
#include "match/board/manager/typing.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"

namespace Lexaro {

class BoardManager : public BaseBoardManager {
public:
    BoardManager(::Lexaro::BoardModel& board, BoardViews views);

    HudModels Hud{Board};

    TurnActions Turn{*this};
    TileExchange Exchange{*this};
    ::Lexaro::EndOfTurn EndOfTurn{*this};
    BoardSync Sync{*this};
    OpponentsTurn Opponent{*this};
    ::Lexaro::Rounds Rounds{*this};
    MatchExit Exit{*this};
    BoardPanels Panels{*this};
    ::Lexaro::Coaching Coaching{*this};
    BoardTutorial Tutorial{*this};
    ScholarFlow Scholar{*this};
    ::Lexaro::Typing Typing{*this};
    BoardBoostModule Boosters{*this, Board, *Views.Panels};
    WordPowerMeterController Meter{*this, Board};

    // ---- Steps that some modes replace, in managers derived from this class ----

    virtual void OnTurnEnded() { ChangeState(BoardManagerStates::SYNC); }  // the player's turn has been shown
    virtual void RoundExtended() {}  // the player has bought more turns
    virtual Routine ShowResults();  // of a finished match, once the board has been cleaned up

    void StartRound() override { Rounds.StartRound(); }
    void OnKeystroke(const Keystroke& stroke) override { Typing.OnKeystroke(stroke); }
    Ref<LexaroTurnData> PlayedTurn() const override {
        return Turn.CommittedTurn ? Turn.CommittedTurn : Turn.Preview;
    }
    Ref<::Lexaro::TileSwapModel> TileSwapModel() const override { return Exchange.Model; }
    void GamePlayAttempt(BoardGameplayAttemptFlags flags) override { Turn.GamePlayAttempt(flags); }
    void OnRecallPressed(Function<void()> onRecall, TileAnimationType anim) override {
        Turn.RecallTiles(std::move(onRecall), anim);
    }
    void OnSwapPressed() override { Exchange.OnSwapPressed(); }
    void CheckSwapTiles() override { Exchange.CheckSwapTiles(); }
    void OutOfTime() override { Turn.OutOfTime(); }
    void EducationMoveAssessmentUndo() override { Coaching.UndoMove(); }
    void OnLexaroScholarPressed() override { Scholar.Open(); }
    void Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish = nullptr) override {
        Sync.Refresh(flags, std::move(onFinish));
    }

    // ---- The screen ----

    void UpdateBusyState() override;
    void SetBottomInfoPanel() override;
    void SetUIButtonsDisabled(bool disabled) override;
    void DisableNavigationalButtons() override { LockNavigation(true); }
    void EnableNavigationalButtons() override { LockNavigation(false); }
    bool IsNavigationLocked() const { return _navigationalButtonsDisabled; }
    void ShowTooltip(const Ref<BoardTooltipModel>& tooltip) override { Panels.ShowTooltip(tooltip); }
    void SetBoardDarken(bool enable) override;
    void OnSquish(bool isAnimating);  // true while a played word is animated

    void SetEOTTDisabled(bool disable);  // EOTT: the end-of-turn tray, which leads to other games
    void SetUITurnState(bool isSelf);
    void ShowPlayerOnTurn(int userId, bool forceUser = false);
    void SetToastsPaused(bool paused);
    Routine ZoomOut();
    Routine PrepareForScreenshot(Action<> callback);

    // ---- The clock of a timed game ----

    bool HasRules(LexaroRulesType type) const { return Game->LexaroRulesType == type; }
    void StartTimer();
    void StopTimer();
    bool IsOutOfTime() const;

protected:
    void StateChanged() override;
    void LeaveBoard() override { Exit.LeaveBoard(); }

private:
    void InitializeBoardObjects();
    void BindViews();
    void SubscribeToEvents();
    Routine AwaitViews();
    void DestroyBoardObjects();

    void LockNavigation(bool locked);
    void SetRewardHeaderHidden(bool isHidden);

    bool _navigationalButtonsDisabled = false;
    bool _hasHiddenRewardHeader = false;  // this match has hidden the header with the player's currencies
    Connections _connections, _commands;
};

}
