// A message that the desktop shows outside the window, by its own notification service.
#pragma once
#include "base/function.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class Notice {
public:
    // `opened` runs on the main thread when the person clicks on it. Without such a service nothing is shown, and the log
    // says so once.
    static void Show(const Text& title, const Text& message, Function<void()> opened);
};

}
