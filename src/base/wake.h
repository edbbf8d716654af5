// Between two frames the main thread rests. Whoever has something ready for the next one wakes it: posted work, the pool's work
// and the answers of servers do so by themselves.
#pragma once

namespace Base::MainThread {

void Wake();  // any thread
void SetWaker(void (*waker)());  // called on any thread; none: nobody rests

}
