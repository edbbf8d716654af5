/*
 * Steps simulated frames of one second through PerformanceReports and counts the heartbeats before
 * the configuration is loaded, after it, during a pause and after the pause.
 */
#include "sdk/analytics/performance.h"

#include <gtest/gtest.h>

#include "sdk/analytics/analytics.h"
#include "sdk/config/remote_config.h"
#include "sdk/core/service_factory.h"

using namespace Corvane;

TEST(PerformanceReports, SendHeartbeatsOnlyWhileTheWindowIsVisible) {
    int beats = 0;
    SdkService<Analytics> analytics;
    auto connection = analytics->OnEvent.Connect(
        [&](const Text& name, const Value::Map&) { beats += name == "sys.heartbeat"; });
    PerformanceReports reports;
    auto run = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            Frame::Step(1);
            reports.Update();
        }
    };

    run(5);
    EXPECT_EQ(beats, 0);  // the remote configuration hasn't been loaded yet

    SdkService<RemoteConfig>()->OnLoaded.Raise();
    // The first Update() sends a heartbeat at once, because _nextHeartbeat begins at 0. The second
    // follows an interval later.
    run(20);
    EXPECT_EQ(beats, 2);

    reports.OnApplicationPause(true);
    run(40);  // the program keeps running while its window is minimised
    EXPECT_EQ(beats, 2);

    reports.OnApplicationPause(false);
    // This one heartbeat comes from Update(), as resuming has set _nextHeartbeat to 0.
    run(1);
    EXPECT_EQ(beats, 3);
}
