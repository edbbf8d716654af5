// Reports to the collector that the program is running (the heartbeat), and how smoothly it draws.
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
        int lateFrameCount = 0;  // frames that took longer than 1/60 s
        double end = 0;  // as Frame::RealNow()
    };
    // `missedTime` is the time of a heartbeat that was due while the window was minimised.
    void SendHeartbeat(std::optional<DateTime> missedTime = std::nullopt);
    void CountFrame();

    bool _isConfigLoaded = false;      // set when the remote configuration has been loaded
    double _nextHeartbeat = 0;  // as Frame::RealNow()
    std::optional<DateTime> _pauseStart;
    Period _period;
    Connections _connections;
};

}
