// The client starts anew without ending the program. Services stay registered and are initialised again.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

// let go of everything that belongs to the player
struct TeardownStartEvent : SingletonEvent<TeardownStartEvent> {};
// all have; what was kept on the disk may be gone, too
struct TeardownExitEvent : SingletonEvent<TeardownExitEvent> {};

}
