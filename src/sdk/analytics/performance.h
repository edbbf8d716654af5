// Reports how the program runs: that it does, how long its start takes, and how smoothly it draws.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class PerformanceReports : public IServiceBehaviour {
public:
    PerformanceReports();
    int Priority() const override { return 20001; }
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    // Frames of one period: mean and variance as they come, so that none has to be kept.
    struct Frames {
        int count = 0, missed = 0;
        double high = 0, low = 0, mean = 0, squares = 0;
        double end = 0;  // real time

        void Add(double framesPerSecond);
    };
    void Beat(std::optional<DateTime> missedAt = std::nullopt);
    void CountFrame();

    bool _on = false;  // the settings are there
    double _nextBeat = 0;
    std::optional<DateTime> _pausedAt;
    Frames _frames;
    Connections _connections;
};

}
