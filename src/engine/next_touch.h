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

// Before something comes by itself: whoever is on his way to a button would click on that instead.
inline Base::Wait HandRests(double seconds) {
    return Base::Until([seconds, at = Input::MousePosition(), since = Base::Frame::Now()]() mutable {
        const Vec2 now = Input::MousePosition();
        if (now != std::exchange(at, now)) since = Base::Frame::Now();
        return Base::Frame::Now() - since >= seconds;
    });
}

}
