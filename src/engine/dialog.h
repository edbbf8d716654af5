// A question in front of everything else. It looks like a dialog of the operating system, but the game
// draws it.
#pragma once
#include "base/answer.h"
#include "engine/component.h"

namespace Engine {

class Dialog {
public:
    // Shows up to three buttons, the main one first. `done` gets the index of the chosen button, or nothing
    // if the player pressed the back key. If several dialogs are open, the newest is in front.
    static void Show(
        Text title, Text message, const std::vector<Text>& buttons, Answer<std::optional<size_t>> done);
    static bool IsOpen();  // while one is open, all keys are meant for it
};

}
