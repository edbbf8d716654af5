// Raised at the beginning and the end of a step that may take long, so that its duration can be measured.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct StartTelemetryProcessEvent : SingletonEvent<StartTelemetryProcessEvent> {
    Text Name;
    Text Tag;  // "service", "state", "asset", "cache" or "network"
};
struct EndTelemetryProcessEvent : SingletonEvent<EndTelemetryProcessEvent> {
    Text Name;
};

}
