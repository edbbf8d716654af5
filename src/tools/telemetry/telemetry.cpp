/*
 * Records timed spans for processes, requests and long frames, and exports them as trace event
 * JSON. SetRecording connects the event handlers; each opens a span through Add and keeps it by
 * name or request id until its end arrives. Stopping closes what is open but keeps the spans, so a
 * trace can be saved afterwards. The console commands at the end share one recorder.
 */
#include "tools/telemetry/telemetry.h"

#include "app/startup/app_config.h"
#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/batched_network_request.h"
#include "platform/network/network_service.h"
#include "tools/api/telemetry_events.h"
#include "tools/console/toggle_command.h"

namespace Lexaro {

static double Now() { return Frame::RealNow(); }

// Keeps _spans ordered by start time even when a span is added late, as OnFrame does with a start
// in the past. A start equal to existing ones goes after them: 2 added to 1, 2, 3 lands between
// the old 2 and the 3.
Ref<TelemetrySpan> TelemetryRecorder::Add(double start, Text tag, Text label) {
    auto span = Make<TelemetrySpan>();
    span->StartTime = start;
    span->Tag = std::move(tag);
    span->Label = std::move(label);
    auto after = std::ranges::upper_bound(_spans, start, {}, [](auto& other) { return other->StartTime; });
    return *_spans.insert(after, span);
}

// ---- Recording ----

void TelemetryRecorder::SetRecording(bool on) {
    // exchange returns the previous state, so asking for the current state again neither connects
    // the handlers twice nor ends spans.
    if (std::exchange(_isRecording, on) == on) return;
    Log::Warn(on ? "Telemetry recording started" : "Telemetry recording stopped");
    if (!on) {
        _connections.Clear();
        _processes.clear();
        _requests.clear();
        // Finished spans keep their end; those still open end at the moment recording stops.
        for (auto& span : _spans) span->EndTime = span->IsFinished() ? span->EndTime : Now();
        return;
    }
    _connections += DomainEvents::RegisterDomainEventHandler<StartTelemetryProcessEvent>([this](auto& process) {
        // A second start of a running process is ignored, so its span runs from the first start.
        // After its end the name can open a new span.
        if (!_processes.contains(process.Name)) _processes[process.Name] = Add(Now(), process.Tag, process.Name);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<EndTelemetryProcessEvent>([this](auto& process) {
        if (auto open = _processes.extract(process.Name)) open.mapped()->EndTime = Now();
    });
    Service<NetworkService> network;
    _connections += network->NetworkRequestQueued.Connect([this](const Ref<NetworkRequest>& request) {
        _requests[request->Id] = Add(Now(), "network-queued", Concat(EnumName(request->HttpMethod), ' ', request->Endpoint, " QUEUED"));
    });
    _connections += network->NetworkRequestStarted.Connect([this](const Ref<NetworkRequest>& request) {
        OnRequestStarted(*request, "STARTED");
        if (auto batch = request.As<BatchedNetworkRequest>()) {
            // The parts of a batch have their own ids and queued spans, so each is moved on like a
            // request sent alone.
            for (auto& part : batch->Requests) OnRequestStarted(*part, "BATCHED");
        }
    });
    _connections += network->NetworkRequestFinished.Connect([this](const NetworkService::Finished& finished) {
        auto open = _requests.extract(finished.RequestId);
        // Without a span under this id, such as for a request that began before recording, there
        // is nothing to end.
        if (!open) return;
        open.mapped()->Label = Concat(open.mapped()->Label, " | ", finished.HttpStatusCode, ' ', finished.PayloadLength, 'B');
        open.mapped()->EndTime = Now();
    });
    // Set before the first OnFrame, or the time before recording would count as a frame and could
    // show as a hang.
    _lastFrame = Now();
    _connections += Main::OnUpdate().Connect([this] { OnFrame(); });
}

// One that leaves in the frame in which it was asked has waited for nothing.
void TelemetryRecorder::OnRequestStarted(const NetworkRequest& request, const char* stage) {
    constexpr double FrameSeconds = 1 / 60.0;
    const Text label = Concat(EnumName(request.HttpMethod), ' ', request.Endpoint, ' ', stage);
    // The lookup creates an empty entry for a request whose queueing wasn't recorded; it then gets
    // a network span only.
    auto& span = _requests[request.Id];
    // Sent after 0.01 seconds, below 1/60, the queued span is relabelled and remains the only one.
    // Sent after 0.2 seconds, it ends here and a second span begins for the network time.
    if (span && Now() - span->StartTime < FrameSeconds) {
        span->Tag = "network";
        span->Label = label;
        return;
    }
    if (span) span->EndTime = Now();
    span = Add(Now(), "network", label);
}

void TelemetryRecorder::OnFrame() {
    const double now = Now(), before = std::exchange(_lastFrame, now);
    // The span covers the whole gap since the last update, so it starts at the earlier frame.
    if (now - before >= HangThresholdSeconds) Add(before, "frame-hang", "Frame Hang")->EndTime = now;
}

// ---- Files ----

std::string TelemetryRecorder::ToTraceEventFormatJson() const {
    // The trace event format counts ts and dur in microseconds: 0.25 seconds become 250000.
    auto microseconds = [](double seconds) { return int64_t(seconds * 1'000'000); };
    std::vector<Value> events;
    for (auto& span : _spans) {
        // A span still open is exported as if it ended now, while the recorder's own span stays
        // open.
        const double end = span->IsFinished() ? span->EndTime : Now();
        events.push_back(Value::Map{{"name", span->Label}, {"cat", span->Tag}, {"ph", "X"}, {"dur", microseconds(end - span->StartTime)},
                                    {"ts", microseconds(span->StartTime)}, {"pid", 0}, {"tid", int(events.size())}});  // a row each
    }
    const Value::Map about{{"app_version", AppConfig::version}, {"device_model", Device::Model()}, {"date_time", DateTime::UtcNow().ToString()}};
    return ToJson(Value(Value::Map{{"otherData", about}, {"traceEvents", events}, {"displayTimeUnit", "ns"}}), true);
}

std::filesystem::path TelemetryRecorder::Save() const {
    auto file = Device::DataFolder() / "traces" / Concat(DateTime::UtcNow().Format("yyyy-MM-dd-HH-mm-ss"), ".trace");
    if (!WriteFile(file, ToTraceEventFormatJson())) throw IoError("The trace can't be written to " + file.string());
    return file;
}

static void SaveTrace(const TelemetryRecorder& recorder) {
    // Checked before Save, so that no empty trace is written.
    if (recorder.Spans().empty()) return Log::Error("There is no trace yet: start-recording-telemetry begins one");
    const auto file = recorder.Save();
    System::Copy(file.string());
    Log::Info("The trace is saved, and its path copied", {{"path", file.string()}});
}

void AddTelemetryCommands(Connections& commands) {
    // The toggle's callback keeps a pointer to this object, so it must not move. The recorder is
    // declared first: it exists before the toggle and outlives it.
    struct Telemetry : Object {
        TelemetryRecorder recorder;
        ToggleCommand toggle{{"telemetry-recording", "start-recording-telemetry", "stop-recording-telemetry",
                              "records what the start, requests and loading take; share-telemetry-trace saves it"},
                             [this](bool on) { recorder.SetRecording(on); }};
    };
    auto telemetry = Make<Telemetry>();
    // The callback holds a reference, which keeps the recorder and the toggle alive as long as the
    // command.
    commands += GameConsole::AddCallback("share-telemetry-trace", [telemetry] { SaveTrace(telemetry->recorder); }, "saves the trace for a viewer of traces");
}

}
