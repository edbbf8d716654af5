// The events of a teardown, which restarts the client without ending
// the program. Services stay registered and are initialised again.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

// Raised at the beginning. Handlers must drop everything that belongs to the player.
struct TeardownStartEvent : SingletonEvent<TeardownStartEvent> {};
// Raised when all handlers have done this. Files on disk may have been deleted, too.
struct TeardownExitEvent : SingletonEvent<TeardownExitEvent> {};

}
