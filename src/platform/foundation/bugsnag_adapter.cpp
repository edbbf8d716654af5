/*
 * Turns log entries into calls of the error reporter. Write chooses between LeaveBreadcrumb and
 * Report, and both pass the filter that names bugsnag. The place in the code that has logged is
 * reduced to a class name by ClassOf, which also serves as the error class when there is no
 * exception. Three atomic flags shape the output: they start as false, only ApplySettings changes
 * them, and the two paths read them anew for each entry, so a change takes effect with the next
 * one, even on other threads.
 */
#include "platform/foundation/bugsnag_adapter.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "base/strings.h"
#include "platform/foundation/api/setting.h"

namespace Kindrel {

namespace {

Corvane::ErrorReporterServiceFilter BugsnagFilter() {
    return Corvane::ErrorReporterServiceFilter::ForServicesExcludingDefault({"bugsnag"});
}

Value::Map DimensionsOf(const LogEntry& entry) {
    Value::Map data;
    for (auto& [key, value] : entry.dimensions) data.Set(key, value);
    return data;
}

// Returns the class of a function, by which reports are grouped: "Lexaro::Shop" for
// "Item &Lexaro::(anonymous namespace)::Shop::Find(int)".
std::string ClassOf(std::string_view function) {
    // This has to come first: the text contains a parenthesis, at which the next step would cut.
    // The example then becomes "Item &Lexaro::Shop::Find" and, without its return type,
    // "Lexaro::Shop::Find".
    std::string name = Replace(function, "(anonymous namespace)::", "");
    name = name.substr(0, name.find('('));
    // If there is no return type, as with a constructor, find_last_of returns npos, and npos + 1
    // is 0, so nothing is erased.
    name.erase(0, name.find_last_of(" &*") + 1);
    // For a free function outside any namespace rfind returns npos, and the whole name is kept:
    // "int main()" gives "main".
    return name.substr(0, name.rfind("::"));
}

Value::Map CallSite(const std::source_location& where) {
    return {{"className", ClassOf(where.function_name())}, {"fileNameFull", where.file_name()},
        {"lineNumber", std::to_string(where.line())}};
}

}

void BugsnagAdapter::Write(const LogEntry& entry) {
    // An exception counts more than the level, so even an Info entry becomes a report if it has
    // one.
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
    // Errors never get here, as Write sends them to Report, so every level other than Info is
    // labelled as a warning.
    _reporter->LeaveBreadcrumb(
        {entry.level == LogLevel::Info ? "Info" : "Warning", "log", std::move(metadata)}, BugsnagFilter());
}

void BugsnagAdapter::Report(const LogEntry& entry) const {
    Corvane::ErrorReport report;
    // Without an exception, the class that has logged takes its place, so that such reports can
    // still be told apart.
    report.errorClass =
        entry.exception.empty() ? Text(ClassOf(entry.where.function_name())) : Text(entry.exception);
    report.message = entry.message;
    // Info stays "info" even if errors are reported as warnings; that flag only lowers what would
    // otherwise be "error".
    if (entry.level == LogLevel::Info) {
        report.severity = "info";
    } else if (entry.level == LogLevel::Warn || _errorsAsWarnings) {
        report.severity = "warning";
    } else {
        report.severity = "error";
    }
    if (!entry.dimensions.empty()) report.metadataPerCategory.Set("DATA", DimensionsOf(entry));
    report.metadataPerCategory.Set("LOG", CallSite(entry.where));
    if (_useCustomHashGroup) {
        // The line break keeps the two parts apart: without it, "Ab" with "c" and "A" with "bc"
        // would have the same hash. As the whole message is included, messages that differ only in
        // a number fall into different groups. MD5 merely makes a short key here.
        report.groupingHash = HexLower(Md5(AsBytes(report.errorClass + "\n" + report.message)));
    }
    _reporter->NotifyErrorReport(report, BugsnagFilter());
}

// None of the three has a default value of its own, and ApplySettings reads them with Or, so that
// default isn't used there.
static const Setting<bool> EnrichBreadcrumbsSetting{"logging-bugsnag-enrich-breadcrumbs"};
static const Setting<bool> CustomHashGroupSetting{"logging-bugsnag-custom-grouping-hash"};
static const Setting<bool> ErrorsAsWarningsSetting{"logging-bugsnag-errors-as-warning"};

void BugsnagAdapter::ApplySettings() {
    LogBuilder changes;
    bool changed = false;
    // Pairs each setting with the flag that it controls. Only the first pair spells out its type,
    // from which the type of the list is deduced.
    for (auto [setting, value] : {std::pair(&EnrichBreadcrumbsSetting, &_enrichBreadcrumbs),
             {&CustomHashGroupSetting, &_useCustomHashGroup},
             {&ErrorsAsWarningsSetting, &_errorsAsWarnings}}) {
        // The present value is the fallback: if a flag is true and its setting disappears or can't
        // be converted, it stays true instead of returning to false.
        const bool isOn = setting->Or(*value);
        // Stores the new value and returns the old one in a single step, so the comparison below
        // uses exactly the value that was replaced.
        const bool wasOn = value->exchange(isOn);
        if (wasOn == isOn) continue;
        changes.WithDimension(std::string(setting->Key), isOn);
        changed = true;
    }
    // Logged once after the loop with all changed keys, and not at all if every flag has kept its
    // value, so applying the settings repeatedly doesn't fill the log.
    if (changed) changes.Info("Logging configuration of bugsnag changed");
}

}
