// Who looks at a move before it is made. Outside coached games every move is fine.
#pragma once
#include "framework/mvvm/action.h"
#include "rules/modes/api/enums/coaching_assessment.h"

namespace Lexaro {

class IBoardMoveAssessmentController {
public:
    virtual ~IBoardMoveAssessmentController() = default;

    // True when it has tips, and shows them: the move is not made, unless the player then insists.
    virtual bool Objects(AssessMoveKind, Harbix::Action<> /*submitAnyway*/) { return false; }
    virtual bool CloseAllVMs() { return false; }  // whether anything was shown
};

}
