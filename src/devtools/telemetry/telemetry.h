// Records what the client spends its time on: steps that features report with StartTelemetryProcessEvent,
// every request, and every frame that took too long. A trace is saved in the Trace Event Format, which trace
// viewers can open.
#pragma once
#include "base/signal.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {
class NetworkRequest;
}

namespace Lexaro {

struct TelemetrySpan {
    double StartTime = 0, EndTime = 0;  // seconds since the program's start; an open span has no end yet
    Text Tag, Label;

    bool IsFinished() const { return EndTime > 0; }
};

using TelemetrySpans = std::vector<Ref<TelemetrySpan>>;  // sorted by StartTime

class TelemetryRecorder {
public:
    static constexpr double HangThresholdSeconds = 0.1;

    void SetRecording(bool on);
    bool IsRecording() const { return _isRecording; }
    const TelemetrySpans& Spans() const { return _spans; }
    std::string ToTraceEventFormatJson() const;  // open spans are written as if they ended now
    static TelemetrySpans FromTraceEventFormatJson(std::string_view json);

    static std::filesystem::path Folder();  // "traces" in the player's data
    std::filesystem::path Save();

private:
    Ref<TelemetrySpan> AddSpan(double start, Text tag, Text label);
    void OnRequestStarted(const NetworkRequest& request, const char* stage);
    void OnFrame();

    bool _isRecording = false;
    double _lastFrameTime = 0;
    TelemetrySpans _spans;
    std::map<Text, Ref<TelemetrySpan>> _processes;  // open spans, by name
    std::map<Text, Ref<TelemetrySpan>> _requests;  // open spans, by the request's id
    Connections _connections;
};

// Adds the console commands. Recording stays switched on after a restart.
void AddTelemetryCommands(Connections& commands);

}
