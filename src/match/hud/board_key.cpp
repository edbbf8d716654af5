#include "match/hud/board_key.h"

#include "base/culture.h"
#include "engine/node.h"
#include "framework/binders/key_tap.h"
#include "framework/mvvm/keystroke_event.h"
#include "match/hud/boosts/boost_bar.h"

namespace Lexaro {

namespace {

struct KeyOfButton {
    std::string_view button;
    int code;  // as CodeOf returns it; 0 if another class handles the key
    LocalizableString key;
    LocalizableString caption{};  // shown in the tip of a button that has no caption
    bool isInMenu = false;
};

// F1 to F12, as SDL counts keys.
constexpr int FunctionKey(int number) {
    return (1 << 30) + 57 + number;
}
constexpr int WithControl = 1 << 29;  // SDL doesn't use this bit
int CodeOf(const Keystroke& key) {
    return key.code | (key.control ? WithControl : 0);
}

// F4 does something harmless, as Alt+F4 closes the window. F11 isn't free, as it fills the screen.
const std::vector<KeyOfButton>& KeysOfButtons() {
    static const std::vector<KeyOfButton> all{
        // button, code, name of the key, caption in the tip, whether the button is in the menu
        {"Back", 0, {"", "Esc"}, "SUMMARY_HOME"_text},
        {"Play", 0, "KEY_ENTER"_text},
        {"ShuffleRecall", 0, "KEY_SPACE"_text},
        {"BoostInfo", WithControl | 'i', {"", "I"}, "INFO_BOOSTS_TITLE"_text},
        {"Chat", FunctionKey(2), {"", "F2"}, "CHAT_TITLE"_text},
        {"History", FunctionKey(3), {"", "F3"}},
        {"TileBag", FunctionKey(4), {"", "F4"}},
        {"Boost1", FunctionKey(5), {"", "F5"}},
        {"Boost2", FunctionKey(6), {"", "F6"}},
        {"Boost3", FunctionKey(7), {"", "F7"}},
        {"Boost4", FunctionKey(8), {"", "F8"}},
        {"Boost5", FunctionKey(9), {"", "F9"}},
        {"DailyChest", WithControl | 'd', {"", "D"}, "DPC_TITLE"_text},
        {"Live", WithControl | 'l', {"", "L"}, "LIVEPVP_PLAY"_text},
        {"Share", WithControl | 's', {"", "S"}, "SHARE_TITLE"_text},
        {"ShareResult", WithControl | 's', {"", "S"}, "SHARE_TITLE"_text},
        {"Menu", FunctionKey(10), {"", "F10"}},
        {"Exchange", '\t', {"", "Tab"}, {}, true},
        {"Pass", FunctionKey(12), {"", "F12"}, {}, true},
        {"Bag", FunctionKey(4), {"", "F4"}},
        {"Zoom", WithControl | 'b', {"", "B"}, {}, true},
        {"Meter", WithControl | 'm', {"", "M"}, {}, true},
        {"MenuShare", WithControl | 's', {"", "S"}},
        {"Help", FunctionKey(1), {"", "F1"}, {}, true},
        {"Resign", WithControl | 'r', {"", "R"}, {}, true},
        // F12 reaches the menu's "Pass", not this button, which only names the key.
        {"FooterPass", 0, {"", "F12"}},
        // Enter would mean to play on.
        {"ConfirmPass", FunctionKey(12), {"", "F12"}},
    };
    return all;
}

// The buttons of boosters are counted from left to right: the table calls the first one "Boost1".
const KeyOfButton* FindKeyOfButton(const Node& button) {
    const Text name =
        button.name.View().starts_with("Boost_") ? Concat("Boost", button.SiblingIndex() + 1) : button.name;
    const auto found = std::ranges::find(KeysOfButtons(), name.View(), &KeyOfButton::button);
    return found == KeysOfButtons().end() ? nullptr : &*found;
}

Text NameOfKey(const KeyOfButton& keyOfButton) {
    const Text key = keyOfButton.key.Localize();
    return keyOfButton.code & WithControl ? Format("KEY_CONTROL"_text.Localize(), key) : key;
}

}

const Keystroke BoardKey::PassKey{.code = FunctionKey(12)};

Text BoardKey::NameOf(const Node& button) {
    const auto* keyOfButton = FindKeyOfButton(button);
    return keyOfButton ? NameOfKey(*keyOfButton) : Text();
}

std::string_view BoardKey::MenuEntryOf(const Keystroke& key) {
    const auto found = std::ranges::find_if(
        KeysOfButtons(), [&](auto& one) { return one.isInMenu && one.code == CodeOf(key); });
    return found == KeysOfButtons().end() ? "" : found->button;
}

void BoardKey::OnEnabled() {
    if (const auto* keyOfButton = FindKeyOfButton(*node)) {
        const Text key = NameOfKey(*keyOfButton);
        _tip.Set({.Key = {},
            .DefaultValue = keyOfButton->caption.Empty()
                ? key
                : Concat(keyOfButton->caption.Localize(), " (", key, ')')});
    }
    _keyConnection = PriorityEvents<KeystrokeEvent>::Register([this](KeystrokeEvent& e) {
        const auto* keyOfButton = e.Keystroke.code ? FindKeyOfButton(*node) : nullptr;
        if (!keyOfButton || keyOfButton->code != CodeOf(e.Keystroke)) return;
        auto* booster = node->Get<LexaroBoostVM>();
        const bool hasShownPrice =
            booster && KeyReaches(e.Keystroke, *node, *node) && booster->ShowPriceBeforeKey();
        e.stopPropagation = hasShownPrice || TapByKey(*node);
    });
}

}
