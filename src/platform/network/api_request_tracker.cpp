/*
 * Times a request from the moment its tracker is constructed, and reports it to analytics as an
 * event when it ends.
 */
#include "platform/network/api_request_tracker.h"

#include "base/routine.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/route_without_secrets.h"

namespace Kindrel {

// The class of an HTTP status, such as "4xx".
static std::string StatusCodeType(int statusCode) {
    if (statusCode == 0) return "none";
    if (statusCode >= 200 && statusCode < 600) return Concat(statusCode / 100, "xx");
    return "unknown";
}

ApiRequestTracker::ApiRequestTracker(const Text& path)
    : _startTime(Frame::RealNow()), _properties{{"path", RouteWithoutSecrets(path)}} {}

void ApiRequestTracker::EndPhase(const char* name) {
    // Counts from the start and not from the previous phase: phases that end after 0.2 and 0.5
    // seconds are noted as 0.2 and 0.5.
    _properties.Set(Concat(name, "_duration"), float(Frame::RealNow() - _startTime));
}

void ApiRequestTracker::End(int statusCode, const char* failureReason) {
    Service<KindrelAnalytics> analytics;
    // Without a receiver there is nothing to report to.
    if (!analytics->EventTracker) return;
    EndPhase("total");
    _properties.Set("status_code", statusCode);
    _properties.Set("status_code_type", StatusCodeType(statusCode));
    _properties.Set("failure_reason", failureReason);
    analytics->EventTracker("sys.api_request", _properties);
}

}
