/*
 * Checks the reports by reading back the files that ErrorReports writes. Each test starts with an
 * empty report folder, feeds breadcrumbs, custom data, errors, a hang or a crash to an
 * ErrorReports object, and parses what is then on disk with WrittenReports(). Settings must be in
 * the preferences before the object is made, because its constructor copies them.
 */
#include "sdk/care/error_reports.h"

#include <csignal>

#include "base/files.h"
#include "base/json.h"
#include "engine/preferences.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/care/hang_watch.h"

using namespace Corvane;
namespace fs = std::filesystem;

namespace {

// All reports, the oldest first.
std::vector<Value> WrittenReports() {
    // The set sorts by path, and file names begin with the UTC time, so the order is by age. If
    // the folder doesn't exist, the error code keeps the iterator from throwing and the result is
    // empty.
    std::set<fs::path> files;
    std::error_code none;
    for (auto& entry : fs::directory_iterator(ErrorReports::Folder(), none)) {
        // A report that is still being written has another extension.
        if (entry.path().extension() == ".json") files.insert(entry.path());
    }
    std::vector<Value> reports;
    for (auto& file : files) reports.push_back(ParseJson(AsChars(*ReadFile(file)), true));
    return reports;
}

struct Reports : testing::Test {
    Reports() { fs::remove_all(ErrorReports::Folder()); }
};

}

TEST_F(Reports, ContainTheLastStepsButNoSecrets) {
    ErrorReports reports;
    for (int i = 0; i < 30; ++i) {
        reports.LeaveBreadcrumb(
            {Concat("step ", i), "user", {{"screen", "lobby"}, {"sessionToken", "sesame"}}}, {});
    }
    reports.SetCustomData("user", "Level", "7", {});
    reports.SetCustomData("user", "Email", "ann@example.com", {});
    // The metadata ends up in the category "custom". It plays no part in recognizing a repeated
    // error: only class and message are compared, so the next call counts as the same error
    // although its metadata is empty.
    reports.ReportException(
        InvalidOperation("No board for ann@example.com"), "while playing", {{"game", "g1"}}, {});
    // The same error in the next frame isn't reported again.
    reports.ReportException(InvalidOperation("No board for ann@example.com"), "while playing", {}, {});
    // This error is meant for another service.
    reports.ReportException(InvalidOperation("not for us"), "", {},
        ErrorReporterServiceFilter::ForServicesExcludingDefault({"other"}));

    auto written = WrittenReports();
    ASSERT_EQ(written.size(), 1u);
    auto& report = written[0];
    EXPECT_EQ(report["errorClass"], Value("Base::InvalidOperation"));
    EXPECT_EQ(report["message"], Value("No board for ***"));
    EXPECT_EQ(report["custom"]["game"], Value("g1"));
    EXPECT_EQ(report["state"]["user"]["Level"], Value("7"));
    auto& steps = report["breadcrumbs"].As<Value::List>();
    ASSERT_EQ(steps.size(), 25u);
    // 30 steps with a limit of 25 push out steps 0 to 4.
    EXPECT_EQ(steps[0]["message"], Value("step 5"));
    EXPECT_EQ(steps[24]["metadata"]["screen"], Value("lobby"));

    std::string json = ToJson(report);
    EXPECT_EQ(json.find("sesame"), json.npos);
    EXPECT_EQ(json.find("example.com"), json.npos);
}

