// A place has faded away: what lies behind the popups looks different now.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct PlaceGoneEvent : SingletonEvent<PlaceGoneEvent> {};

}
