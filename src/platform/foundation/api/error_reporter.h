// The one way to crash and error reporting. Whoever stands behind it is chosen by a filter; without one, the default.
#pragma once
#include "base/value.h"

namespace Corvane {
using namespace Base;

struct ErrorReporterServiceFilter {
    bool excludeDefaultServices = false;
    bool includeAllServices = false;
    std::vector<Text> serviceNames;

    static ErrorReporterServiceFilter ForAllServices() { return {false, true, {}}; }
    static ErrorReporterServiceFilter ForServicesExcludingDefault(std::vector<Text> names) {
        return {true, false, std::move(names)};
    }
};

// A short entry that goes along with the next report.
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
    Text groupingHash;  // reports with the same one are counted together; absent: the service groups them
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

// Where nobody is told: on devices that don't report, and in tests.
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
