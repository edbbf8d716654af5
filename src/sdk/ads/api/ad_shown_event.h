// Raised when an advert has appeared that fills the screen: an interstitial or a rewarded video.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct AdShownEvent : SingletonEvent<AdShownEvent> {};

}
