// Runs one match on the screen. This is what boosters, tiles and other screens see of it.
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
    virtual ::Lexaro::BoardModel* BoardModel() const = 0;  // null once it is unloaded
    // the tiles as they lie, or what was just played; or null
    virtual Ref<LexaroTurnData> PlayedTurn() const = 0;
    virtual Ref<::Lexaro::TileSwapModel> TileSwapModel() const = 0;
    virtual ::Lexaro::BoardLeaveModule& BoardLeaveModule() = 0;
    virtual LexaroBoardVM* LexaroBoardVm() const = 0;
    virtual LexaroHeaderVM* LexaroHeaderVm() const = 0;

    // ---- The player's turn ----

    virtual void GamePlayAttempt(BoardGameplayAttemptFlags flags) = 0;
    // not called back once it is unloaded
    virtual void OnRecallPressed(Function<void()> onRecall, TileAnimationType anim) = 0;
    virtual void OnSwapPressed() = 0;   // opens the panel
    virtual void CheckSwapTiles() = 0;  // exchanges those that were put aside
    virtual void OutOfTime() = 0;
    virtual void EducationMoveAssessmentUndo() = 0;  // takes back the move that the coach has objected to
    virtual void OnLexaroScholarPressed() = 0;  // once he has been paid for
    virtual void OnVadiRiveerPressed(LexaroBoostModel&) {}  // only adventures have the word finder
    // from the server
    virtual void Refresh(BoardManagerRefreshFlags flags, Function<void()> onFinish = nullptr) = 0;

    // ---- The screen ----

    // nobody touches the tiles until it has gone, at the latest until another state begins
    virtual Connection Hold() = 0;
    virtual void SetBottomInfoPanel() = 0;  // header and footer tell of the newest turn
    virtual void SetUIButtonsDisabled(bool disabled) = 0;
    virtual void DisableNavigationalButtons() = 0;  // those that lead away, until they are enabled again
    virtual void EnableNavigationalButtons() = 0;
    // in place of any other, for its whole time
    virtual void ShowTooltip(const Ref<BoardTooltipModel>& tooltip) = 0;
    virtual void SetBoardDarken(bool enable) = 0;
};

}
