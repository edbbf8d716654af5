// The members of BoardManager that only some matches need: those with a coach or a tutorial.
#pragma once
#include "match/board/manager/flows.h"

namespace Lexaro {

enum class FtueStepType : int32_t;
struct FtueStep;
struct FtueStepEvent;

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
    void OnOwnTurn();
    void OnOpponentsTurn();
    bool IsExplaining() const;  // the opponent's turn waits

private:
    void Disable(const FtueStep& step);
    void FreezeRack();

    void GoOnFrom(FtueStepType awaited);

    bool _isExplaining = false, _awaitsPlay = false;
    std::optional<FtueStepType> _step;  // at which a tutorial rests
};

// For developers, while the match is on the screen.
Connections AddBoardCommands(BoardManager& manager);

}
