/*
 * Sends two kinds of events while the program runs: a heartbeat at intervals, and a summary of the
 * frame rates for each period. Update() drives both once the remote configuration has been loaded,
 * and stands still between the two calls of OnApplicationPause(). The second of these calls makes
 * up for missed heartbeats. Settings from the remote configuration decide which events are sent
 * and how often.
 */
#include "sdk/analytics/performance.h"

#include "engine/app.h"
#include "engine/scene.h"
#include "sdk/analytics/analytics.h"
#include "sdk/analytics/analytics_settings.h"
#include "sdk/core/feature_flag.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"

namespace Corvane {

static constexpr double TargetFrameSeconds = 1 / 60.0;

static void TrackPerformance(const char* name, Value::Map parameters) {
    SdkService<Analytics>()->Track(EventType::Game, name, std::move(parameters));
}

// Only a percentage of the devices sends heartbeats. If the configuration has a section "heartbeat"
// without a percentage, no device does.
struct HeartbeatPercentage final : RemoteSetting<int> {
    // The percentage isn't saved, so it has no preference.
    HeartbeatPercentage() : RemoteSetting("heartbeat/samplingPercentage", nullptr, 0) {}
    void Read(const Value& document) const override {
        const Value& heartbeat = document["heartbeat"];
        if (heartbeat.None()) return;
        const int percentage =
            heartbeat["samplingPercentage"].None() ? 0 : heartbeat["samplingPercentage"].To<int>();
        // This can only switch heartbeats off. A device within the percentage keeps the value that
        // HeartbeatEnabled already has.
        if (!FeatureFlag::ShouldEnableFeature(Engine::Preferences::Shared(), "Heartbeat", percentage)) {
            AnalyticsSettings::HeartbeatEnabled.Set(false);
        }
    }
};
// Settings are read in the order of their declarations, so this one overrules HeartbeatEnabled.
static const HeartbeatPercentage HeartbeatDevices;

PerformanceReports::PerformanceReports() {
    _connections += SdkService<RemoteConfig>()->OnLoaded.Connect([this] { _isConfigLoaded = true; });
}

void PerformanceReports::Update() {
    // Update() is also called while the window is minimised.
    if (!_isConfigLoaded || _pauseStart) return;
    if (AnalyticsSettings::HeartbeatEnabled.Get() && Frame::RealNow() >= _nextHeartbeat) {
        _nextHeartbeat = Frame::RealNow() + AnalyticsSettings::HeartbeatInterval.Get();
        SendHeartbeat();
    }
    if (AnalyticsSettings::FpsReportingEnabled.Get()) CountFrame();
}

void PerformanceReports::SendHeartbeat(std::optional<DateTime> missedTime) {
    Value::Map parameters;
    if (missedTime) {
        // The collector would otherwise see the time of sending. EventRecorder::AddEvent() adds
        // the same FileTimeEpochTicks again, so the event gets exactly `missedTime`.
        parameters = {{"heartbeat_context", "backfill_generic"},
            {"time_override", missedTime->Ticks() - FileTimeEpochTicks}};
    }
    TrackPerformance("sys.heartbeat", std::move(parameters));
}

// After a short pause, the heartbeats that were due during the pause are sent.
void PerformanceReports::OnApplicationPause(bool paused) {
    if (paused) {
        _pauseStart = DateTime::UtcNow();
        return;
    }
    // The pause is cleared before any return, or Update() would stay idle after a pause without
    // heartbeats.
    const auto pausedAt = std::exchange(_pauseStart, std::nullopt);
    if (!_isConfigLoaded || !pausedAt || !AnalyticsSettings::HeartbeatEnabled.Get()) return;
    const double gap = (DateTime::UtcNow() - *pausedAt).TotalSeconds();
    const double interval = std::floor(AnalyticsSettings::HeartbeatInterval.Get());
    // A gap of 40 s with an interval of 15 s gives int(2.67) = 2 heartbeats, dated 0 s and 15 s
    // after the pause began. A gap above the threshold gives none.
    int missedCount = gap <= AnalyticsSettings::HeartbeatBackfillThreshold.Get() ? int(gap / interval) : 0;
    for (int i = 0; i < missedCount; ++i) SendHeartbeat(pausedAt->AddSeconds(i * interval));
    // Makes the next Update() send a current heartbeat at once.
    _nextHeartbeat = 0;
}

void PerformanceReports::CountFrame() {
    // OnFrame() divides by the duration, so a frame without one must not get there.
    if (Frame::RealDelta() <= 0) return;
    auto& [rates, lateFrameCount, end] = _period;
    // The period begins with its first counted frame, not with the previous report.
    if (rates.Count() == 0) end = Frame::RealNow() + AnalyticsSettings::FpsReportingInterval.Get();
    rates.OnFrame(Frame::RealDelta());
    // The tolerance of 1% puts the limit at about 16.83 ms, so small deviations from 1/60 s don't
    // count as late.
    const bool isLate = double(Frame::RealDelta()) > TargetFrameSeconds * 1.01;
    if (isLate) ++lateFrameCount;
    if (Frame::RealNow() <= end || rates.Count() < 2) return;
    TrackPerformance("sys.framerate",
        {
            {"battery_level", NativeInfo::GetBatteryLevel()},
            {"fps_average", rates.Mean()},
            {"fps_high", rates.High()},
            {"fps_low", rates.Low()},
            {"fps_samples", float(rates.Count())},
            {"fps_stddev", std::sqrt(rates.Variance())},
            {"fps_droprate", float(lateFrameCount) / float(rates.Count())},
            {"scene", Engine::Scene::Active().name},
            {"context", "Startup"},
        });
    // `rates`, `lateFrameCount` and `end` refer to parts of _period, so it may be reset only after
    // the report has used them.
    _period = {};
}

}
