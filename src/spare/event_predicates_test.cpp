/*
 * Raises analytics events and checks which predicates call their callbacks, and that
 * "Game.Completed" and "game_completed" count as one event.
 */
#include "spare/event_predicates.h"

#include "sdk/core/service_factory.h"

using namespace Corvane;

TEST(EventPredicates, AreTriedAtEachEvent) {
    SdkService<Analytics> analytics;
    EventPredicates events;
    std::vector<std::string> met;
    auto won = events.Add("Event:game_completed AND Event:game_completed.win_state = 0", [&] { met.push_back("won"); });
    auto any = events.Add("Event:game_completed", [&] { met.push_back("any"); });
    // win_state is 1, so only the second predicate is met.
    analytics->OnEvent.Raise("Game.Completed", {{"Win.State", 1}});
    analytics->OnEvent.Raise("game_completed", {{"win_state", 0}});
    analytics->OnEvent.Raise("game_started", {});
    EXPECT_EQ(met, (std::vector<std::string>{"any", "won", "any"}));
}
