// Carries the log into the crash reports: info and warnings as breadcrumbs, errors and exceptions as reports.
#pragma once
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/log.h"

namespace Kindrel {

class BugsnagAdapter : public ILog, public ILogConfigurable {
public:
    explicit BugsnagAdapter(Ref<Corvane::IErrorReporterApi> reporter) : _reporter(std::move(reporter)) {}

    void Write(const LogEntry& entry) override;
    void FollowSettings() override;

private:
    void LeaveBreadcrumb(const LogEntry& entry) const;
    void Report(const LogEntry& entry) const;

    Ref<Corvane::IErrorReporterApi> _reporter;
    std::atomic<bool> _enrichBreadcrumbs = false;  // they say who logged
    // reports of one message from one place are counted together
    std::atomic<bool> _useCustomHashGroup = false;
    std::atomic<bool> _errorsAsWarnings = false;
};

}
