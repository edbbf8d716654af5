/*
 * Raises events by hand and records in one list what the handlers receive, so that the final
 * comparison covers both the calls and their order.
 */
#include "sdk/predicates/event_predicates.h"

#include <gtest/gtest.h>

#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

using namespace Corvane;

namespace {
enum class Ending : int32_t { WON = 0, LOST = 1 };
ENUM_NAMES(Ending, WON, LOST)
}

TEST(EventPredicates, AreCheckedAtEachEvent) {
    SdkService<Analytics> analytics;
    EventPredicates events;
    std::vector<Text> handled;  // what the handlers have been called for
    auto wonConnection = events.Add("Event:game_completed AND Event:game_completed.win_state = 0",
        [&](auto&) { handled.push_back("won"); });
    auto anyConnection = events.Add("Event:game_completed", [&](auto& event) {
        handled.push_back(Concat(event.Get("event_name").ToText(), " ", event.Get("win_state").ToText()));
    });
    SdkService<CoreApi> core;
    core->SetReadyForDeepLinks();
    auto linkConnection =
        core->OnDeepLinkRequested.Connect([&](const Text& link) { handled.push_back(link); });
    auto ruleConnection = events.AddLink("Event:game_started", "vodivivoru://store");

    // The names arrive as game_completed and win_state. The first condition isn't met, since
    // win_state is 1.
    analytics->OnEvent.Raise("Game.Completed", {{"Win.State", 1}});
    // Both conditions are met, and "won" comes first because its handler was connected first.
    analytics->OnEvent.Raise("game_completed", {{"win_state", 0}});
    analytics->OnEvent.Raise("game_started", {});
    // The events above have no parameter "ending", so for them this condition would have failed
    // with an error. The parameter is an enumeration, but is compared as the text "LOST", not as
    // the number 1.
    auto lostConnection =
        events.Add(R"(Event:game_completed.ending = "LOST")", [&](auto&) { handled.push_back("lost"); });
    analytics->OnEvent.Raise("game_completed", {{"ending", Ending::LOST}, {"win_state", 2}});

    EXPECT_EQ(handled,
        (std::vector<Text>{"game_completed 1", "won", "game_completed 0", "vodivivoru://store",
            "game_completed 2", "lost"}));
}
