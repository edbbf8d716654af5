/*
 * Collects log lines and sends them to the server in batches. The sink passes each entry to the
 * main thread, where AddLine stores it, and a ticker calls Send once the interval has passed. The
 * buffer and the send time are thus used by tasks on the main thread.
 */
#include "devtools/telemetry/remote_log.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/care/log_service.h"
#include "devtools/api/records/diagnostic_routes.h"

namespace Lexaro {

static constexpr const char* SendsInfoKey = "LoggingSystemRemoteConfig";
static const Setting<bool> IsRemoteLogEnabled{"logging-kibana-system-enabled"};

bool RemoteLog::SendsInfo() {
    return PlayerPrefsProxy::GetBool(SendsInfoKey);
}
void RemoteLog::SetSendsInfo(bool enabled) {
    PlayerPrefsProxy::PutBool(SendsInfoKey, enabled);
}

RemoteLog::RemoteLog() {
    struct Sink : ILog {
        explicit Sink(RemoteLog* log) : log(log) {}
        const Weak<RemoteLog> log;
        void Write(const LogEntry& entry) override {
            MainThread::Post([log = log, isInfo = entry.level == LogLevel::Info,
                                 line = Text(Concat(EnumName(entry.level), ": ", entry.message))] {
                // The log may be gone when the task runs, hence the weak reference.
                if (log && (!isInfo || SendsInfo())) log->AddLine(line);
            });
        }
    };
    LogService::Instance()->AddLogger(Make<Sink>(this));
    _connections += Clock::Instance()->SecondTicker.Connect([this] {
        if (Frame::RealNow() - _lastSendTime >= SendIntervalSeconds) Send();
    });
}

void RemoteLog::AddLine(const Text& line) {
    if (_lines.size() < MaxLines && IsRemoteLogEnabled()) {
        _lines.push_back(Concat(DateTime::UtcNow().ToString(), " :: ", line));
    }
}

void RemoteLog::Send() {
    // Without lines the send time stays as it was, so after a quiet period the next line leaves at
    // the next tick.
    if (_lines.empty()) return;
    _lastSendTime = Frame::RealNow();
    auto request = Make<KibanaLogRequest>();
    request->Context = "client";
    // Empties the buffer, which makes room for new lines and keeps these from being sent twice.
    request->Logs = std::exchange(_lines, {});
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SendLog(request), nullptr);
}

}
