// Several services behind the one way to error reporting, chosen by name, and filters for what they needn't hear of.
//
//   ErrorReporterServices all;
//   all.Register("bugsnag", reports);                                    // the first is the default
//   filters.Add("report.severity", [](const Value& severity) { return severity == Value("info"); });
//   if (filters.Drops(ReportView(report))) return;
#pragma once
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class ErrorReporterServices final : public IErrorReporterApi {
public:
    using Filter = ErrorReporterServiceFilter;

    // of two with one name, in any case, the first stays
    void Register(const Text& name, Ref<IErrorReporterApi> service);
    // each once; an unknown name means the default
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

// What a filter may ask of a step or a report, by key. An unknown key throws.
class IFilteredObject {
public:
    virtual ~IFilteredObject() = default;
    virtual Value GetValue(const Text& key) const = 0;
};

// "breadcrumb.message", ".type", ".metadata", ".timestamp"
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

// "report.message", ".class", ".type" and ".stacktrace" are the first error's; ".messages" and so on those of all. Also
// ".context", ".severity", ".groupingid" and ".metadata.CATEGORY". "event" means the same as "report".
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
    // a filter by key that fails is logged, and drops nothing
    bool Drops(const IFilteredObject& object) const;

private:
    std::vector<Whole> _whole;
    OrderedMap<Text, std::vector<Part>> _byKey;
};

}
