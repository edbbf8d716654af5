// What the server does by itself, again and again, for as long as it runs:
//
//   KeepDoing(3600, [&router] { router.ForgetOldAnswers(); });   // now, and every hour
//
// It has a thread of its own. What it throws is logged, and costs that one time: thrown out of a thread, it would end the server.
// What can take long rests at least so many times as long.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

void KeepDoing(double seconds, std::function<void()> work, int rest = 0);

}
