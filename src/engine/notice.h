// A notification that the desktop shows outside the game's window.
#pragma once
#include "base/function.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class Notice {
public:
    // Calls `opened` on the main thread when the player clicks on the notification. If the desktop can't
    // show any, nothing happens, and the log says so once.
    static void Show(const Text& title, const Text& message, Function<void()> opened);
    // Removes the notifications that are still shown. Doesn't wait until the desktop has done so.
    static void RemoveAll();
};

}
