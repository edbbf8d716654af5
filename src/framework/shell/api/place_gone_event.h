// Raised when the match screen has faded out. Open popups then need a new background.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct PlaceGoneEvent : SingletonEvent<PlaceGoneEvent> {};

}
