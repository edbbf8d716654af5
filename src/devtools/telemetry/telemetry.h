// What the client spends its time on: the steps that features name, every request, every frame that took too long. A trace is
// saved in the format that viewers of traces read.
#pragma once
#include "base/signal.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {
class NetworkRequest;
}

namespace Lexaro {

struct TelemetrySpan {
    double StartTime = 0, EndTime = 0;  // seconds since the program's start; no end: it goes on
    Text Tag, Label;

    bool IsFinished() const { return EndTime > 0; }
};

using TelemetrySpans = std::vector<Ref<TelemetrySpan>>;  // by their start

class TelemetryRecorder {
public:
    static constexpr double HangThresholdSeconds = 0.1;

    void SetRecording(bool on);
    bool IsRecording() const { return _isRecording; }
    const TelemetrySpans& Spans() const { return _spans; }
    std::string ToTraceEventFormatJson() const;  // what goes on ends now
    static TelemetrySpans FromTraceEventFormatJson(std::string_view json);

    static std::filesystem::path Folder();  // "traces" of the player's data
    std::filesystem::path Save() const;

private:
    Ref<TelemetrySpan> Add(double start, Text tag, Text label);
    void OnRequestStarted(const NetworkRequest& request, const char* stage);
    void OnFrame();

    bool _isRecording = false;
    double _lastFrame = 0;
    TelemetrySpans _spans;
    std::map<Text, Ref<TelemetrySpan>> _processes, _requests;  // open ones: by name, by id
    Connections _connections;
};

void AddTelemetryCommands(Connections& commands);  // recording goes on at the next start, until it is stopped

}
