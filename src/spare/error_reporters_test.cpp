/*
 * Checks two halves of error reporting: which registered reporters a service filter selects, and
 * which reports are dropped by filters over a view's keyed values. The first test compares whole
 * lists, so the order of the reporters counts as well as their presence. The second adds filters
 * to one collection step by step, so each expectation depends on what was added before it.
 */
#include "spare/error_reporters.h"

#include <gtest/gtest.h>

using namespace Corvane;

TEST(ErrorReporters, AreChosenByName) {
    ErrorReporterServices reporters;
    using Filter = ErrorReporterServiceFilter;
    EXPECT_EQ(reporters.Chosen({}).size(), 1u);  // a service that ignores all reports
    const Ref<IErrorReporterApi> first = Make<NoErrorReports>();
    const Ref<IErrorReporterApi> second = Make<NoErrorReports>();
    reporters.Register(" Bugsnag ", first);
    reporters.Register("bugsnag", second);
    reporters.Register("other", second);
    const std::vector<Ref<IErrorReporterApi>> onlyFirst{first};
    const std::vector<Ref<IErrorReporterApi>> onlySecond{second};
    const std::vector<Ref<IErrorReporterApi>> both{first, second};
    EXPECT_EQ(reporters.Chosen({}), onlyFirst);
    EXPECT_EQ(reporters.Chosen(Filter::ForAllServices()), both);
    EXPECT_EQ(reporters.Chosen(Filter::ForServicesExcludingDefault({"OTHER"})), onlySecond);
    // A filter whose names match nothing falls back to the same list as an empty filter, here just
    // `first`, while a blank name throws.
    EXPECT_EQ(reporters.Chosen(Filter::ForServicesExcludingDefault({"unknown"})), onlyFirst);
    EXPECT_THROW(reporters.Chosen(Filter::ForServicesExcludingDefault({" "})), InvalidArgument);
}

TEST(ErrorReporters, DropReportsThatMatchAFilter) {
    const ErrorReport report{"Shop", "No coins", "warning", "lobby", {{"custom", {{"level", 7}}}}, nullptr};
    const ReportView view(report,
        {{"Shop", "No coins", "error", std::vector<StackFrame>{{"", "Buy", "shop.cpp", 3}}},
            {"Purse", "Empty"}});
    // The severity is expected from the report itself, "warning", although its first exception
    // carries "error".
    const std::pair<const char*, Value> values[] = {
        {"event.severity", "warning"},
        {"report.groupingid", ""},
        {"report.metadata.custom", Value::Map{{"level", 7}}},
        {"report.class", "Shop"},
        {"report.classes", Value::List{"Shop", "Purse"}},
        {"report.messages", Value::List{"No coins", "Empty"}},
        {"report.stacktrace", "at Buy(shop.cpp:3)\n"},
    };
    for (auto& [key, value] : values) EXPECT_EQ(view.GetValue(key), value) << key;
    EXPECT_THROW(view.GetValue("report.colour"), InvalidOperation);

    ReportFilters filters;
    EXPECT_FALSE(filters.Drops(view));
    filters.Add("report.colour", [](const Value&) { return true; });  // an unknown key drops nothing
    EXPECT_FALSE(filters.Drops(view));
    filters.Add("report.metadata.custom", [](const Value& custom) { return custom["level"] == Value(7); });
    EXPECT_TRUE(filters.Drops(view));
    // An empty report has no custom metadata, so the filter that dropped `view` finds no level 7
    // here.
    EXPECT_FALSE(filters.Drops(ReportView(ErrorReport{})));
}
