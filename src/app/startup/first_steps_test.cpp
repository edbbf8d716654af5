// Tests which milestones of a new player the client reports for analytics.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/mvvm/client_events.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_events.h"
#include "sdk/ads/api/ad_shown_event.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/testing.h"

using namespace Lexaro;

// Replaces the analytics service with one that records event names, then raises level, game,
// advert and pause events more often than they may be reported. The recorder is registered after
// the game has started, so what was tracked before that isn't in the list. The names are compared
// in order, so a repeated, missing or misplaced report fails the test.
TEST(FirstSteps, EachMilestoneIsReportedOnce) {
    struct RecordedEvents : QuietAnalytics {
        std::vector<std::string> names;
        void TrackCustomEvent(const Text& name, const Value::Map& facts, Corvane::EventPriority) override {
            // Events without an "environment" fact are ignored, so other tracking can't disturb
            // the comparison.
            if (facts.Find("environment")) names.push_back(name.Str());
        }
    };
    RunningGame game;
    game.Start();
    game.Wait(1);
    auto events = Make<RecordedEvents>();
    CommonServiceFactory::Register<IAnalyticsEventApi>(events);

    // Level 3 must give no report, and the second 20 no further one.
    for (int level : {2, 3, 10, 20, 20}) {
        LevelUpEvent reached;
        reached.CurrentLevel = level;
        DomainEvents::Raise(reached);
    }
    for (int times = 0; times < 2; ++times) GameCompletedDomainEvent::Raise();
    for (int times = 0; times < 4; ++times) AdShownEvent::Raise();

    auto pauseAfter = [&](int minutes, bool isPaused) {
        game.Skip(TimeSpan::FromMinutes(minutes));
        game.Frame();  // brings the client's clock up to date
        ApplicationPauseEvent::Raise(isPaused);
    };
    pauseAfter(40, /*isPaused=*/true);
    pauseAfter(40, /*isPaused=*/false);  // the time away from the game doesn't count
    EXPECT_EQ(events->names,
        (std::vector<std::string>{"event_reachedlevel02", "event_reachedlevel10", "event_reachedlevel20",
            "event_completedfirstlexarogame", "event_d03RV"}));

    // 40 minutes before the first pause and 21 after the return make 61, just past the hour.
    pauseAfter(21, /*isPaused=*/true);
    EXPECT_EQ(events->names.back(), "event_playtimed0_60min");
}
