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

static void TellCollector(const char* name, const Value::Map& parameters) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent(name, parameters);
}

UsageReports::UsageReports() : _session(Guid::New().ToString()) {
    Service<KindrelAnalytics>()->EventTracker = [](const Text& name, const Value::Map& properties) {
        using namespace Corvane;
        if (name != "sys.api_request") {
            return Service<IAnalyticsEventApi>()->TrackCustomEvent(name, properties, EventPriority::High);
        }
        if (auto analytics = CorvaneServiceFactory::GetServiceIfExists<Analytics>()) {
            analytics->Track(EventType::Performance, name, properties, EventPriority::Medium);
        }
    };
    _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>(
        [this](auto& e) { OnStartup(e.State); });
    _connections += Main::OnUpdate().Connect([this] {
        if (Input::PrimaryHeld() || !Input::Events().empty()) _lastTouch = Frame::RealNow();
    });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { OnSecond(); });
    _connections += GameConsole::AddCallback(
        "mistplay-send-event", [this] { TellPlaytime(); }, "Tells the collector that somebody plays");
}

void UsageReports::TellStartup(const Text& phase, double now) {
    TellCollector("sys.startup_timing",
        {{"phase_completed", phase}, {"phase_time", float(now - std::exchange(_phaseBegan, now))},
            {"total_time", float(now - _startupBegan)}, {"first_open", false}});
}

void UsageReports::OnStartup(StartupState next) {
    // from here on it takes as long as the player lets it
    if (next == StartupState::ERROR) _hasStarted = true;
    if (_hasStarted) return;
    const double now = Frame::RealNow();
    if (_phase.Empty()) _startupBegan = _phaseBegan = now;
    TellStartup(_phase.OrIfEmpty("START"), now);
    _phase = EnumName(next);
    if (next != StartupState::COMPLETE) return;
    _hasStarted = true;
    TellCollector("startup_complete", {{"frame_count", Frame::Count()}, {"time_since_startup", float(now)}});
    TellStartup("END", now);
}

// Who has touched nothing for half a minute does not play.
void UsageReports::OnSecond() {
    constexpr double idle = 30;
    const double now = Frame::RealNow();
    if (now - _lastTouch > idle) {
        _nextReport += 1;
    } else if (now >= _nextReport) {
        TellPlaytime();
    }
}

void UsageReports::TellPlaytime() {
    constexpr double pause = 300;
    _nextReport = Frame::RealNow() + pause;
    TellCollector("Playtime",
        {{"TimeStamp", DateTime::Now().ToString()}, {"Session", _session}, {"EventVersion", "2"}});
}

}
