// What is read stays until the player goes on: with a click, or a key.
//
//   co_await NextTouch();
//   _note->Close();
#pragma once
#include "base/routine.h"
#include "engine/input.h"

namespace Engine {

inline Base::Wait NextTouch() {
    return Base::Until([] { return Input::AnyKeyDown() || !Input::Keystrokes().empty(); });
}

}
