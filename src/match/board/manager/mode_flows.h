// The members of BoardManager that only some matches need: those with a coach or a tutorial, arenas, duels and gauntlets.
#pragma once
#include "match/board/manager/flows.h"

namespace Lexaro {

enum class FtueStepType : int32_t;
struct FtueStep;
struct FtueStepEvent;
struct LexaroArenaModel;

// Before a move is made, a coach may object.
class Coaching : BoardFlow {
public:
    explicit Coaching(BoardManager& manager);

    const Ref<IBoardMoveAssessmentController> Coach;

    bool Objects(AssessMoveKind kind, BoardGameplayAttemptFlags flags);
    void ShowOpenAssessment();  // of a game that was left before the player had decided
    void Undo();

private:
    Action<> SubmitAnyway(AssessMoveKind kind);
};

// Does what the steps of a tutorial ask of the board.
class BoardTutorial : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void OnStep(const FtueStepEvent& event);
    void OnTileLaid();
    void OnTurnPlayed();
    void OnOpponentsTurn();
    bool IsExplaining() const;  // the opponent's turn waits

private:
    void Disable(const FtueStep& step);
    void FreezeRack();

    void GoOnFrom(FtueStepType awaited);

    bool _isExplaining = false, _awaitsPlay = false;
    std::optional<FtueStepType> _step;  // at which a tutorial rests
};

// In a gauntlet every word is laid on a new board. The way there is the gauntlet's to show; if it does not, the board is just there.
class GauntletBoards : BoardFlow {
public:
    explicit GauntletBoards(BoardManager& manager);

    Routine AwaitWin();
    void Unload() { _connections.Clear(); }

private:
    Routine AwaitNextBoard();
    void OnTransitionFinished();
    void Win();

    bool _isInTransition = false, _isWon = false;
    Connections _connections;
};

// How games against the clock and gauntlets end. The server is waited for, but never for long.
class ModeSummaries : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    Routine Duel();
    Routine Arena();
    Routine Gauntlet();

private:
    Routine AwaitResults();
    Routine BehindLoadingScreen(std::shared_ptr<bool> answered);
    void ShowArena(const Ref<LexaroArenaModel>& room, bool isOnline);
    void CheckStarRewardsShouldBeReverted();
};

// For developers, while the match is on the screen.
Connections AddBoardCommands(BoardManager& manager);

}
