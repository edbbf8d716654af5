// Reports how the program runs: that it does, how long its start takes, and how smoothly it draws.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "sdk/analytics/frame_rates.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class PerformanceReports : public IServiceBehaviour {
public:
    PerformanceReports();
    int Priority() const override { return 20001; }
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    struct Period {
        FrameRates rates;
        int missed = 0;  // frames that came too late
        double end = 0;  // real time
    };
    void Beat(std::optional<DateTime> missedAt = std::nullopt);
    void CountFrame();

    bool _on = false;  // the settings are there
    double _nextBeat = 0;
    std::optional<DateTime> _pausedAt;
    Period _period;
    Connections _connections;
};

}
