// Waits until the player clicks or presses a key, for example because there is something to read:
//
//   co_await NextTouch();
//   _note->Close();
#pragma once
#include "base/routine.h"
#include "engine/input.h"

namespace Engine {

inline Base::Wait NextTouch() {
    return Base::Until([] { return Input::WasAnythingPressed() || !Input::Keystrokes().empty(); });
}

}
