// Who looks at a move before it is made. Outside coached games every move is fine.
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
    virtual void Attach(IBoardManager* /*board*/, Engine::Node* /*panels*/) {}  // null when it goes

    // True when it has tips, and shows them: the move is not made, unless the player then insists.
    virtual bool Objects(AssessMoveKind, Harbix::Action<> /*submitAnyway*/) { return false; }
    // without assessing anew
    virtual bool ShowLastAssessment(AssessMoveKind, Harbix::Action<> /*submitAnyway*/) { return false; }
    virtual void ShowPraiseAssessment() {}  // the move that it found good has been made
    virtual void OnUndoPressed() {}
    virtual bool CloseAllVMs() { return false; }  // whether anything was shown
};

}
