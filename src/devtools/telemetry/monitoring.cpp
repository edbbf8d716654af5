/*
 * Decides from stored preferences whether this start is recorded, and if so opens a file of JSON
 * lines and subscribes to what happens in the client. Log entries, views, traces, taps and
 * requests all end in Write, which drops everything while no file is open. Views, traces and
 * requests are first kept in maps with their start times, and a line is written when they end.
 * Settings that arrive later are stored in the preferences. The constructor's choice stays as it
 * is for this start, but switches that are read at each event take effect at once.
 */
#include "devtools/telemetry/monitoring.h"

#include "base/json.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "engine/random.h"
#include "framework/assets/api/download_event.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/foundation/route_without_secrets.h"
#include "platform/network/network_service.h"
#include "sdk/analytics/analytics.h"
#include "sdk/care/log_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"

namespace Lexaro {

namespace {

// A setting of the server. Its last value is kept in the preferences, because it is needed before the
// settings arrive.
struct Switch {
    // The value from the server. StoreSettings copies it to the preference, and IsOn reads only
    // that copy.
    Setting<bool> setting;
    const char* preference;
    bool IsOn() const { return PlayerPrefsProxy::GetInt(preference) == 1; }
};
// If this is off, the constructor stops before it opens a file, whatever the other switches say.
const Switch Monitoring{Setting<bool>("datadog-enabled"), "QD.Datadog.Enabled"};
// Needed to record the player, but not enough: the sampling rate must also select this start.
const Switch UserMonitoring{Setting<bool>("datadog-rum-enabled"), "QD.Datadog.RumEnabled"};
// Read once, in RecordPlayer, for the telemetry processes. The traces of views depend only on
// CustomTraces.
const Switch Traces{Setting<bool>("datadog-traces-enabled"), "QD.Datadog.TracesEnabled"};
// Enough to open a file even if the player isn't recorded. It is read again for each log entry
// that isn't an error.
const Switch Logs{Setting<bool>("datadog-logs-enabled"), "QD.Datadog.LogsEnabled"};
// Only stored: crash reports don't go through this service.
const Switch CrashReports{Setting<bool>("datadog-crash-reports-enabled"), "QD.Datadog.CrashReportsEnabled"};
const Switch CustomViews{
    Setting<bool>("datadog-custom-rum-views-enabled"), "QD.Datadog.CustomRumViewsEnabled"};
const Switch CustomActions{
    Setting<bool>("datadog-custom-rum-actions-enabled"), "QD.Datadog.CustomRumActionsEnabled"};
const Switch CustomResources{
    Setting<bool>("datadog-custom-rum-resources-enabled"), "QD.Datadog.CustomRumResourcesEnabled"};
// The custom switches are read at each event, so a new value works within the same start if a file
// is open.
const Switch CustomTraces{Setting<bool>("datadog-custom-traces-enabled"), "QD.Datadog.CustomTracesEnabled"};
const Switch CustomLogs{Setting<bool>("datadog-custom-logs-enabled"), "QD.Datadog.CustomLogsEnabled"};
// In how many of 100 starts the player is recorded. The log doesn't depend on it.
const Setting<float> SamplingRate{"datadog-rum-sampling-rate"};
constexpr const char* SamplingRateKey = "QD.Datadog.RumSamplingRate";
constexpr size_t MaxFiles = 20;

// Decides by chance whether the player is recorded in this start.
bool ChooseByChance() {
    // At a rate of 25 about a quarter of the starts are chosen. The comparison is strict, so a
    // rate of 0 chooses none, even if the number drawn is 0.
    return Random::Range(0.f, 100.f) < PlayerPrefsProxy::GetFloat(SamplingRateKey);
}

const char* LogTypeOf(const LogEntry& entry) {
    // The exception is checked before the level, so a warning with an exception is an
    // EngineException.
    if (!entry.exception.empty()) return "EngineException";
    if (entry.level == LogLevel::Error) return "EngineError";
    if (entry.level == LogLevel::Warn) return "EngineWarning";
    return "EngineLog";
}

}

std::filesystem::path MonitoringService::Folder() {
    return Device::DataFolder() / "monitoring";
}

MonitoringService::MonitoringService() {
    // This comes before the early return, so a start that isn't recorded still stores the settings
    // that may switch on the next one.
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { StoreSettings(); });
    Service<Corvane::IErrorReporterApi>()->SetCustomData(
        "user", "DatadogEnabled", Monitoring.IsOn() ? "True" : "False");
    if (!Monitoring.IsOn()) return;
    const bool isPlayerRecorded = UserMonitoring.IsOn() && ChooseByChance();
    // A recorded player needs the file as well, even if Logs is off. The log then contributes only
    // its errors.
    if (isPlayerRecorded || Logs.IsOn()) StartRecording();
    if (isPlayerRecorded) RecordPlayer();
}

