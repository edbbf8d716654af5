// Tab and Shift+Tab lead a frame from one button or field to the next, wherever a finger could tap; Enter taps there. What
// lies further on in a list scrolls into sight. A click, a window that opens or closes, and any other key take the frame away.
// An open match has its own keys.
#pragma once
#include "base/signal.h"
#include "engine/component.h"

namespace Lexaro {

class TabFrame : public Component {
public:
    void OnCreated() override;
    void OnTick() override;

private:
    void LeaveField();
    void Go(bool back);
    void Hide();

    Weak<Node> _at, _frame;  // _at: the last one, whether or not it still has its frame
    std::pair<int, Text> _popups;  // that were open then
    Connection _tab, _others;
};

}
