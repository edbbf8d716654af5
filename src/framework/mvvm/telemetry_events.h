// Bracket a step that takes long, for whoever measures.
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
