// For keys that do what a tap does, and for screens that hear keys as a whole.
#pragma once

namespace Engine {
class Node;
struct Keystroke;
}

namespace Harbix {

bool TapByKey(Engine::Node& node);  // false: a hand is at work, or something lies on top of the node's middle

// What its icon is for, as when the mouse rests on it, until it is hidden.
void ShowTip(Engine::Node& button);
void HideTip(Engine::Node& button);

// What lies before the middle of `place`, a part of `screen`, keeps keys away as it does hands. Only letters go through what is left
// of a popup that closes: whoever has closed it types on.
bool KeyReaches(const Engine::Keystroke& key, Engine::Node& screen, Engine::Node& place);

}
