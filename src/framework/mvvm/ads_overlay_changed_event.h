#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct AdsOverlayChangedEvent : SingletonEvent<AdsOverlayChangedEvent> {
    bool IsOpening = false;
};

}