void MonitoringService::StartRecording() {
    // Errors of the file system are ignored: a missing folder simply gives no files. If the file
    // can't be opened, Write drops each line.
    std::error_code ignored;
    std::set<std::filesystem::path> files;
    for (auto& entry : std::filesystem::directory_iterator(Folder(), ignored)) files.insert(entry.path());
    // The names begin with the date, so the oldest file comes first.
    while (files.size() >= MaxFiles) {
        std::filesystem::remove(*files.begin(), ignored);
        // The path leaves the set even if the file couldn't be removed, so the loop ends. With 23
        // files the 4 oldest are removed, and the new file is the 20th.
        files.erase(files.begin());
    }
    std::filesystem::create_directories(Folder(), ignored);
    _file.open(Folder() / Concat(DateTime::UtcNow().Format("yyyy-MM-dd-HH-mm-ss"), ".jsonl"));
    Log::Warn("Monitoring is on", {{"folder", Folder().string()}});

    Corvane::SdkService<Corvane::UserIdProvider> player;
    // Write drops an empty name, so without a player's id the first such line comes when the id
    // changes.
    Write("user", player->Get());
    _connections += player->Changed.Connect([this](const Text& id) { Write("user", id); });
    RecordLog();
}

void MonitoringService::RecordPlayer() {
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& change) {
        // The earlier view ends before the next begins, because a new start under the same name
        // would overwrite its start time. Opening A at 10 and B at 14 writes a view and a trace of
        // A with 4 seconds.
        if (!_openView.Empty()) {
            StopTrace(_openView);
            StopView(_openView);
        }
        _openView = change.View == NavigationViews::NONE ? Text() : EnumName(change.View);
        StartView(EnumName(change.View));
        StartTrace(EnumName(change.View));
    });
    // The analytics service is optional; without it no taps are recorded.
    if (auto analytics = Corvane::CorvaneServiceFactory::GetServiceIfExists<Corvane::Analytics>()) {
        _connections += analytics->OnEvent.Connect([this](const Text& name, const Value::Map& event) {
            if (name == "sys.ui") {
                AddUserAction(event.Get("interaction_object").ToText(),
                    {{"screen", event.Get("screen_name").ToText()}});
            }
        });
    }
    RecordRequests();
    // The handlers above work without this switch; only the processes below need it.
    if (!Traces.IsOn()) return;
    _connections += DomainEvents::RegisterDomainEventHandler<StartTelemetryProcessEvent>(
        [this](auto& process) { StartTrace(process.Name); });
    _connections += DomainEvents::RegisterDomainEventHandler<EndTelemetryProcessEvent>(
        [this](auto& process) { StopTrace(process.Name); });
}

void MonitoringService::RecordLog() {
    struct Sink : ILog {
        explicit Sink(MonitoringService* service) : service(service) {}
        // A weak reference, because the log service may keep the sink longer than this service
        // exists.
        const Weak<MonitoringService> service;
        void Write(const LogEntry& entry) override {
            const char* type = LogTypeOf(entry);
            const Text place = Concat(
                std::filesystem::path(entry.where.file_name()).filename().string(), ':', entry.where.line());
            const bool isError = entry.level == LogLevel::Error || !entry.exception.empty();
            // The file is written on the main thread, wherever the entry was logged. The task
            // takes copies of the text, as the entry may be gone when it runs; the type is a
            // literal and needs no copy.
            MainThread::Post([service = service, message = Text(entry.message), type, place, isError] {
                // Errors and exceptions pass without the log switches; other entries need both.
                // The switches are read when the task runs.
                if (service && (isError || (Logs.IsOn() && CustomLogs.IsOn()))) {
                    service->Write("log", message, /*seconds=*/0, {{"log_type", type}, {"place", place}});
                }
            });
        }
    };
    LogService::Instance()->AddLogger(Make<Sink>(this));
}

