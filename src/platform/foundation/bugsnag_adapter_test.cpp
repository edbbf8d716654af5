/*
 * Checks how log messages reach an error reporter. Log passes messages to the adapter, the only
 * logger that Sinks returns, and the adapter passes them to Reporter, which records them. The
 * single test runs in order: later checks use indexes such as reports[2], so a message added
 * earlier shifts them.
 */
#include <gtest/gtest.h>

#include "platform/foundation/bugsnag_adapter.h"
#include "platform/foundation/testing.h"

using namespace Kindrel;

namespace {

// Records breadcrumbs and reports in the order in which they arrive. The overrides with empty
// bodies ignore their input, so the test wouldn't notice a call to them.
struct Reporter : Corvane::IErrorReporterApi {
    std::vector<Corvane::Breadcrumb> breadcrumbs;
    std::vector<Corvane::ErrorReport> reports;
    void LeaveBreadcrumb(
        const Corvane::Breadcrumb& b, const Corvane::ErrorReporterServiceFilter& filter) override {
        EXPECT_EQ(filter.serviceNames, std::vector<Text>{"bugsnag"});
        breadcrumbs.push_back(b);
    }
    void NotifyErrorReport(
        const Corvane::ErrorReport& r, const Corvane::ErrorReporterServiceFilter&) override {
        reports.push_back(r);
    }
    void Log(const Text& /*message*/, const Text& /*breadcrumb*/,
        const Corvane::ErrorReporterServiceFilter&) override {}
    void SetCustomData(const Text& /*category*/, const Text& /*name*/, const Text& /*value*/,
        const Corvane::ErrorReporterServiceFilter&) override {}
    void ReportException(const std::exception&, const Text& /*context*/, const Value::Map& /*metadata*/,
        const Corvane::ErrorReporterServiceFilter&) override {}
};

struct Sinks : ILogService {
    Ref<ILog> sink;
    bool IsInfoEnabled() const override { return true; }
    std::vector<Ref<ILog>> Loggers() const override { return {sink}; }
};

struct Shop {
    // This error carries no exception. Its report is expected to have the error class "Shop", so
    // the class that logs matters here.
    void Open() const { Log::Error("broken", {{"game", 7}}); }
};

}

TEST(BugsnagAdapter, SendsMessagesAsBreadcrumbsAndErrorsAsReports) {
    auto reporter = Make<Reporter>();
    auto adapter = Make<BugsnagAdapter>(reporter);
    auto sinks = Make<Sinks>();
    sinks->sink = adapter;
    Log::Initialize(sinks);

    Log::Warn("slow");
    ASSERT_EQ(reporter->breadcrumbs.size(), 1);
    EXPECT_EQ(reporter->breadcrumbs[0].message, "Warning");
    // The breadcrumb's own message is only the level. The logged text is in its metadata.
    EXPECT_EQ(reporter->breadcrumbs[0].metadata, (Value::Map{{"message", "slow"}}));

    Shop().Open();
    // A warning with an exception becomes a report and not a breadcrumb, so this is the second
    // report.
    Log::Warn(InvalidOperation("odd"));
    ASSERT_EQ(reporter->reports.size(), 2);
    EXPECT_EQ(reporter->reports[0].errorClass, "Shop");
    EXPECT_EQ(reporter->reports[0].severity, "error");
    EXPECT_EQ(reporter->reports[0].metadataPerCategory.At("DATA"), (Value::Map{{"game", "7"}}));
    EXPECT_EQ(reporter->reports[1].severity, "warning");
    EXPECT_EQ(reporter->reports[1].errorClass, "Base::InvalidOperation");
    EXPECT_FALSE(reporter->reports[1].metadataPerCategory.Contains("DATA"));

    Testing::GiveSettings(
        {{"logging-bugsnag-custom-grouping-hash", "true"}, {"logging-bugsnag-errors-as-warning", "true"}});
    adapter->ApplySettings();
    adapter->ApplySettings();
    ASSERT_EQ(reporter->breadcrumbs.size(), 2);  // the second call has found no change
    EXPECT_EQ(reporter->breadcrumbs[1].metadata["logging-bugsnag-errors-as-warning"], "True");

    // One statement logs both errors, so they agree in place and text and must get the same
    // grouping hash.
    for (int i = 0; i < 2; ++i) Log::Error("again");
    EXPECT_EQ(reporter->reports[2].severity, "warning");
    EXPECT_EQ(reporter->reports[2].groupingHash, reporter->reports[3].groupingHash);
    // Two null hashes would pass the comparison above as well.
    EXPECT_NE(reporter->reports[2].groupingHash, nullptr);
}
