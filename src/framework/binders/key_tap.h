// Helpers for the keyboard: keys that tap buttons, and whether a screen should react to a key.
#pragma once

namespace Engine {
class Node;
struct Keystroke;
}

namespace Harbix {

// Taps the middle of the node. Returns false without a tap if the player is pressing a mouse button or
// touching the screen, or if something else covers the middle of the node.
bool TapByKey(Engine::Node& node);

// Shows what the button's icon means, as if the mouse rested on it, until HideTip is called.
void ShowTip(Engine::Node& button);
void HideTip(Engine::Node& button);

// Whether `screen` should react to the key. It shouldn't if something else covers the middle of `place`,
// which is a part of the screen. Typed text also passes the background of a popup that is closing, so that
// the player can go on typing.
bool KeyReaches(const Engine::Keystroke& key, Engine::Node& screen, Engine::Node& place);

}
