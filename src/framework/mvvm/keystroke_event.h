// A key that nobody who writes has taken. Screens that know keys listen:
//
//   _keys = PriorityEvents<KeystrokeEvent>::Register([this](KeystrokeEvent& e) { … });
//
// An open popup keeps them to itself. For a button that a key presses, "KeyBinder" in the screen's file is enough.
#pragma once
#include "engine/input.h"
#include "framework/mvvm/priority_events.h"

namespace Harbix {

struct KeystrokeEvent : PriorityEvent {
    Engine::Keystroke Keystroke;  // a letter comes as its `text`
    explicit KeystrokeEvent(Engine::Keystroke keystroke) : Keystroke(std::move(keystroke)) {}
};

}
