// What runs of tests leave behind, in the folder "harness" of the player's data: how each test has gone, with a picture of where it
// failed, and how many frames a second there were.
#pragma once
#include "engine/component.h"
#include "engine/texture.h"
#include "devtools/harness/harness.h"

namespace Lexaro::Harness {

// One series of samples. A later run goes on where the last one ended.
struct MetricSet : Record {
    Text runId, metricName, clientId;
    std::vector<float> sampleTimes, sampleValues;  // seconds

    float End() const { return sampleTimes.empty() ? 0 : std::ranges::max(sampleTimes) + 1; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class Results {
public:
    Results();
    // "Lobby 3/4 (75 %) passed", a line each; what was run by another test is indented
    std::string Summary() const;

private:
    struct Result {
        Text name, parent;
        int successes = 0, failures = 0;
        std::string message{};  // the last failure's
    };
    void Take(const Test& test, const Outcome& outcome);
    void Sample();

    std::vector<Result> _results;
    Ref<MetricSet> _frameRate = Make<MetricSet>();
    float _earlier;  // seconds of all runs before this one
    double _sampledAt = 0;
    int _framesThen = 0;
    Connections _connections;
};

// The time as 32 bits beside a pattern that marks the place: films of the screen can be laid beside the log. Hundredths of a second.
class TimeCode final : public Engine::Component {
public:
    static std::array<Engine::Color32, 36> Colors(double seconds);
    void OnTick() override;

private:
    Ref<Engine::Texture> _texture;
};

}
