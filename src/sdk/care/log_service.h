// Keeps the loggers that receive the log's entries, and decides whether entries of the level Info are
// written. The server's settings can enable these, and they are always enabled for a few seconds
// after a console command.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix {

class LogService : public ILogService {
public:
    // Returns the only instance. The first call creates it, and installs it in Log.
    static Ref<LogService> Instance();
    LogService();

    bool IsInfoEnabled() const override { return _isInfoEnabled || _isEnabledForCommand; }
    std::vector<Ref<ILog>> Loggers() const override;
    void AddLogger(Ref<ILog> logger);
    void RemoveLogger(const Ref<ILog>& logger);

    void SetInfoEnabled(bool enabled);  // saved for the next start, too
    // Enables info for a few seconds, so that a console command can log its answer, even one from the server.
    void EnableInfoForCommand();
    static void SetLogsCallStack(
        bool enabled);  // adds the call stack to each entry; saved for the next start, too
    static bool LogsCallStack();

private:
    void ReadSettings();
    Routine EnableInfoBriefly();

    mutable std::mutex _lock;
    std::vector<Ref<ILog>> _loggers;
    std::atomic<bool> _isInfoEnabled = false, _isEnabledForCommand = false;
    Routines _commandRoutines;
    Connection _settingsUpdates;
};

}
