// What all managers of a board have in common: the state, the waiting, and the question whether the player may leave.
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

// The scene's; they outlast each match.
struct BoardViews {
    Weak<LexaroBoardVM> Board;
    Weak<LexaroHeaderVM> Header;
    Weak<GameLedgerVM> History;  // seen beside the board, where there is room
    Weak<LexaroFooterVM> Footer;
    Weak<LexaroMessageVM> Message;
    Weak<CelebrationVM> Celebration;
    Weak<ScorePipVM> CurrentScorePip, PreviousScorePip;
    Weak<WordPowerMeterVM> WordPowerMeter;
    Weak<WordPowerPipVM> WordPowerPip;
    Weak<WordDefinitionVM> WordDefinition;
    Weak<BoardTooltipVM> Tooltip;
    Weak<Node> Panels;  // takes what is loaded when it is first needed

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

    // ---- For the scene, in this order ----

    void Initialize() { ChangeState(BoardManagerStates::LOADING); }
    bool DidFinishLoading() const {
        return _state != BoardManagerStates::NONE && _state != BoardManagerStates::LOADING;
    }
    virtual void StartRound() = 0;
    virtual void OnKeystroke(const Engine::Keystroke&) {}
    // at any time; it may be destroyed from the next frame on
    void ForceUnload() { ChangeState(BoardManagerStates::UNLOAD); }

    // ---- States ----

    bool ChangeState(BoardManagerStates newState);  // false: it is in that one already, or unloaded
    void ChangeState(BoardManagerStates newState, double delay);  // unless another change comes first
    // when it is there already, does again what the state asks
    void Reenter(BoardManagerStates state);
    bool IsIn(std::same_as<BoardManagerStates> auto... states) const { return ((_state == states) || ...); }
    bool IsUnloaded() const {
        return IsIn(BoardManagerStates::UNLOAD, BoardManagerStates::UNLOADING_FINISHED);
    }

    // ---- Waiting. None of it acts on a board that has been unloaded. ----

    RoutineHandle Start(Routine routine);
    void StopRoutines() { _routines.StopAll(); }
    void StartInState(Routine routine);  // it ends when the state does
    // For callbacks that others keep.
    template <class F>
    auto Guard(F call) {
        return [self = Weak(this), call = std::move(call)]<class... Args>(Args&&... args)
            requires std::invocable<const F&, Args...>
        {
            if (self && !self->IsUnloaded()) call(std::forward<Args>(args)...);
        };
    }

    // ---- Whose the board is: the player's in three states, while nobody holds it ----

    Connection Hold() final;
    bool IsBusy() const;
    virtual void TellBusy() = 0;

    // ---- Leaving ----

    bool CanLeaveBoard() const;  // as far as the board itself is concerned
    void TryLeaveBoard();

protected:
    virtual void StateChanged() = 0;
    virtual void LeaveBoard() = 0;
    bool AreBoostersPendingToFinish() const;

private:
    Routine ChangeLater(BoardManagerStates newState, double delay);

    BoardManagerStates _state = BoardManagerStates::NONE;
    ::Lexaro::BoardLeaveModule _leaveModule;
    BoardLeaveHelper _boardLeaveHelper{[this] { return CanLeaveBoard(); }, ELeaveBoardPriority::MEDIUM};
    Routines _routines;
    std::vector<RoutineHandle> _ofState;
    int _entries = 0;  // into states so far
    int _holds = 0;  // since the last one
};

// A mode with a manager of its own enters it here; all others get the classic one.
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
