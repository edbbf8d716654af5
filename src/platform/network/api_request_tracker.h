// How long a request took, and how it ended: for the analytics.
#pragma once
#include "base/function.h"
#include "base/value.h"

namespace Kindrel {
using namespace Base;

// Whoever takes the platform's own events. The start-up installs it.
struct KindrelAnalytics {
    Function<void(const Text& name, const Value::Map& properties)> EventTracker;
};

class ApiRequestTracker {
public:
    explicit ApiRequestTracker(const Text& path);
    void EndPhase(const char* name);                               // seconds since the beginning
    void End(int statusCode, const char* failureReason = "none");  // reports it; 0: the server didn't answer

private:
    double _start;
    Value::Map _properties;
};

}
