// Repeats a task for as long as the server runs:
//
//   KeepDoing(3600, [&router] { router.DeleteOldAnswers(); });   // now, and every hour
//
// The task gets a thread of its own. An exception is logged and ends only this one run; uncaught,
// it would end the server. After each run the thread pauses for so many seconds, and at least
// `pauseFactor` times as long as the run took.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

void KeepDoing(double pauseSeconds, std::function<void()> work, int pauseFactor = 0);

}
