// Lets a key press a button of the match. The tip of the button names the key.
//
//   {"name": "Chat", "BoardKey": {},
//    "MouseTip": {"_textSource": [".:BoardKey", "_tip"], "_bubble": "ui/common/MouseTip"}}
//
// If a booster costs gems, the first press of its key only shows the price, and the second one buys.
//
// board_key.cpp says which key belongs to which button. None of the keys types a letter on any keyboard.
#pragma once
#include "engine/input.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

class BoardKey final : public ObservableBehaviour {
public:
    static Text NameOf(const Node& button);  // such as "F7"; empty if the button has no key
    static const Keystroke PassKey;
    // The name of the menu entry that this key presses. Empty if it presses none.
    static std::string_view MenuEntryOf(const Keystroke& key);

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _tip); }
    void OnEnabled() override;
    void OnDisabled() override { _keyConnection = {}; }

    Observable<LocalizableString> _tip;
    Connection _keyConnection;
};

}
