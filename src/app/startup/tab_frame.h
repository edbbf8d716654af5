// Lets the player use the game with the keyboard. Tab and Shift+Tab lead a frame from one button or text
// field to the next, among those that could be tapped, and Enter taps the one in the frame. Lists scroll as
// needed. The frame disappears when the player clicks or presses another key, and when a popup opens or
// closes. During a match, the board handles the keys.
#pragma once
#include "base/signal.h"
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class TabFrame : public Component {
public:
    void OnCreated() override;
    void OnTick() override;

private:
    void LeaveTextFieldByTab();
    void MoveFrame(bool isBackward);
    void Hide();

    Weak<Node> _lastReached;  // the last button or field that was reached, even if the frame is hidden
    Weak<Node> _frame;
    std::pair<int, Text> _popups;  // the result of CurrentPopups when the frame appeared
    Connection _tabKey;
    Connection _allKeys;  // all keys, while the frame is shown
};

}
