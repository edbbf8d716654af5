// A question in front of everything, as the system itself would ask it: on a phone it is, here we draw it.
#pragma once
#include "base/answer.h"
#include "engine/component.h"

namespace Engine {

class Dialog {
public:
    // Answers true for `accept`, false for `refuse` and the back key. Without a `refuse` there is one button and the
    // answer is true. Several stand in front of each other, the newest on top.
    static void Show(Text title, Text message, Text accept, Text refuse, Answer<bool> done);
};

}
