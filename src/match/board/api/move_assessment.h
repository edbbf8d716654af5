// Checks a move before it is made. This base class accepts
// every move; in coached games, a coach takes its place.
#pragma once
#include "framework/mvvm/action.h"
#include "rules/modes/api/enums/coaching_assessment.h"

namespace Engine {
class Node;
}

namespace Lexaro {

class IBoardManager;

class IBoardMoveAssessmentController {
public:
    virtual ~IBoardMoveAssessmentController() = default;
    // Called with null when the board is unloaded.
    virtual void Attach(IBoardManager* /*board*/, Engine::Node* /*panels*/) {}

    // If the coach objects, shows the advice and returns true. The move is then made only if the player
    // insists, which calls submitAnyway.
    virtual bool ShowObjection(AssessMoveKind, Harbix::Action<> /*submitAnyway*/) { return false; }
    // Shows the last advice again, without a new check.
    virtual bool ShowLastAssessment(AssessMoveKind, Harbix::Action<> /*submitAnyway*/) { return false; }
    virtual void ShowPraiseAssessment() {}  // called after a move to which the coach didn't object
    virtual void OnUndoPressed() {}
    virtual bool CloseAllVMs() { return false; }  // returns whether anything was open
};

}
