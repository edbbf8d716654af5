// The one road back to the main thread. Whoever runs the frames calls RunPosted once in each.
#pragma once
#include "base/function.h"

namespace Base::MainThread {

// Any thread: runs the work in the next frame, after whatever was posted before it.
void Post(Function<void()> work);

// Runs what was posted before the call, not what it posts itself. An exception goes to the reporter and the rest runs.
void RunPosted();

bool IsCurrent();  // true on the thread that last called RunPosted, and on every thread before that
void DropPosted();  // at the program's end: nothing posted runs any more

// Hears every failure that no caller can catch: posted work, routines, callbacks. The log installs itself here;
// until then failures go to stderr.
using Reporter = void (*)(std::string_view where, const std::exception_ptr& failure);
void SetReporter(Reporter reporter);
void Report(std::string_view where, const std::exception_ptr& failure = std::current_exception());

}
