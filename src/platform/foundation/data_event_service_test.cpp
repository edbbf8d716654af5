#include "platform/foundation/data_event_service.h"

#include <gtest/gtest.h>

#include "base/text.h"
#include "platform/foundation/api/data_event.h"

using namespace Kindrel;

TEST(DataEventService, BaseClassListenersGetDerivedEvents) {
    struct GameEnded : UserDataEvent {};
    struct Unrelated : Object {};
    DataEventService bus;
    std::vector<std::string> heard;
    auto ended = bus.Subscribe<GameEnded>([&](const GameEnded&) { heard.push_back("ended"); });
    auto any = bus.Subscribe<UserDataEvent>(
        [&](const UserDataEvent& e) { heard.push_back(Concat("user ", e.UserId)); });

    GameEnded event;
    event.UserId = 7;
    bus.Publish(event);
    bus.Publish(Unrelated());
    ended = {};
    bus.Publish(event);
    EXPECT_EQ(heard, (std::vector<std::string>{"ended", "user 7", "user 7"}));
}
