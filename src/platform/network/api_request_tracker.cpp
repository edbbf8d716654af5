#include "platform/network/api_request_tracker.h"

#include "base/routine.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/tellable_route.h"

namespace Kindrel {

ApiRequestTracker::ApiRequestTracker(const Text& path)
    : _start(Frame::RealNow()), _properties{{"path", TellableRoute(path)}} {}

void ApiRequestTracker::EndPhase(const char* name) {
    _properties.Set(Concat(name, "_duration"), float(Frame::RealNow() - _start));
}

void ApiRequestTracker::End(int statusCode, const char* failureReason) {
    Service<KindrelAnalytics> analytics;
    if (!analytics->EventTracker) return;
    EndPhase("total");
    _properties.Set("status_code", statusCode);
    _properties.Set("status_code_type",
        statusCode == 0                             ? "none"
            : statusCode >= 200 && statusCode < 600 ? Concat(statusCode / 100, "xx")
                                                    : "unknown");
    _properties.Set("failure_reason", failureReason);
    analytics->EventTracker("sys.api_request", _properties);
}

}
