// A question in front of everything, as the system itself would ask it: on a phone it is, here we draw it.
#pragma once
#include "base/answer.h"
#include "engine/component.h"

namespace Engine {

class Dialog {
public:
    // Up to three buttons, the main one first. Answers which was chosen; none for the back key. Several dialogs stand in
    // front of each other, the newest on top.
    static void Show(
        Text title, Text message, const std::vector<Text>& buttons, Answer<std::optional<size_t>> done);
    static bool IsOpen();  // then the keys are for it
};

}
