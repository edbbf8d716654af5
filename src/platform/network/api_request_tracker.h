// Tells analytics how long a request took and how it ended.
#pragma once
#include "base/function.h"
#include "base/value.h"

namespace Kindrel {
using namespace Base;

// The function that receives the platform's own analytics events. It is set when the client starts.
struct KindrelAnalytics {
    Function<void(const Text& name, const Value::Map& properties)> EventTracker;
};

class ApiRequestTracker {
public:
    explicit ApiRequestTracker(const Text& path);
    void EndPhase(const char* name);  // notes the seconds since the request began
    // Reports the request. `statusCode` is 0 if the server hasn't answered.
    void End(int statusCode, const char* failureReason = "none");

private:
    double _startTime;
    Value::Map _properties;
};

}
