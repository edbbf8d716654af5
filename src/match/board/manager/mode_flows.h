// The parts of BoardManager that only matches with a coach or a tutorial need.
#pragma once
#include "match/board/manager/flows.h"

namespace Lexaro {

enum class FtueStepType : int32_t;
struct FtueStep;
struct FtueStepEvent;

// Lets the coach object to a move before it is made.
class Coaching : BoardFlow {
public:
    explicit Coaching(BoardManager& manager);

    const Ref<IBoardMoveAssessmentController> Coach;

    bool ShowObjection(AssessMoveKind kind, BoardGameplayAttemptFlags flags);
    void ShowObjectionAgain();  // shows an objection again if the player left the match without deciding
    void UndoMove();

private:
    Action<> SubmitAnywayAction(AssessMoveKind kind);
};

// Does what the steps of a tutorial ask of the board.
class BoardTutorial : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void OnStep(const FtueStepEvent& event);
    void OnTileLaid();
    void OnTurnPlayed();
    void OnLeavingMatch();
    void OnOwnTurn();
    void OnOpponentsTurn();
    bool IsExplaining() const;  // if true, the opponent's turn isn't shown yet

private:
    void DisableControls(const FtueStep& step);
    void FreezeRack();

    void CompleteStep(FtueStepType awaitedStep);

    bool _isExplaining = false, _awaitsOwnWord = false;
    std::optional<FtueStepType> _step;  // the present step; none while no tutorial runs
};

// Adds developers' commands to the console. They exist for as long as the returned connections.
Connections AddBoardCommands(BoardManager& manager);

}
