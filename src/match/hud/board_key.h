// On a button of the match: a key that presses it, too. The button's tip names that key.
//
//   {"name": "Chat", "BoardKey": {}, "MouseTip": {"_textSource": [".:BoardKey", "_tip"], "_bubble": "ui/common/MouseTip"}}
//
// Which key belongs to which button stands in one table. None of them writes a letter, on any keyboard.
#pragma once
#include "engine/input.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

class BoardKey final : public ObservableBehaviour {
public:
    static Text NameOf(const Node& button);  // "F7"; empty: it has none
    static const Keystroke ToPass;
    // the button that can't be seen before the menu is open; mostly none
    static std::string_view InMenu(const Keystroke& key);

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _tip); }
    void OnEnabled() override;
    void OnDisabled() override { _keys = {}; }

    Observable<LocalizableString> _tip;
    Connection _keys;
};

}
