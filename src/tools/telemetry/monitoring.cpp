/*
 * Writes monitoring records to a file, one JSON object a line, and copies the server's settings
 * into player preferences. The constructor decides from those preferences whether to open the
 * file; only then does it connect the events and log entries that feed it. Starts of views and
 * traces are kept in maps until the matching stop turns them into a duration for Write. A settings
 * update reaches the preferences through FollowSettings, so what the constructor has already
 * decided stays as it is until the next construction.
 */
#include "tools/telemetry/monitoring.h"

#include "base/json.h"
#include "engine/device.h"
#include "engine/random.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/network_service.h"
#include "sdk/care/log_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "tools/api/telemetry_events.h"

namespace Lexaro {

namespace {

// Pairs a server setting with the preference that remembers it. IsOn reads the preference alone,
// so it can answer before the settings have arrived.
struct Switch {
    Setting<bool> setting;
    const char* preference;
    bool IsOn() const { return PlayerPrefsProxy::GetInt(preference) == 1; }
};
const Switch Enabled{Setting<bool>("datadog-enabled"), "QD.Datadog.Enabled"}, Rum{Setting<bool>("datadog-rum-enabled"), "QD.Datadog.RumEnabled"},
    Traces{Setting<bool>("datadog-traces-enabled"), "QD.Datadog.TracesEnabled"}, Logs{Setting<bool>("datadog-logs-enabled"), "QD.Datadog.LogsEnabled"},
    CustomViews{Setting<bool>("datadog-custom-rum-views-enabled"), "QD.Datadog.CustomRumViewsEnabled"},
    CustomResources{Setting<bool>("datadog-custom-rum-resources-enabled"), "QD.Datadog.CustomRumResourcesEnabled"},
    CustomTraces{Setting<bool>("datadog-custom-traces-enabled"), "QD.Datadog.CustomTracesEnabled"},
    CustomLogs{Setting<bool>("datadog-custom-logs-enabled"), "QD.Datadog.CustomLogsEnabled"};
const Setting<float> SamplingRate{"datadog-rum-sampling-rate"};  // in 100 starts
constexpr const char* SamplingRateKey = "QD.Datadog.RumSamplingRate";

// Draws once for each construction. With a rate of 25, draws below 25 pass, about a quarter of
// them; the strict comparison lets none pass at a rate of 0.
bool IsChosen() { return Random::Range(0.f, 100.f) < PlayerPrefsProxy::GetFloat(SamplingRateKey); }

}

MonitoringService::MonitoringService() {
    // Connected before the return below, so that a start without monitoring still stores the
    // settings that can turn it on later.
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) { FollowSettings(); });
    if (!Enabled.IsOn() || !Rum.IsOn() || !IsChosen()) return;
    const auto folder = Device::DataFolder() / "monitoring";
    // With an error code the call doesn't throw. If the file can't be opened, Write finds it
    // closed and drops the records.
    std::error_code failure;
    std::filesystem::create_directories(folder, failure);
    _file.open(folder / Concat(DateTime::UtcNow().Format("yyyy-MM-dd-HH-mm-ss"), ".jsonl"));
    Log::Warn("Monitoring is on", {{"folder", folder.string()}});

    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& change) {
        // The old view ends before _view is replaced, because _view holds the key its start was
        // stored under. It is empty before the first navigation.
        if (!_view.Empty()) StopTrace(_view), StopView(_view);
        _view = change.View == NavigationViews::NONE ? Text() : EnumName(change.View);
        StartView(EnumName(change.View));
        StartTrace(EnumName(change.View));
    });
    _connections += Service<NetworkService>()->NetworkRequestFinished.Connect([this](const NetworkService::Finished& finished) {
        if (CustomResources.IsOn()) Write("resource", finished.RequestId, 0, {{"status", Concat(finished.HttpStatusCode)}, {"size", Concat(finished.PayloadLength)}});
    });
    // The posted function may run after the entry and even the service are gone, so it carries its
    // own texts and a weak reference. CustomLogs is read when it runs, not when the entry was
    // logged.
    struct Sink : ILog {
        explicit Sink(MonitoringService* service) : service(service) {}
        const Weak<MonitoringService> service;
        void Write(const LogEntry& entry) override {
            MainThread::Post([service = service, message = Text(entry.message), level = Text(EnumName(entry.level))] {
                if (service && CustomLogs.IsOn()) service->Write("log", message, 0, {{"level", level}});
            });
        }
    };
    // Logs and Traces are read once, here, while the custom switches are read again for each
    // record.
    if (Logs.IsOn()) LogService::Instance()->Add(Make<Sink>(this));
    if (!Traces.IsOn()) return;
    _connections += DomainEvents::RegisterDomainEventHandler<StartTelemetryProcessEvent>([this](auto& process) { StartTrace(process.Name); });
    _connections += DomainEvents::RegisterDomainEventHandler<EndTelemetryProcessEvent>([this](auto& process) { StopTrace(process.Name); });
}

void MonitoringService::FollowSettings() {
    for (auto* one : {&Enabled, &Rum, &Traces, &Logs, &CustomViews, &CustomResources, &CustomTraces, &CustomLogs}) {
        // The stored value is the fallback, so a setting that is absent leaves its switch as it
        // was.
        PlayerPrefsProxy::PutInt(one->preference, one->setting.Or(one->IsOn()));
    }
    const float rate = SamplingRate.Or(PlayerPrefsProxy::GetFloat(SamplingRateKey));
    // Keeps the rate a percentage for IsChosen: 250 is stored as 100, and -5 as 0.
    PlayerPrefsProxy::PutFloat(SamplingRateKey, std::clamp(rate, 0.f, 100.f));
}

void MonitoringService::Write(const char* kind, const Text& name, double seconds, const Attributes& attributes) {
    if (!_file.is_open() || name.Empty()) return;
    Value::Map line{{"time", DateTime::UtcNow().ToString()}, {"kind", kind}, {"name", name}, {"seconds", seconds}};
    for (auto& [key, value] : attributes) line.Set(key, value);
    // std::endl flushes each line, so earlier records aren't left in the stream's buffer if the
    // program ends abruptly.
    _file << ToJson(Value(line)) << std::endl;
}

void MonitoringService::StartView(const Text& key) {
    if (CustomViews.IsOn()) _views[key] = Frame::RealNow();
}
void MonitoringService::StopView(const Text& key) {
    // extract removes the start, so a second stop writes nothing. The switch isn't asked again: a
    // view begun at 12.5 and stopped at 15 is written with 2.5 seconds even if CustomViews went
    // off meanwhile.
    if (auto view = _views.extract(key)) Write("view", "custom:" + key, Frame::RealNow() - view.mapped());
}
void MonitoringService::StartTrace(const Text& name) {
    // Views and processes share _traces. Starting a name that is still open replaces its start
    // time.
    if (CustomTraces.IsOn()) _traces[name] = Frame::RealNow();
}
void MonitoringService::StopTrace(const Text& name) {
    if (auto trace = _traces.extract(name)) Write("trace", name, Frame::RealNow() - trace.mapped());
}

}
