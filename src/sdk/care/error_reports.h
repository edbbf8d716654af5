// Reports of errors and crashes: a readable file each, in the folder "reports" of the player's data, with the last steps
// that led there. The newest fifty stay. Any thread.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/error_reporter.h"
#include "sdk/config/remote_config.h"

namespace Corvane {

class ErrorReports : public IErrorReporterApi {
public:
    static void Init();  // of the package: this device may be one of those that report nothing
    static void CatchCrashes();  // from now on what ends the program leaves a report, too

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
    void Prepare();
    bool IsNew(const std::string& error);

    std::recursive_mutex _lock;  // who fails while he holds it reports that, too
    std::deque<Value> _steps;
    Value::Map _custom;  // by category
    Text _place;  // where the player is
    std::map<std::string, DateTime> _reported;  // in the last seconds
    std::shared_ptr<const std::string> _prepared, _preparedBefore;  // for the one who crashes meanwhile

    // As they were at the start, for any thread.
    size_t _mostSteps;
    int _secondsPerError, _stepTypes;
    size_t _leastReported, _leastLogged;  // levels: of a report, and of what is logged and becomes a step
    bool _isLogHandled;
    Connections _connections;
};

}
