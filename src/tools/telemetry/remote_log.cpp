/*
 * Gathers log lines and sends them to the server in batches. The sink added by the constructor
 * passes entries to Note on the main thread, Note queues them while remote logging is on, and the
 * second ticker calls Send at least ten seconds after the last batch.
 */
#include "tools/telemetry/remote_log.h"

#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/care/log_service.h"
#include "tools/api/records/diagnostic_routes.h"

namespace Lexaro {

static constexpr const char* RemotePreference = "LoggingSystemRemoteConfig";
static const Setting<bool> TakesLogs{"logging-kibana-system-enabled"};

static bool IsRemoteLogOn() {
    // Asked for each line in Note; lines already queued are still sent after it turns false.
    return PlayerPrefsProxy::GetBool(RemotePreference, false) && TakesLogs();
}

RemoteLog::RemoteLog() {
    struct Sink : ILog {
        explicit Sink(RemoteLog* log) : log(log) {}
        const Weak<RemoteLog> log;
        void Write(const LogEntry& entry) override {
            if (entry.level == LogLevel::Info) return;
            MainThread::Post([log = log, line = Text(Concat(EnumName(entry.level), ": ", entry.message))] {
                if (log) log->Note(line);
            });
        }
    };
    LogService::Instance()->Add(Make<Sink>(this));
    _connections += GameConsole::AddCallback("log-set-remote", [](bool on) { PlayerPrefsProxy::PutBool(RemotePreference, on); },
                                             "[log-set-remote true] warnings and errors go to the server's log, too, where it takes them");
    _connections += Clock::Instance()->SecondTicker.Connect([this] {
        if (Frame::RealNow() - _lastSent >= 10) Send();
    });
}

void RemoteLog::Note(const Text& line) {
    // Once MostLines are waiting, newer lines are dropped and the oldest stay.
    if (_lines.size() < MostLines && IsRemoteLogOn()) _lines.push_back(Concat(DateTime::UtcNow().ToString(), " :: ", line));
}

void RemoteLog::Send() {
    // Returns before _lastSent changes, so after a quiet spell a new line leaves at the next tick.
    if (_lines.empty()) return;
    _lastSent = Frame::RealNow();
    auto request = Make<KibanaLogRequest>();
    request->Context = "client";
    // Empties the queue as it fills the request, so no line is sent twice.
    request->Logs = std::exchange(_lines, {});
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SendLog(request), nullptr);
}

}
