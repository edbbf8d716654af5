// The base class of all board managers: the state machine, the routines that end with a state or with the
// match, and the question whether the player may leave the board.
#pragma once
#include "base/routine.h"
#include "match/board/api/board_leave.h"
#include "match/board/api/board_manager.h"
#include "match/core/api/game_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/enums/game.h"

namespace Engine {
class Node;
class PartFields;
struct Keystroke;
}

namespace Lexaro {

class BoardTooltipVM;
class CelebrationVM;
class GameLedgerVM;
class LexaroFooterVM;
class LexaroMessageVM;
class ScorePipVM;
class WordDefinitionVM;
class WordPowerMeterVM;
class WordPowerPipVM;

// The views of the match screen. They belong to the scene and stay loaded between matches.
struct BoardViews {
    Weak<LexaroBoardVM> Board;
    Weak<LexaroHeaderVM> Header;
    Weak<GameLedgerVM> History;  // the turns so far, shown beside the board in a wide window
    Weak<LexaroFooterVM> Footer;
    Weak<LexaroMessageVM> Message;
    Weak<CelebrationVM> Celebration;
    Weak<ScorePipVM> CurrentScorePip, PreviousScorePip;
    Weak<WordPowerMeterVM> WordPowerMeter;
    Weak<WordPowerPipVM> WordPowerPip;
    Weak<WordDefinitionVM> WordDefinition;
    Weak<BoardTooltipVM> Tooltip;
    Weak<Node> Panels;  // the parent of views that are loaded on demand

    static void Describe(Engine::PartFields& f);
};

class BaseBoardManager : public IBoardManager {
public:
    static constexpr std::string_view AssetContext = "GameBoard";

    BaseBoardManager(::Lexaro::BoardModel& board, BoardViews views);

    ::Lexaro::BoardModel& Board;
    const BoardViews Views;
    const Service<ILexaroGameService> GameService;
    const Ref<LexaroGameData> Game;

    BoardManagerStates State() const final { return _state; }
    ::Lexaro::BoardModel* BoardModel() const final { return IsUnloaded() ? nullptr : &Board; }
    ::Lexaro::BoardLeaveModule& BoardLeaveModule() final { return _leaveModule; }
    LexaroBoardVM* LexaroBoardVm() const final;
    LexaroHeaderVM* LexaroHeaderVm() const final;

    // ---- Called by the scene, in this order ----

    void Initialize() { ChangeState(BoardManagerStates::LOADING); }
    bool DidFinishLoading() const {
        return _state != BoardManagerStates::NONE && _state != BoardManagerStates::LOADING;
    }
    virtual void StartRound() = 0;
    virtual void OnKeystroke(const Engine::Keystroke&) {}
    // Can be called at any time. The scene may destroy the manager from the next frame on.
    void ForceUnload() { ChangeState(BoardManagerStates::UNLOAD); }

    // ---- States ----

    // Returns false if the board is already in that state or has been unloaded.
    bool ChangeState(BoardManagerStates newState);
    // Waits for `delay` seconds first, at the server's pace (BoardTiming::PacedSeconds). Dropped if the state
    // changes before that.
    void ChangeState(BoardManagerStates newState, double delay);
    // Like ChangeState, but if the board is already in that state, enters it again.
    void Reenter(BoardManagerStates state);
    bool IsIn(std::same_as<BoardManagerStates> auto... states) const { return ((_state == states) || ...); }
    bool IsUnloaded() const {
        return IsIn(BoardManagerStates::UNLOAD, BoardManagerStates::UNLOADING_FINISHED);
    }

    // ---- Routines and callbacks. None of them runs after the board has been unloaded. ----

    RoutineHandle Start(Routine routine);
    void StopRoutines() { _routines.StopAll(); }
    void StartInState(Routine routine);  // stops the routine when the state changes or is entered again
    // Wraps a callback that another object keeps: it does nothing once this board is unloaded or destroyed.
    template <class F>
    auto Guard(F call) {
        return [self = Weak(this), call = std::move(call)]<class... Args>(Args&&... args)
            requires std::invocable<const F&, Args...>
        {
            if (self && !self->IsUnloaded()) call(std::forward<Args>(args)...);
        };
    }

    // ---- Input. While the board is busy, the player can't touch the tiles. ----

    Connection BlockInput() final;
    bool IsBusy()
        const;  // while a connection from BlockInput() exists, and in states that aren't for playing
    // Has to be called whenever IsBusy() may have changed.
    virtual void UpdateBusyState() = 0;

    // ---- Leaving ----

    bool CanLeaveBoard() const;  // as far as this class is concerned; _leaveModule asks others, too
    void TryLeaveBoard();

protected:
    // Does the work of the state. Called each time a state is entered, also if it is the same one again.
    virtual void StateChanged() = 0;
    virtual void LeaveBoard() = 0;  // called when no object keeps the player on the board
    bool AreBoostersPendingToFinish() const;

private:
    bool StartsWithButtons() const;  // whether the buttons can be pressed when the present state begins
    Routine ChangeStateLater(BoardManagerStates newState, double delay);

    BoardManagerStates _state = BoardManagerStates::NONE;
    ::Lexaro::BoardLeaveModule _leaveModule;
    BoardLeaveHelper _boardLeaveHelper{[this] { return CanLeaveBoard(); }, ELeaveBoardPriority::MEDIUM};
    Routines _routines;
    std::vector<RoutineHandle> _stateRoutines;  // started by StartInState
    int _stateEntries = 0;  // how often a state has been entered
    int _inputBlocks = 0;  // connections from BlockInput() that still exist
};

// Creates the board manager for a game mode. Modes with a manager class of their own register it here; all
// others get BoardManager.
namespace BoardManagerFactory {
using Maker = std::unique_ptr<BaseBoardManager> (*)(BoardModel&, BoardViews);
void Register(GameMode mode, Maker maker);
template <std::derived_from<BaseBoardManager> Manager>
void Register(GameMode mode) {
    Register(mode, [](BoardModel& board, BoardViews views) -> std::unique_ptr<BaseBoardManager> {
        return std::make_unique<Manager>(board, std::move(views));
    });
}
std::unique_ptr<BaseBoardManager> CreateBoardManagerOfType(
    GameMode mode, BoardModel& board, BoardViews views);
}

}
