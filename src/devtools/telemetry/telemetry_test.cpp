/*
 * The first test moves the clock by hand, raises events and sends a request, then checks the
 * recorder through the JSON it produces and reads that JSON back into spans. The other two switch
 * parts of the monitoring on through preferences, create the service, and look for the results in
 * the files of its folder. They empty that folder first, so that what they read comes from their
 * own run.
 */
#include "devtools/telemetry/telemetry.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "framework/assets/api/download_event.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"
#include "devtools/telemetry/monitoring.h"

using namespace Lexaro;

// Records a step, a request, and a frame that took too long.
TEST(Telemetry, RecordsHowLongStepsRequestsAndFramesTook) {
    Kindrel::Testing::PretendServer server;
    TelemetryRecorder recorder;  // without a clock, as when a start is recorded from its beginning
    recorder.SetRecording(true);
    StartTelemetryProcessEvent::Raise("Startup", "service");
    StartTelemetryProcessEvent::Raise("Startup", "service");  // has no effect, because the step is running
    // The step is still open while a quarter of a second passes. That is also above the hang
    // threshold of 0.1 seconds, so the next update records a hang of the same length.
    Frame::Step(0.25);
    Main::OnUpdate().Raise();
    EndTelemetryProcessEvent::Raise("Startup");

    bool answered = false;
    server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        TypedRequest<void>{NetworkRequestConfig::Get("route", NetworkRequestPriority::Alone)},
        [&](const auto&) { answered = true; }));
    server.RunUntil([&] { return answered; });
    // Stopping ends the spans that are still open. Otherwise their ends would follow the clock and
    // differ between the two exports below.
    recorder.SetRecording(false);

    std::map<std::string, std::vector<double>> seconds;
    const Value trace = ParseJson(recorder.ToTraceEventFormatJson());
    for (auto& event : trace["traceEvents"].As<std::vector<Value>>()) {
        // Durations are grouped by the span's tag, so each check below can look at one kind of
        // span.
        seconds[event["cat"].ToText().Str()].push_back(event["dur"].To<double>() / 1e6);
    }
    EXPECT_NEAR(seconds["service"].at(0), 0.25, 0.01);
    EXPECT_EQ(seconds["service"].size(), 1u);
    EXPECT_NEAR(seconds["frame-hang"].at(0), 0.25, 0.01);
    // If the request waited for longer than a frame, its time in the queue has a separate span
    // tagged "network-queued", which doesn't count here.
    EXPECT_EQ(seconds["network"].size(), 1u);

    const auto restored = TelemetryRecorder::FromTraceEventFormatJson(recorder.ToTraceEventFormatJson());
    ASSERT_EQ(restored.size(), recorder.Spans().size());
    for (size_t i = 0; i < restored.size(); ++i) {
        EXPECT_EQ(restored[i]->Label, recorder.Spans()[i]->Label);
        // Start and duration are each cut to whole microseconds, so a restored end can be up to
        // two microseconds early, which the tolerance of ten allows.
        EXPECT_NEAR(restored[i]->EndTime, recorder.Spans()[i]->EndTime, 1e-5);
    }
}

// The settings on the device are those that the server sent in an earlier run.
TEST(Monitoring, WritesOnlyWhatIsSwitchedOn) {
    PlayerPrefsProxy::DeleteAll();  // otherwise the lines might name the player of an earlier test
    Kindrel::Testing::PretendServer server;
    CommonServiceFactory::Register<Corvane::IErrorReporterApi, Corvane::NoErrorReports>();
    for (auto* name : {"Enabled", "RumEnabled", "CustomRumViewsEnabled", "CustomRumResourcesEnabled"}) {
        PlayerPrefsProxy::PutInt(Concat("QD.Datadog.", name), 1);
    }
    PlayerPrefsProxy::PutFloat("QD.Datadog.RumSamplingRate", 100);
    std::filesystem::remove_all(MonitoringService::Folder());
    const auto monitoring = Make<MonitoringService>();

    for (auto view : {NavigationViews::LOBBY_HOME, NavigationViews::LOBBY_STORE}) {
        NavigationEvent change;
        change.View = view;
        DomainEvents::Raise(change);
    }
    // Both downloads report 90 bytes, but the one that failed with 404 is expected with a size of
    // 0.
    DownloadEvent::Raise("https://pictures/1", 404, size_t(90), 0.5);
    DownloadEvent::Raise("https://pictures/2", 200, size_t(90), 0.5);
    monitoring->AddUserAction("play");  // not written, because it isn't switched on
    // The switches are removed before the results are checked, so that they don't stay on for
    // later tests.
    PlayerPrefsProxy::DeleteAll();

    std::vector<std::string> lines;
    for (auto& file : std::filesystem::directory_iterator(MonitoringService::Folder())) {
        for (auto& line : Split(AsChars(*ReadFile(file.path())), "\n", true)) {
            const Value entry = ParseJson(line);
            // A view has no size, so its line ends with a space.
            lines.push_back(
                Concat(entry["kind"].ToText(), ' ', entry["name"].ToText(), ' ', entry["size"].ToText()));
        }
    }
    // Two views were opened, but the one opened last isn't among the expected lines.
    EXPECT_EQ(lines,
        (std::vector<std::string>{
            "view custom:LOBBY_HOME ", "resource https://pictures/1 0", "resource https://pictures/2 90"}));
}

TEST(Monitoring, RecordsTheLogWithoutThePlayer) {
    Kindrel::Testing::PretendServer server;
    CommonServiceFactory::Register<Corvane::IErrorReporterApi, Corvane::NoErrorReports>();
    for (auto* name : {"Enabled", "LogsEnabled", "CustomLogsEnabled"}) {
        PlayerPrefsProxy::PutInt(Concat("QD.Datadog.", name), 1);
    }
    std::filesystem::remove_all(MonitoringService::Folder());
    const auto monitoring = Make<MonitoringService>();

    Log::Warn("It rains");
    // Work posted to the main thread has to run before the file is read, so that a line written
    // that way is there too.
    MainThread::RunPostedWork();
    PlayerPrefsProxy::DeleteAll();

    const auto file = std::filesystem::directory_iterator(MonitoringService::Folder())->path();
    EXPECT_NE(AsChars(*ReadFile(file)).find("It rains"), std::string::npos);
}
