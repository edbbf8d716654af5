/*
 * Turns the program's start, its requests and the player's activity into analytics events. Each
 * change of the startup state ends the phase before it and reports that phase's duration, until
 * the start completes or fails. Apart from that, every frame notes whether the player touches the
 * screen, and the second ticker uses this to send the next playtime report or put it off. These
 * handlers use the object, and _connections holds their registrations.
 */
#include "app/startup/usage_reports.h"

#include "base/guid.h"
#include "engine/input.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/clock.h"
#include "platform/network/api_request_tracker.h"
#include "sdk/analytics/analytics.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

static void TrackUsage(const char* name, const Value::Map& parameters) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent(name, parameters);
}

UsageReports::UsageReports() : _session(Guid::New().ToString()) {
    // The tracker captures nothing of this object, so it doesn't depend on the object's lifetime.
    Service<KindrelAnalytics>()->EventTracker = [](const Text& name, const Value::Map& properties) {
        using namespace Corvane;
        if (name != "sys.api_request") {
            return Service<IAnalyticsEventApi>()->TrackCustomEvent(name, properties, EventPriority::High);
        }
        // Request timings go only to Analytics, and are dropped if that service doesn't exist.
        if (auto analytics = CorvaneServiceFactory::GetServiceIfExists<Analytics>()) {
            analytics->Track(EventType::Performance, name, properties, EventPriority::Medium);
        }
    };
    _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>(
        [this](auto& e) { OnStartupStateChanged(e.State); });
    _connections += Main::OnUpdate().Connect([this] {
        if (Input::IsPrimaryHeld() || !Input::Events().empty()) _lastTouch = Frame::RealNow();
    });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { OnSecond(); });
    _connections += GameConsole::AddCallback(
        "mistplay-send-event", [this] { ReportPlaytime(); }, "Tells the collector that somebody plays");
}

void UsageReports::ReportStartupPhase(const Text& phase, double now) {
    const double phaseTime = now - _phaseBegan;
    _phaseBegan = now;
    TrackUsage("sys.startup_timing",
        {{"phase_completed", phase}, {"phase_time", float(phaseTime)},
            {"total_time", float(now - _startupBegan)}, {"first_open", false}});
}

void UsageReports::OnStartupStateChanged(StartupState next) {
    // After an error, the time depends on when the player tries again, so the rest isn't measured.
    if (next == StartupState::ERROR) _isStartupMeasured = true;
    // Later state changes, such as those of another start, are ignored too.
    if (_isStartupMeasured) return;
    const double now = Frame::RealNow();
    // The first change only sets the clocks, so START is reported with 0 seconds. If that change
    // enters a state at 2.0 and COMPLETE follows at 3.5, the state gets 1.5 seconds, and END gets
    // 0 with a total of 1.5.
    if (_phase.Empty()) {
        _phaseBegan = now;
        _startupBegan = now;
    }
    // Must come before _phase changes, because it reports the phase that ends now.
    ReportStartupPhase(_phase.OrIfEmpty("START"), now);
    _phase = EnumName(next);
    if (next != StartupState::COMPLETE) return;
    _isStartupMeasured = true;
    TrackUsage("startup_complete", {{"frame_count", Frame::Count()}, {"time_since_startup", float(now)}});
    ReportStartupPhase("END", now);
}

// A player who hasn't touched anything for half a minute doesn't count as playing. From then on, each second
// postpones the next report.
void UsageReports::OnSecond() {
    constexpr double maxIdleSeconds = 30;
    const double now = Frame::RealNow();
    if (now - _lastTouch > maxIdleSeconds) {
        // Keeps the remaining time as it is. If a report is due at 300 and the player is idle from
        // 100 to 200, about 70 ticks move it to about 370.
        _nextReport += 1;
    } else if (now >= _nextReport) {
        ReportPlaytime();
    }
}

void UsageReports::ReportPlaytime() {
    constexpr double intervalSeconds = 300;
    // Counts from now and not from the due time, so a report sent from the console also restarts
    // the interval.
    _nextReport = Frame::RealNow() + intervalSeconds;
    TrackUsage("Playtime",
        {{"TimeStamp", DateTime::Now().ToString()}, {"Session", _session}, {"EventVersion", "2"}});
}

}
