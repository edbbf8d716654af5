// Forwards the log to the error reporter: errors and exceptions as reports, everything else as breadcrumbs.
#pragma once
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/log.h"

namespace Kindrel {

class BugsnagAdapter : public ILog, public ILogConfigurable {
public:
    explicit BugsnagAdapter(Ref<Corvane::IErrorReporterApi> reporter) : _reporter(std::move(reporter)) {}

    void Write(const LogEntry& entry) override;
    void ApplySettings() override;

private:
    void LeaveBreadcrumb(const LogEntry& entry) const;
    void Report(const LogEntry& entry) const;

    Ref<Corvane::IErrorReporterApi> _reporter;
    std::atomic<bool> _enrichBreadcrumbs = false;  // adds the place in the code that has logged
    // Groups reports by class and message.
    std::atomic<bool> _useCustomHashGroup = false;
    std::atomic<bool> _errorsAsWarnings = false;
};

}
