// Where the log goes beside the program's own output, and whether info is written at all: the server says so, and the
// console for the length of a command.
#pragma once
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

    void SetInfo(bool enabled);        // lasting: it holds at the next start, too
    void SetInfoForCommand(bool enabled) { _forCommand = enabled; }
    static void TellStack(bool enabled);  // with each entry; lasting, too
    static bool TellsStack();

private:
    void ReadSettings();

    mutable std::mutex _lock;
    std::vector<Ref<ILog>> _loggers;
    std::atomic<bool> _info = false, _forCommand = false;
    Connection _settings;
};

}