TEST_F(Reports, FollowTheServersSettings) {
    auto& preferences = Engine::Preferences::Shared();
    preferences.Set("QD.ErrorReporter.BugsnagNotifyLevel", "error");
    // The level is trimmed and compared in lower case, so this is level 1: the "Info" entry (0) is
    // dropped and "Warning" (1) is kept.
    preferences.Set("QD.ErrorReporter.BugsnagBreadcrumbLogLevel", "Warning ");
    preferences.Set("QD.ErrorReporter.BugsnagExceptionLogsAsHandled", "false");

    ErrorReports reports;
    for (auto* level : {"Info", "Warning"}) {
        reports.LeaveBreadcrumb({level, "log", {{"message", "said"}}}, {});
    }
    // Navigation also sets the last screen, which becomes the context of a report that has none of
    // its own.
    reports.LeaveBreadcrumb({"LOBBY_HOME", "Navigation", {}}, {});
    reports.LeaveBreadcrumb({"tap", "click", {{"message", "Play"}}}, {});  // this type is unknown
    reports.NotifyErrorReport({"Shop", "A warning", "warning", {}, {}, {}}, {});
    // An unknown severity counts as "error", which passes the minimum level, while the warning
    // above doesn't. The category "LOG" marks a logged error, which is "unhandled" because of the
    // setting "false".
    reports.NotifyErrorReport({"Shop", "An error", "fatal", {}, {{"LOG", {{"className", "Shop"}}}}, {}}, {});
    // This comes before the checks, because a failed ASSERT leaves the test at once and the
    // settings would remain for later tests.
    preferences.DeleteAll();

    const auto written = WrittenReports();
    ASSERT_EQ(written.size(), 1u);
    EXPECT_EQ(written[0]["severity"], Value("error"));
    EXPECT_EQ(written[0]["context"], Value("LOBBY_HOME"));
    EXPECT_EQ(written[0]["unhandled"], Value(true));
    EXPECT_EQ(written[0]["custom"]["last_breadcrumb_name"], Value("Play"));
    std::string types;
    for (auto& step : written[0]["breadcrumbs"].As<Value::List>()) types += step["type"].ToText() + " ";
    EXPECT_EQ(types, "log navigation manual ");
}

TEST_F(Reports, AreWrittenWhenTheProgramHangs) {
    const auto reports = Make<ErrorReports>();
    {
        // Nobody calls Update() here, so the main thread seems to hang.
        HangWatch watch(reports, std::chrono::milliseconds(10));
        // The deadline turns a missing report into a failed check instead of an endless loop.
        const auto end = HangWatch::Clock::now() + std::chrono::seconds(60);
        while (WrittenReports().empty() && HangWatch::Clock::now() < end) std::this_thread::yield();
    }
    ASSERT_EQ(WrittenReports().size(), 1u);
    EXPECT_EQ(WrittenReports()[0]["errorClass"], Value("ANR"));
}

TEST_F(Reports, RepeatedErrorsAreReportedOnceEach) {
    ErrorReports reports;
    // The two errors alternate, so comparing each one only with its predecessor would let all ten
    // through.
    for (int frame = 0; frame < 5; ++frame) {
        for (const char* message : {"no rule", "no board"}) {
            reports.ReportException(InvalidOperation(message), "", {}, {});
        }
    }
    EXPECT_EQ(WrittenReports().size(), 2u);
}

TEST_F(Reports, OnlyTheNewestFiftyStay) {
    ErrorReports reports;
    // The messages differ, so none is held back as a repetition. Once 50 files exist, the oldest
    // is deleted before the next is written: 49 + 1.
    for (int i = 0; i < 55; ++i) reports.ReportException(InvalidOperation(Concat(i)), "", {}, {});
    auto written = WrittenReports();
    EXPECT_LE(written.size(), 50u);
    EXPECT_EQ(written.back()["message"], Value("54"));
}

TEST_F(Reports, AreAlsoWrittenAfterACrash) {
    for (bool throws : {false, true}) {
        fs::remove_all(ErrorReports::Folder());
        // The statement runs in a child process, so only the files survive it. In the second round
        // the exception leaves its thread and std::terminate is called. That handler reports
        // through the registered service and marks the crash as reported, so the SIGABRT that
        // follows adds no second file.
        EXPECT_DEATH(
            {
                auto reports = Make<ErrorReports>();
                Kindrel::CommonServiceFactory::Register<IErrorReporterApi>(reports);
                ErrorReports::CatchCrashes();
                reports->LeaveBreadcrumb({"opened the board", "navigation", {}}, {});
                if (throws) std::thread([] { throw InvalidOperation("nobody catches this"); }).join();
                raise(SIGSEGV);
            },
            "");
        auto written = WrittenReports();
        ASSERT_EQ(written.size(), 1u);
        EXPECT_EQ(written[0]["errorClass"], Value(throws ? "Base::InvalidOperation" : "SIGSEGV"));
        // A signal's report takes the last screen as context, an uncaught exception's the text
        // given by the terminate handler.
        EXPECT_EQ(written[0]["context"], Value(throws ? "nobody caught it" : "opened the board"));
        EXPECT_EQ(written[0]["breadcrumbs"].As<Value::List>().back()["message"], Value("opened the board"));
    }
}
