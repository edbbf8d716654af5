// Sends error reports to several services, which are chosen by name. Filters can drop reports.
//
//   ErrorReporterServices all;
//   all.Register("bugsnag", reports);  // the first service is the default
//   filters.Add("report.severity", [](const Value& severity) { return severity == Value("info"); });
//   if (filters.Drops(ReportView(report))) return;
#pragma once
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class ErrorReporterServices final : public IErrorReporterApi {
public:
    using Filter = ErrorReporterServiceFilter;

    // Ignores the service if the name is taken. Upper and lower case don't matter.
    void Register(const Text& name, Ref<IErrorReporterApi> service);
    // Returns each service only once. The default service takes the place of those with an unknown name.
    std::vector<Ref<IErrorReporterApi>> Chosen(const Filter& filter) const;

    void LeaveBreadcrumb(const Breadcrumb& step, const Filter& filter) override;
    void NotifyErrorReport(const ErrorReport& report, const Filter& filter) override;
    void Log(const Text& message, const Text& breadcrumb, const Filter& filter) override;
    void SetCustomData(
        const Text& category, const Text& name, const Text& value, const Filter& filter) override;
    void ReportException(const std::exception& failure, const Text& context, const Value::Map& metadata,
        const Filter& filter) override;

private:
    OrderedMap<Text, Ref<IErrorReporterApi>> _services;
};

// Gives filters the values of a breadcrumb or report. GetValue throws for an unknown key.
class IFilteredObject {
public:
    virtual ~IFilteredObject() = default;
    virtual Value GetValue(const Text& key) const = 0;
};

// The keys are "breadcrumb.message", "breadcrumb.type", "breadcrumb.metadata" and "breadcrumb.timestamp".
// "breadcrumb" gives a map with the first three.
class BreadcrumbView final : public IFilteredObject {
public:
    explicit BreadcrumbView(const Breadcrumb& step, DateTime when = {}) : _step(step), _when(when) {}
    Value GetValue(const Text& key) const override;

private:
    const Breadcrumb& _step;
    const DateTime _when;
};

struct StackFrame {
    Text Address, Method, File;
    int Line = 0;
};
struct ReportedError {
    Text Class, Message, Type = "error";
    std::optional<std::vector<StackFrame>> Stack{};
    Text Stacktrace() const;
};

// These are the keys. They can also begin with "event" instead of "report".
//   report                                                              class, message and severity in a map
//   report.message, report.class, report.type, report.stacktrace        of the first error
//   report.messages, report.classes, report.types, report.stacktraces   lists with those of all errors
//   report.context, report.severity, report.groupingid, report.metadata.CATEGORY
class ReportView final : public IFilteredObject {
public:
    explicit ReportView(const ErrorReport& report)
        : ReportView(report, {{report.errorClass, report.message}}) {}
    ReportView(const ErrorReport& report, std::vector<ReportedError> errors)
        : _report(report), _errors(std::move(errors)) {}
    Value GetValue(const Text& key) const override;

private:
    const ErrorReport& _report;
    const std::vector<ReportedError> _errors;
};

class ReportFilters {
public:
    using Whole = std::function<bool(const IFilteredObject&)>;
    using Part = std::function<bool(const Value&)>;
    void Add(Whole drops) { _whole.push_back(std::move(drops)); }
    void Add(const Text& key, Part drops) { _byKey[key].push_back(std::move(drops)); }
    // If a filter for a key fails, this is logged, and the other filters for that key are skipped.
    bool Drops(const IFilteredObject& object) const;

private:
    std::vector<Whole> _whole;
    OrderedMap<Text, std::vector<Part>> _byKey;
};

}
