#include "platform/foundation/bugsnag_adapter.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "platform/foundation/api/setting.h"

namespace Kindrel {

namespace {

Corvane::ErrorReporterServiceFilter Bugsnag() {
    return Corvane::ErrorReporterServiceFilter::ForServicesExcludingDefault({"bugsnag"});
}

Value::Map Data(const LogEntry& entry) {
    Value::Map data;
    for (auto& [key, value] : entry.dimensions) data.Set(key, value);
    return data;
}

// Returns the class of a function, by which reports are grouped: "Lexaro::Shop" for
// "void Lexaro::Shop::Buy(int)".
std::string ClassOf(std::string_view function) {
    function = function.substr(0, function.find('('));
    function.remove_prefix(function.rfind(' ') + 1);
    return std::string(function.substr(0, function.rfind("::")));
}

Value::Map CallSite(const std::source_location& where) {
    return {{"className", ClassOf(where.function_name())}, {"fileNameFull", where.file_name()},
        {"lineNumber", std::to_string(where.line())}};
}

}

void BugsnagAdapter::Write(const LogEntry& entry) {
    if (entry.level == LogLevel::Error || !entry.exception.empty()) {
        Report(entry);
    } else {
        LeaveBreadcrumb(entry);
    }
}

void BugsnagAdapter::LeaveBreadcrumb(const LogEntry& entry) const {
    Value::Map metadata = _enrichBreadcrumbs ? CallSite(entry.where) : Value::Map();
    metadata.Set("message", entry.message);
    for (auto& [key, value] : entry.dimensions) metadata.Set(key, value);
    _reporter->LeaveBreadcrumb(
        {entry.level == LogLevel::Info ? "Info" : "Warning", "log", std::move(metadata)}, Bugsnag());
}

void BugsnagAdapter::Report(const LogEntry& entry) const {
    Corvane::ErrorReport report;
    report.errorClass =
        entry.exception.empty() ? Text(ClassOf(entry.where.function_name())) : Text(entry.exception);
    report.message = entry.message;
    if (entry.level == LogLevel::Info) {
        report.severity = "info";
    } else if (entry.level == LogLevel::Warn || _errorsAsWarnings) {
        report.severity = "warning";
    } else {
        report.severity = "error";
    }
    if (!entry.dimensions.empty()) report.metadataPerCategory.Set("DATA", Data(entry));
    report.metadataPerCategory.Set("LOG", CallSite(entry.where));
    if (_useCustomHashGroup) {
        report.groupingHash = HexLower(Md5(AsBytes(report.errorClass + "\n" + report.message)));
    }
    _reporter->NotifyErrorReport(report, Bugsnag());
}

static const Setting<bool> EnrichesBreadcrumbs{"logging-bugsnag-enrich-breadcrumbs"};
static const Setting<bool> GroupsByHash{"logging-bugsnag-custom-grouping-hash"};
static const Setting<bool> TakesErrorsForWarnings{"logging-bugsnag-errors-as-warning"};

void BugsnagAdapter::FollowSettings() {
    LogBuilder changes;
    bool changed = false;
    for (auto [setting, value] : {std::pair(&EnrichesBreadcrumbs, &_enrichBreadcrumbs),
             {&GroupsByHash, &_useCustomHashGroup}, {&TakesErrorsForWarnings, &_errorsAsWarnings}}) {
        const bool now = setting->Or(*value);
        const bool before = value->exchange(now);
        if (before == now) continue;
        changes.WithDimension(std::string(setting->Key), now);
        changed = true;
    }
    if (changed) changes.Info("Logging configuration of bugsnag changed");
}

}
