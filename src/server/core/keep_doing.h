// Repeats a task for as long as the server runs:
//
//   KeepDoing(3600, [&router] { router.ForgetOldAnswers(); });   // now, and every hour
//
// The task gets a thread of its own. An exception is logged and ends only this one run; uncaught,
// it would end the server. After each run the thread pauses for `seconds`, and at least `rest`
// times as long as the run took.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

void KeepDoing(double seconds, std::function<void()> work, int rest = 0);

}
