// Runs work on the main thread, whichever thread it comes from. The main loop calls RunPostedWork in every
// frame.
#pragma once
#include "base/function.h"

namespace Base::MainThread {

// Runs `work` in the next frame, after all work that was posted earlier. Any thread may call this.
void Post(Function<void()> work);

// Runs the work that was posted before this call. Work that is posted meanwhile waits for the next call. An
// exception goes to the reporter, and the rest still runs.
void RunPostedWork();

// True on the thread that last called RunPostedWork. Until the first call it is true on every thread.
bool IsCurrent();
void DropPostedWork();  // called at the program's end: destroys posted work without running it

// Receives the exceptions that no caller can catch: those of posted work, routines and callbacks. The log
// installs its own reporter; until then they are written to stderr.
using Reporter = void (*)(std::string_view where, const std::exception_ptr& failure);
void SetReporter(Reporter reporter);
void Report(std::string_view where, const std::exception_ptr& failure = std::current_exception());

}
