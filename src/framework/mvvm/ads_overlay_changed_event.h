// Raised when a full-screen advert opens or closes.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct AdsOverlayChangedEvent : SingletonEvent<AdsOverlayChangedEvent> {
    bool IsOpening = false;
};

}
