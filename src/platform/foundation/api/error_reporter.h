// The interface for error reports. A filter chooses the services that get a report. Without a filter, the
// default services get it.
#pragma once
#include "base/value.h"

namespace Corvane {
using namespace Base;

struct ErrorReporterServiceFilter {
    bool excludeDefaultServices = false;
    bool includeAllServices = false;
    std::vector<Text> serviceNames;

    static ErrorReporterServiceFilter ForAllServices() {
        return {.excludeDefaultServices = false, .includeAllServices = true, .serviceNames = {}};
    }
    static ErrorReporterServiceFilter ForServicesExcludingDefault(std::vector<Text> names) {
        return {
            .excludeDefaultServices = true, .includeAllServices = false, .serviceNames = std::move(names)};
    }
};

// A note on what has happened. The latest ones are sent along with the next report.
struct Breadcrumb {
    Text message;
    Text type;  // "navigation", "request", "process", "log", "user", "state", "error" or "manual"
    Value::Map metadata;
};

struct ErrorReport {
    Text errorClass;
    Text message;
    Text severity;  // "info", "warning" or "error"
    Text context;
    OrderedMap<Text, Value::Map> metadataPerCategory;
    // Reports with the same hash form a group. If it is absent, the service groups them by itself.
    Text groupingHash;
};

class IErrorReporterApi {
public:
    virtual ~IErrorReporterApi() = default;
    virtual void LeaveBreadcrumb(const Breadcrumb&, const ErrorReporterServiceFilter& = {}) = 0;
    virtual void NotifyErrorReport(const ErrorReport&, const ErrorReporterServiceFilter& = {}) = 0;
    virtual void Log(const Text& message, const Text& breadcrumb, const ErrorReporterServiceFilter& = {}) = 0;
    virtual void SetCustomData(const Text& category, const Text& name, const Text& value,
        const ErrorReporterServiceFilter& = {}) = 0;
    virtual void ReportException(const std::exception&, const Text& context, const Value::Map& metadata = {},
        const ErrorReporterServiceFilter& = {}) = 0;
};

// Ignores all reports. Used on devices that don't send any, and in tests.
class NoErrorReports final : public IErrorReporterApi {
    using Filter = ErrorReporterServiceFilter;
    void LeaveBreadcrumb(const Breadcrumb&, const Filter&) override {}
    void NotifyErrorReport(const ErrorReport&, const Filter&) override {}
    void Log(const Text& /*message*/, const Text& /*breadcrumb*/, const Filter&) override {}
    void SetCustomData(
        const Text& /*category*/, const Text& /*name*/, const Text& /*value*/, const Filter&) override {}
    void ReportException(const std::exception&, const Text& /*context*/, const Value::Map& /*metadata*/,
        const Filter&) override {}
};

}
