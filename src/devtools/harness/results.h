// The results of tests, in the folder "harness" of the player's data: how each test has gone, and the frames
// per second while it ran.
#pragma once
#include "engine/component.h"
#include "engine/texture.h"
#include "devtools/harness/harness.h"

namespace Lexaro::Harness {

// A series of measurements. A later run of the program adds to those of the earlier ones.
struct MetricSet : Record {
    Text runId, metricName, clientId;
    std::vector<float> sampleTimes;  // seconds
    std::vector<float> sampleValues;

    float TotalSeconds() const { return sampleTimes.empty() ? 0 : std::ranges::max(sampleTimes) + 1; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class Results {
public:
    Results();
    // One line for each test, such as "Lobby 3/4 (75 %) passed". Tests that another test ran are indented.
    std::string Summary() const;

private:
    struct Result {
        Text name, parent;
        int successes = 0, failures = 0;
        std::string message{};  // of the last failure
    };
    void AddResult(const Test& test, const Outcome& outcome);
    void SampleFrameRate();

    std::vector<Result> _results;
    Ref<MetricSet> _frameRate = Make<MetricSet>();
    float _earlierSeconds;  // seconds of all earlier runs
    double _lastSampleTime = 0;
    int _lastSampleFrame = 0;  // frame count at _lastSampleTime
    Connections _connections;
};

// Draws the time into the picture, in hundredths of a second, as a row of pixels: four mark the place, then
// one shows each bit. With it, a film of the screen can be compared with the log.
class TimeCode final : public Engine::Component {
public:
    static constexpr size_t MarkPixels = 4, BitPixels = 32;
    static std::array<Engine::Color32, MarkPixels + BitPixels> Colors(double seconds);
    void OnTick() override;

private:
    Ref<Engine::Texture> _texture;
};

}
