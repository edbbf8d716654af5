// Raised for each key that the player presses, except in a text field. Screens with keyboard shortcuts
// listen:
//
//   _keys = PriorityEvents<KeystrokeEvent>::Register([this](KeystrokeEvent& e) { … });
//
// An open popup keeps keystrokes from the screen below. To let a key press a button, a "KeyBinder" in the
// screen file is enough.
#pragma once
#include "engine/input.h"
#include "framework/mvvm/priority_events.h"

namespace Harbix {

struct KeystrokeEvent : PriorityEvent {
    Engine::Keystroke Keystroke;  // a typed character is in its `text`
    explicit KeystrokeEvent(Engine::Keystroke keystroke) : Keystroke(std::move(keystroke)) {}
};

}
