// A summary that a game mode shows in place of the standard one. It stays on the screen as long
// as a Ref to it exists.
#pragma once
#include "base/object.h"

namespace Lexaro {

class IModeSummary : public Base::Object {
public:
    virtual void OnToggleViewBoardState() = 0;  // shows the final board, or the summary again
    virtual void CloseFromViewBoard() = 0;      // the player has pressed a button that leaves the match
};

}
