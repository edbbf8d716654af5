// The board manager runs a match on the screen. This interface is for boosters, tiles and other screens.
#pragma once
#include "base/function.h"
#include "base/object.h"
#include "base/signal.h"
#include "match/board/api/board_states.h"
#include "match/core/api/enums/tiles.h"

namespace Lexaro {

class BoardLeaveModule;
class BoardModel;
class BoardTooltipModel;
class LexaroBoardVM;
class LexaroBoostModel;
class LexaroHeaderVM;
struct LexaroTurnData;
class TileSwapModel;

class IBoardManager : public Tracked {
public:
    virtual ~IBoardManager() = default;

    virtual BoardManagerStates State() const = 0;
    virtual ::Lexaro::BoardModel* BoardModel() const = 0;  // null once the board has been unloaded
    // The turn that was just played, or else the preview of the laid tiles. May be null.
    virtual Ref<LexaroTurnData> PlayedTurn() const = 0;
    virtual Ref<::Lexaro::TileSwapModel> TileSwapModel() const = 0;
    virtual ::Lexaro::BoardLeaveModule& BoardLeaveModule() = 0;
    virtual LexaroBoardVM* LexaroBoardVm() const = 0;
    virtual LexaroHeaderVM* LexaroHeaderVm() const = 0;

    // ---- The player's turn ----

    virtual void GamePlayAttempt(BoardGameplayAttemptFlags flags) = 0;
    // `onRecall` isn't called if the board has been unloaded.
    virtual void OnRecallPressed(Function<void()> onRecall, TileAnimationType anim) = 0;
    virtual void OnSwapPressed() = 0;   // opens the panel for swapping tiles
    virtual void CheckSwapTiles() = 0;  // swaps the tiles that the player has put aside
    virtual void OutOfTime() = 0;
    virtual void EducationMoveAssessmentUndo() = 0;  // takes back the move that the coach has objected to
    virtual void OnLexaroScholarPressed() = 0;  // called when the scholar, a booster, has been paid for
    virtual void OnVadiRiveerPressed(LexaroBoostModel&) {}  // only adventures have this booster
    // Gets the state of the match from the server.
    virtual void Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish = nullptr) = 0;

    // ---- The screen ----

    // The player can't touch the tiles while the connection
    // exists, at the longest until another state begins.
    virtual Connection BlockInput() = 0;
    virtual void SetBottomInfoPanel() = 0;  // updates what header and footer say about the last turn
    // Holds at the longest until another state begins, which decides anew whether the buttons work.
    virtual void SetUIButtonsDisabled(bool disabled) = 0;
    virtual void DisableNavigationalButtons() = 0;  // the buttons that lead away from the board
    virtual void EnableNavigationalButtons() = 0;
    // Replaces the current tooltip.
    virtual void ShowTooltip(const Ref<BoardTooltipModel>& tooltip) = 0;
    virtual void SetBoardDarken(bool enable) = 0;
};

}