void MonitoringService::RecordRequests() {
    Service<NetworkService> network;
    // The answer carries only the id, so the route, method and time are kept from the start of the
    // request. Time spent in the queue before that isn't included.
    _connections += network->NetworkRequestStarted.Connect([this](const Ref<NetworkRequest>& request) {
        _requests[request->Id] = {
            RouteWithoutSecrets(request->Endpoint), ToUpper(EnumName(request->HttpMethod)), Frame::RealNow()};
    });
    _connections +=
        network->NetworkRequestFinished.Connect([this](const NetworkService::FinishedRequest& finished) {
            // The entry is taken out of the map, so a second answer with the same id writes
            // nothing. Requests that started before the recording have no entry either.
            const auto found = _requests.extract(finished.RequestId);
            if (!found) return;
            auto& [route, method, began] = found.mapped();
            AddResource(
                route, method, finished.HttpStatusCode, finished.PayloadLength, Frame::RealNow() - began);
        });
    _connections += DomainEvents::RegisterDomainEventHandler<DownloadEvent>([this](auto& download) {
        AddResource(download.Url, "GET", download.Status, download.Bytes, download.Seconds);
    });
}

void MonitoringService::StoreSettings() {
    // A new Switch must be added to this list, or its preference is never updated from the server.
    for (auto* option : {&Monitoring, &Logs, &Traces, &CrashReports, &UserMonitoring, &CustomViews,
             &CustomActions, &CustomResources, &CustomTraces, &CustomLogs}) {
        // A setting without a value keeps what is stored, so a missing answer doesn't switch
        // anything off.
        PlayerPrefsProxy::PutInt(option->preference, option->setting.Or(option->IsOn()));
    }
    const float rate = SamplingRate.Or(PlayerPrefsProxy::GetFloat(SamplingRateKey));
    // Keeps the rate within the range of ChooseByChance: 150 becomes 100, and -5 becomes 0.
    PlayerPrefsProxy::PutFloat(SamplingRateKey, std::clamp(rate, 0.f, 100.f));
    PlayerPrefsProxy::Save();
}

void MonitoringService::Write(
    const char* kind, const Text& name, double seconds, const Attributes& attributes) {
    // The one check that keeps the public functions silent in a start that isn't recorded, so
    // their callers needn't ask.
    if (!_file.is_open() || name.Empty()) return;
    Value::Map line{
        {"time", DateTime::UtcNow().ToString()}, {"kind", kind}, {"name", name}, {"seconds", seconds}};
    for (auto& [key, value] : attributes) {
        if (!value.Empty()) line.Set(key, value);
    }
    // One object on each line. std::endl flushes it, so the lines written so far remain if the
    // client crashes.
    _file << ToJson(Value(line)) << std::endl;
}

void MonitoringService::StartView(const Text& key) {
    // The switch is checked at the start only. A view that began while it was on is still written
    // if it is switched off before the end.
    if (CustomViews.IsOn()) _views[key] = Frame::RealNow();
}
void MonitoringService::StopView(const Text& key) {
    // A stop without a start finds no entry and writes nothing.
    if (auto view = _views.extract(key)) Write("view", "custom:" + key, Frame::RealNow() - view.mapped());
}
void MonitoringService::StartTrace(const Text& name) {
    // There is one start time for each name, so traces of the same name can't be nested: started
    // at 10 and again at 12, a stop at 15 writes 3 seconds, and a second stop writes nothing.
    if (CustomTraces.IsOn()) _traces[name] = Frame::RealNow();
}
void MonitoringService::StopTrace(const Text& name) {
    if (auto trace = _traces.extract(name)) Write("trace", name, Frame::RealNow() - trace.mapped());
}
void MonitoringService::AddUserAction(const Text& name, const Attributes& attributes) {
    if (CustomActions.IsOn()) Write("action", name, /*seconds=*/0, attributes);
}

// The size of a failed request is recorded as 0.
void MonitoringService::AddResource(
    const Text& url, const Text& method, int status, size_t bytes, double seconds) {
    if (CustomResources.IsOn()) {
        // A 404 with 512 bytes gets the size "0". That text isn't empty, so the attribute is still
        // written.
        Write("resource", url, seconds,
            {{"method", method}, {"status", Concat(status)}, {"size", Concat(status == 200 ? bytes : 0)}});
    }
}

}
