// An advert has filled the screen, asked for or not.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct AdShownEvent : SingletonEvent<AdShownEvent> {};

}
