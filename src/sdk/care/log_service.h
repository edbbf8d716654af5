// Where the log goes beside the program's own output, and whether info is written at all: the server says so, and the
// console for a command and its answer.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/log.h"

namespace Harbix {

class LogService : public ILogService {
public:
    // The one there is; at its first use it takes the log over.
    static Ref<LogService> Instance();
    LogService();

    bool IsInfoEnabled() const override { return _info || _forCommand; }
    std::vector<Ref<ILog>> Loggers() const override;
    void Add(Ref<ILog> logger);
    void Remove(const Ref<ILog>& logger);

    void SetInfo(bool enabled);  // lasting: it holds at the next start, too
    void SetInfoForCommand();  // also while a server may still answer it
    static void TellStack(bool enabled);  // with each entry; lasting, too
    static bool TellsStack();

private:
    void ReadSettings();
    Routine AwaitAnswer();

    mutable std::mutex _lock;
    std::vector<Ref<ILog>> _loggers;
    std::atomic<bool> _info = false, _forCommand = false;
    Routines _command;
    Connection _settings;
};

}
