// The summary that a mode shows in place of the usual one. It is on the screen for as long as somebody keeps it.
#pragma once
#include "base/object.h"

namespace Lexaro {

class IModeSummary : public Base::Object {
public:
    virtual void OnToggleViewBoardState() = 0;
    virtual void CloseFromViewBoard() = 0;
};

}
