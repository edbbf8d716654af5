#include "tools/telemetry/telemetry.h"

#include "base/json.h"
#include "framework/mvvm/main.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/pretend_server.h"
#include "tools/api/telemetry_events.h"

using namespace Lexaro;

// A step within a step, a request, and a frame that took too long.
TEST(Telemetry, KnowsWhatTookHowLong) {
    Kindrel::Testing::PretendServer server;
    TelemetryRecorder recorder;  // a start is recorded from its beginning, when there is no clock yet
    recorder.SetRecording(true);
    StartTelemetryProcessEvent::Raise("Startup", "service");
    StartTelemetryProcessEvent::Raise("Startup", "service");  // it runs already
    Frame::Step(0.25);
    Main::OnUpdate().Raise();
    EndTelemetryProcessEvent::Raise("Startup");
    bool answered = false;
    server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(TypedRequest<void>{NetworkRequestConfig::Get("route", NetworkRequestPriority::Alone)},
                                                                                      [&](const auto&) { answered = true; }));
    server.Run([&] { return answered; });
    recorder.SetRecording(false);

    std::map<std::string, std::vector<double>> seconds;
    const Value trace = ParseJson(recorder.ToTraceEventFormatJson());
    for (auto& event : trace["traceEvents"].As<std::vector<Value>>()) {
        seconds[event["cat"].ToText().Str()].push_back(event["dur"].To<double>() / 1e6);
    }
    EXPECT_NEAR(seconds["service"].at(0), 0.25, 0.01);
    EXPECT_EQ(seconds["service"].size(), 1u);
    EXPECT_NEAR(seconds["frame-hang"].at(0), 0.25, 0.01);
    EXPECT_EQ(seconds["network"].size(), 1u);
}
