// Writes reports of errors and crashes. Each report is a readable file in the folder "reports" of the
// player's data, and contains the latest breadcrumbs, which tell what happened before. Only the 50 newest
// reports are kept. Any thread may report errors.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/error_reporter.h"
#include "sdk/config/remote_config.h"

namespace Corvane {

class ErrorReports : public IErrorReporterApi {
public:
    // Starts the package. Only a percentage of the devices reports errors.
    static void Init();
    // From now on, a crash leaves a report, too.
    static void CatchCrashes();

    ErrorReports();

    void LeaveBreadcrumb(const Breadcrumb& step, const ErrorReporterServiceFilter& filter) override;
    void NotifyErrorReport(const ErrorReport& report, const ErrorReporterServiceFilter& filter) override;
    void Log(const Text& message, const Text& breadcrumb, const ErrorReporterServiceFilter& filter) override;
    void SetCustomData(const Text& category, const Text& name, const Text& value,
        const ErrorReporterServiceFilter& filter) override;
    void ReportException(const std::exception& failure, const Text& context, const Value::Map& metadata,
        const ErrorReporterServiceFilter& filter) override;

    static std::filesystem::path Folder();

private:
    void PrepareCrashReport();
    bool IsNew(const std::string& error);  // returns false if it was reported in the last seconds

    // Recursive, because code that holds the lock may log an error, which is reported, too.
    std::recursive_mutex _lock;
    std::deque<Value> _breadcrumbs;  // the latest breadcrumbs
    Value::Map _customData;        // set by SetCustomData, by category
    Text _lastScreen;               // the screen or popup that was opened last
    std::map<std::string, DateTime> _recentErrors;  // errors of the last seconds, with their times
    // The text for a crash report. The previous text is kept, too: another thread may be crashing and
    // writing it while it is replaced.
    std::shared_ptr<const std::string> _crashState, _previousCrashState;

    // These settings are read once, because remote settings belong to the main thread.
    size_t _maxBreadcrumbs;
    int _secondsPerError;   // an error that occurs again within this time isn't reported
    int _enabledTypes;         // has a bit for each type of breadcrumb that is kept
    size_t _minReportLevel;  // the lowest level of a report
    size_t _minLogLevel;    // the lowest level of a log entry that becomes a breadcrumb
    bool _isLogHandled;     // false: reports of logged errors say "unhandled"
    Connections _connections;
};

}
