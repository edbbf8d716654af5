/*
 * Passes breadcrumbs, reports and log messages on to the services that a filter selects, and lets
 * filters inspect a breadcrumb or report by key. The calls of ErrorReporterServices go through
 * Chosen, which makes the list of receivers before the first of them is called. ReportFilters
 * works separately: it asks a view for the value of a key and hands it to the filters for that
 * key. The caller has to ask Drops before sending, as the services don't do it.
 */
#include "spare/error_reporters.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "sdk/core/logger.h"

namespace Corvane {

// ---- Services ----

static Text KeyOf(const Text& name) {
    if (name.Null()) throw InvalidArgument("Invalid Error Reporter Service name (null).");
    // Registration and lookup both use this form, so " Bugsnag " finds "bugsnag". A name of
    // nothing but spaces is rejected like an empty one.
    const Text key = ToLower(Trim(name.View()));
    if (key.Empty()) throw InvalidArgument(Concat("Invalid Error Reporter Service name \"", name, "\"."));
    return key;
}

void ErrorReporterServices::Register(const Text& name, Ref<IErrorReporterApi> service) {
    const Text key = KeyOf(name);
    // TryAdd leaves the registered service in place, which also keeps the default from changing.
    if (!_services.TryAdd(key, std::move(service))) {
        QDLogger::LogWarning(
            Concat("[ERROR-REPORTER] An Error Reporter Service named ", key, " was already registered."));
    }
}

std::vector<Ref<IErrorReporterApi>> ErrorReporterServices::Chosen(const Filter& filter) const {
    // Takes the default's place while nothing is registered. It is a single shared object, so
    // `add` recognizes it when it comes up again.
    static const Ref<IErrorReporterApi> noReports = Make<NoErrorReports>();
    const auto first = _services.Empty() ? noReports : _services.begin()->second;
    std::vector<Ref<IErrorReporterApi>> chosen;
    // The same service can come up as the default, under its name and in place of an unknown name.
    // Without this check it would get the same report repeatedly.
    auto add = [&](const Ref<IErrorReporterApi>& service) {
        if (!std::ranges::count(chosen, service)) chosen.push_back(service);
    };
    // If the default is excluded and no names are given, the list stays empty and the call reaches
    // no service.
    if (!filter.excludeDefaultServices) add(first);
    if (filter.includeAllServices) {
        for (auto& [name, service] : _services) add(service);
    } else {
        for (auto& name : filter.serviceNames) {
            // KeyOf throws for an absent or blank name. As this happens before the list is
            // complete, no service has been called by then. An unknown name brings in the default
            // even if the filter excludes it.
            const auto known = _services.Get(KeyOf(name));
            add(known ? known : first);
        }
    }
    return chosen;
}

void ErrorReporterServices::LeaveBreadcrumb(const Breadcrumb& step, const Filter& filter) {
    // The services are called in turn, here and in the methods below. An exception from one
    // reaches the caller, and the later ones are not called.
    for (auto& service : Chosen(filter)) service->LeaveBreadcrumb(step);
}
void ErrorReporterServices::NotifyErrorReport(const ErrorReport& report, const Filter& filter) {
    for (auto& service : Chosen(filter)) service->NotifyErrorReport(report);
}
void ErrorReporterServices::Log(const Text& message, const Text& breadcrumb, const Filter& filter) {
    for (auto& service : Chosen(filter)) service->Log(message, breadcrumb);
}
void ErrorReporterServices::SetCustomData(
    const Text& category, const Text& name, const Text& value, const Filter& filter) {
    for (auto& service : Chosen(filter)) service->SetCustomData(category, name, value);
}
void ErrorReporterServices::ReportException(
    const std::exception& failure, const Text& context, const Value::Map& metadata, const Filter& filter) {
    for (auto& service : Chosen(filter)) service->ReportException(failure, context, metadata);
}

// ---- Values for filters ----

Value BreadcrumbView::GetValue(const Text& key) const {
    if (key == "breadcrumb") {
        return Value::Map{{"message", _step.message}, {"type", _step.type}, {"metadata", _step.metadata}};
    }
    if (key == "breadcrumb.message") return _step.message;
    if (key == "breadcrumb.type") return _step.type;
    if (key == "breadcrumb.metadata") return _step.metadata;
    if (key == "breadcrumb.timestamp") return _when;
    throw InvalidOperation(Concat("BreadcrumbView Unsupported key ", key));
}

Text ReportedError::Stacktrace() const {
    // Keeps an error without a stack, which gives an absent text, apart from one whose stack has
    // no frames.
    if (!Stack) return nullptr;
    std::string text;
    for (auto& frame : *Stack) {
        text += Concat("at ", frame.Address, frame.Method, "(", frame.File, ":", frame.Line, ")\n");
    }
    return text;
}

Value ReportView::GetValue(const Text& asked) const {
    // Turns "event.severity" into "report.severity", so the comparisons below need a single
    // spelling. The exception at the end still quotes the key as it was asked for.
    const std::string key =
        asked.View().starts_with("event") ? Replace(asked, "event", "report") : asked.Str();
    constexpr std::string_view metadata = "report.metadata.";
    if (key.starts_with(metadata)) return _report.metadataPerCategory.Get(Text(Replace(key, metadata, "")));
    if (key == "report") {
        return Value::Map{
            {"class", _report.errorClass}, {"message", _report.message}, {"severity", _report.severity}};
    }
    if (key == "report.context") return _report.context;
    if (key == "report.severity") return _report.severity;
    if (key == "report.groupingid") return _report.groupingHash.Or("");
    static const std::pair<std::string_view, Text (*)(const ReportedError&)> ofErrors[] = {
        {"report.message", [](auto& error) { return error.Message; }},
        {"report.class", [](auto& error) { return error.Class; }},
        {"report.type", [](auto& error) { return error.Type; }},
        {"report.stacktrace", [](auto& error) { return error.Stacktrace(); }},
    };
    for (auto& [name, read] : ofErrors) {
        // Without errors, the singular keys give an empty value and the plural ones an empty list.
        // Neither throws.
        if (key == name) return _errors.empty() ? Value() : Value(read(_errors[0]));
        // Forms the plural of the name: "report.classes" ends with "sses" and is compared with
        // "report.class" + "es", while "report.messages" is compared with "report.message" + "s".
        if (key != Concat(name, key.ends_with("sses") ? "es" : "s")) continue;
        Value::List all;
        for (auto& error : _errors) all.push_back(read(error));
        return all;
    }
    throw InvalidOperation(Concat("ReportView Unsupported key ", asked));
}

bool ReportFilters::Drops(const IFilteredObject& object) const {
    // These filters come first and stand outside the try block, so their exceptions reach the
    // caller.
    if (std::ranges::any_of(_whole, [&](auto& drops) { return drops(object); })) return true;
    for (auto& [key, filters] : _byKey) {
        try {
            // Read once for the filters of this key. It throws if the object doesn't know the key,
            // as a ReportView does for "breadcrumb.type". The loop then goes on with the next key,
            // so this alone doesn't drop the object.
            const Value value = object.GetValue(key);
            if (std::ranges::any_of(filters, [&](auto& drops) { return drops(value); })) return true;
        } catch (const std::exception& failure) {
            QDLogger::LogWarning(
                Concat("Failed filtering for ", key, ". No filter will be applied.\n", failure.what()));
        }
    }
    return false;
}

}
