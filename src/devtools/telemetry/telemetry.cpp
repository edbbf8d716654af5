/*
 * While recording is on, handlers for process events, network signals and frame updates turn what
 * they see into spans, kept in one list sorted by start. Spans of processes and requests are also
 * held in a map by name or id until they end, so that the handler of the end can find them and set
 * their EndTime. The list outlives a stop, so a trace can still be saved afterwards. Saving writes
 * the list as JSON to a file, and the console commands drive both recording and saving.
 */
#include "devtools/telemetry/telemetry.h"

#include "app/startup/app_config.h"
#include "app/startup/environment_config.h"
#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/telemetry_events.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/foundation/route_without_secrets.h"
#include "platform/network/batched_network_request.h"
#include "platform/network/network_service.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"
#include "devtools/console/toggle_command.h"

namespace Lexaro {

static double SecondsNow() {
    return Frame::RealNow();
}

Ref<TelemetrySpan> TelemetryRecorder::AddSpan(double start, Text tag, Text label) {
    auto span = Make<TelemetrySpan>();
    span->StartTime = start;
    span->Tag = std::move(tag);
    span->Label = std::move(label);
    // A hang is added after it has ended but starts a frame earlier, so appending wouldn't keep
    // the order: with spans at 1.0 and 1.2, a hang from 1.1 goes between them. Spans with equal
    // starts stay in the order in which they were added.
    auto position = std::ranges::upper_bound(_spans, start, {}, [](auto& other) { return other->StartTime; });
    return *_spans.insert(position, span);
}

// ---- Recording ----

static Text LabelOf(const NetworkRequest& request, const char* stage) {
    return Concat(ToUpper(EnumName(request.HttpMethod)), ' ', EnumName(request.Priority).View()[0], ' ',
        RouteWithoutSecrets(request.Endpoint), ' ', stage);
}

// Returns the size in whole units, such as "1.00KB".
static std::string SizeText(size_t bytes) {
    int unit = 0;
    if (bytes >= 1024) unit = 1;
    if (bytes >= 1024 * 1024) unit = 2;
    // Each shift by 10 divides by 1024 and drops the remainder, so 1536 bytes become 1.00KB. MB is
    // the largest unit, so 3 GB are shown as 3072.00MB.
    return Concat(bytes >> (10 * unit), ".00", std::array{"B", "KB", "MB"}[size_t(unit)]);
}

void TelemetryRecorder::SetRecording(bool on) {
    const bool wasRecording = std::exchange(_isRecording, on);
    // Without this check a second start would connect every handler again and record each event
    // twice.
    if (wasRecording == on) return;
    Log::Warn(on ? "Telemetry recording started" : "Telemetry recording stopped");
    if (!on) {
        _connections.Clear();
        _processes.clear();
        _requests.clear();
        // Spans that are still open end now, because no handler is left to end them. The list
        // itself is kept, and a later recording adds to it.
        for (auto& span : _spans) span->EndTime = span->IsFinished() ? span->EndTime : SecondsNow();
        return;
    }
    _connections +=
        DomainEvents::RegisterDomainEventHandler<StartTelemetryProcessEvent>([this](auto& process) {
            // A start under a name that is still open is ignored, so the duration counts from the
            // first start.
            if (!_processes.contains(process.Name)) {
                _processes[process.Name] = AddSpan(SecondsNow(), process.Tag, process.Name);
            }
        });
    _connections += DomainEvents::RegisterDomainEventHandler<EndTelemetryProcessEvent>([this](auto& process) {
        // Taking the entry out of the map lets the same name start a new span later. An end
        // without a start finds nothing and has no effect.
        if (auto open = _processes.extract(process.Name)) open.mapped()->EndTime = SecondsNow();
    });
    Service<NetworkService> network;
    _connections += network->NetworkRequestQueued.Connect([this](const Ref<NetworkRequest>& request) {
        _requests[request->Id] = AddSpan(SecondsNow(), "network-queued", LabelOf(*request, "QUEUED"));
    });
    _connections += network->NetworkRequestStarted.Connect([this](const Ref<NetworkRequest>& request) {
        OnRequestStarted(*request, "STARTED");
        // A batch has a span of its own, and each request in it goes through the same step, so the
        // wait of a part that was queued before ends here too.
        if (auto batch = request.As<BatchedNetworkRequest>()) {
            for (auto& part : batch->Requests) OnRequestStarted(*part, "BATCHED");
        }
    });
    _connections +=
        network->NetworkRequestFinished.Connect([this](const NetworkService::FinishedRequest& finished) {
            auto open = _requests.extract(finished.RequestId);
            // A request that was sent before recording began has no span, so its end leads here.
            if (!open) {
                return Log::Warn("NetworkTelemetryObserver: Unknown request id from OnNetworkRequestFinished",
                    {{"request_id", finished.RequestId},
                        {"payload_length", int64_t(finished.PayloadLength)}});
            }
            open.mapped()->Label = Concat(
                open.mapped()->Label, ' ', finished.HttpStatusCode, " | ", SizeText(finished.PayloadLength));
            open.mapped()->EndTime = SecondsNow();
        });
    // This must be set before frames are observed. Otherwise the first frame would be measured
    // from 0 or from the last frame of an earlier recording, and could count as a hang.
    _lastFrameTime = SecondsNow();
    _connections += Main::OnUpdate().Connect([this] { OnFrame(); });
}

// A request has a span for its time in the queue and another one from when it is sent. If it is sent within a
// frame, it hasn't waited, and the first span becomes the second.
void TelemetryRecorder::OnRequestStarted(const NetworkRequest& request, const char* stage) {
    constexpr double FrameSeconds = 1 / 60.0;
    const Text label = LabelOf(request, stage);
    // This creates a null entry if the request wasn't seen in the queue. Being a reference, it
    // also lets the last line put the new span into the map.
    auto& span = _requests[request.Id];
    // The limit is about 16.7 ms. A request queued at 2.00 and sent at 2.01 keeps one span that
    // starts at 2.00; sent at 2.05, it gets a queue span of 50 ms and a new span from 2.05.
    if (span && SecondsNow() - span->StartTime < FrameSeconds) {
        span->Tag = "network";
        span->Label = label;
        return;
    }
    if (span) span->EndTime = SecondsNow();
    span = AddSpan(SecondsNow(), "network", label);
}

void TelemetryRecorder::OnFrame() {
    const double now = SecondsNow();
    // The time is replaced on every frame, hang or not, so that the gap is measured between
    // neighbouring frames.
    const double lastFrameTime = std::exchange(_lastFrameTime, now);
    if (now - lastFrameTime >= HangThresholdSeconds) {
        AddSpan(lastFrameTime, "frame-hang", "Frame Hang")->EndTime = now;
    }
}

// ---- Files ----

// The preference with the number of the last trace that this version of the program has saved, from 0.
static Text RunNumberKey() {
    return Concat("telemetry_run_", AppConfig::Version);
}
static int NextRunNumber() {
    // The default of -1 makes the first number 0. This only reads the preference, so making the
    // JSON without saving it doesn't use up a number.
    return PlayerPrefsProxy::GetInt(RunNumberKey(), -1) + 1;
}

static Value::Map DescribeOrigin() {
    return {{"telemetry_version", "Kindrel.Client.Telemetry v1.0"}, {"app_name", "Lexaro Live"},
        {"app_version", AppConfig::Version}, {"platform", Corvane::NativeInfo::GetPlatform()},
        {"run_number", Concat(NextRunNumber())}, {"device_model", Device::Model()},
        {"date_time", DateTime::UtcNow().Format("MM/dd/yyyy HH:mm:ss")},
        {"user_id", Corvane::SdkService<Corvane::UserIdProvider>()->Get().Or("")},
        {"app_config_version", AppConfig::Version}, {"env", EnumName(EnvironmentConfig::Current)}};
}

std::string TelemetryRecorder::ToTraceEventFormatJson() const {
    auto microseconds = [](double seconds) { return int64_t(seconds * 1'000'000); };
    std::vector<Value> events;
    for (auto& span : _spans) {
        // Only the written duration assumes an end; the span itself stays open and can still be
        // ended later.
        const double end = span->IsFinished() ? span->EndTime : SecondsNow();
        const int row = int(events.size());  // viewers show one row for each "tid"
        // An event of the kind "X" holds a start and a duration, here in whole microseconds: a
        // span from 1.5 to 1.75 seconds gives a "ts" of 1500000 and a "dur" of 250000.
        events.push_back(Value::Map{{"name", span->Label}, {"cat", span->Tag}, {"ph", "X"},
            {"dur", microseconds(end - span->StartTime)}, {"ts", microseconds(span->StartTime)}, {"pid", 0},
            {"tid", row}});
    }
    const Value trace = Value::Map{{"otherData", DescribeOrigin()}, {"traceEvents", events},
        {"displayTimeUnit", "ns"}, {"systemTraceEvents", nullptr}};
    return ToJson(trace, /*indented=*/true);
}

TelemetrySpans TelemetryRecorder::FromTraceEventFormatJson(std::string_view json) {
    TelemetrySpans spans;
    const Value trace = ParseJson(json);
    for (auto& event : trace["traceEvents"].As<Value::List>()) {
        // Spans keep the order of the file and aren't sorted here.
        auto& span = *spans.emplace_back(Make<TelemetrySpan>());
        span.Label = event["name"].ToText();
        span.Tag = event["cat"].ToText();
        span.StartTime = event["ts"].To<double>() / 1e6;
        span.EndTime = span.StartTime + event["dur"].To<double>() / 1e6;
    }
    return spans;
}

std::filesystem::path TelemetryRecorder::Folder() {
    return Device::DataFolder() / "traces";
}

std::filesystem::path TelemetryRecorder::Save() {
    // A slash in the model's name would otherwise be taken as a folder in the path.
    const std::string device = Replace(Device::Model(), "/", "-");
    auto file = Folder() /
        Concat("Lexaro Live-", device, '-', DateTime::Now().Format("yyyy-dd-MM-HH-mm-ss"), ".trace");
    // The text contains the next run number, so it must be made before that number is stored. If
    // the last one was 4, the trace says 5 and then 5 is stored; in the reverse order the trace
    // would say 6.
    const std::string trace = ToTraceEventFormatJson();
    PlayerPrefsProxy::PutInt(RunNumberKey(), NextRunNumber());
    if (!WriteFile(file, trace)) {
        throw IoError("The trace can't be written to " + file.string());
    }
    return file;
}

static void SaveTrace(TelemetryRecorder& recorder) {
    if (recorder.Spans().empty()) {
        return Log::Error("There is no trace yet: start-recording-telemetry begins one");
    }
    const auto file = recorder.Save();
    System::CopyText(file.string());
    Log::Info("The trace is saved, and its path copied", {{"path", file.string()}});
}

void AddTelemetryCommands(Connections& commands) {
    struct Telemetry : Object {
        // The recorder is declared before the toggle, whose callback uses it, so it is constructed
        // first and destroyed last.
        TelemetryRecorder recorder;
        ToggleCommand toggle{
            {.preference = "telemetry-recording",
                .enable = "start-recording-telemetry",
                .disable = "stop-recording-telemetry",
                .description =
                    "records what the start, requests and loading take; share-telemetry-trace saves it"},
            [this](bool on) { recorder.SetRecording(on); }};
    };
    auto telemetry = Make<Telemetry>();
    // The callback holds a reference to the object, which keeps the recorder and the toggle alive
    // after this function returns.
    commands += GameConsole::AddCallback(
        "share-telemetry-trace", [telemetry] { SaveTrace(telemetry->recorder); },
        "saves the trace for a viewer of traces");
}

}
