// The main thread sleeps between two frames. Wake ends its sleep when something is ready for the next frame.
// Posted work, work on the pool and answers of servers call it by themselves.
#pragma once

namespace Base::MainThread {

void Wake();  // may be called on any thread
// `waker` is what Wake calls, on any thread. It is null while the main thread doesn't sleep.
void SetWaker(void (*waker)());

}
