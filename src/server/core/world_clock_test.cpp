#include "server/core/world_clock.h"

#include <gtest/gtest.h>

#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;
using namespace Lexaro::Server;

namespace {

// A machine whose clock the test sets.
struct Desktop : Machine {
    DateTime date;
    TimeSpan uptime = TimeSpan::FromMinutes(1);
    bool isTold = false;
    DateTime Date() const override { return date; }
    TimeSpan Uptime() const override { return uptime; }
    bool IsTold() const override { return isTold; }
};

const DateTime now(2026, 12, 30, 8, 0, 0, 0, DateTimeKind::Utc);
const DateTime yesterday = now.AddHours(-10);

}

TEST(WorldClock, IgnoresTheMachinesDateUntilItIsReliable) {
    const struct {
        const char* machine;
        DateTime date;                 // what the machine's clock shows
        std::optional<DateTime> last;  // the last visit of a player
        bool isTold;                   // whether the machine has got the time from the network
        double minutesUp;
        DateTime first;      // the server's date at the start
        TimeSpan firstStep;  // how far it moves at the first request
        TimeSpan onceTold;   // how far it moves once the machine has got the time
    } cases[] = {
        {"right", now, yesterday, true, 1, now, {}, {}},
        {"of 1970", DateTime(1970, 1, 1), yesterday, false, 1, yesterday, {}, now - yesterday},
        {"hours ahead", now.AddHours(2), yesterday, false, 1, yesterday, {}, now - yesterday},
        {"months ahead", now.AddDays(90), yesterday, false, 1, yesterday, {}, now - yesterday},
        {"behind, without a visit", now.AddDays(-60), {}, false, 1, now.AddDays(-60), {},
            TimeSpan::FromDays(60)},
        {"right, but not from the network", now, yesterday, false, 10, now, {}, {}},
        {"right, but ahead at the last visit", now, now.AddDays(90), true, 1, now.AddDays(90),
            TimeSpan::FromDays(-90), {}},
    };
    for (auto& [name, date, last, isTold, minutesUp, first, firstStep, onceTold] : cases) {
        SCOPED_TRACE(name);
        const auto machine = Make<Desktop>();
        machine->date = date;
        machine->isTold = isTold;
        machine->uptime = TimeSpan::FromMinutes(minutesUp);
        WorldClock clock(machine, last);
        EXPECT_EQ(clock.ServerTime(), first);
        EXPECT_EQ(clock.IsSure(), firstStep == TimeSpan() && onceTold == TimeSpan());

        EXPECT_EQ(clock.Follow(), firstStep);
        machine->uptime = machine->uptime + TimeSpan::FromMinutes(1);
        EXPECT_EQ(clock.ServerTime(), (first + firstStep).AddMinutes(1));

        machine->isTold = true;
        machine->date = now.AddMinutes(1);
        EXPECT_EQ(clock.Follow(), onceTold);
        EXPECT_EQ(clock.ServerTime(), now.AddMinutes(1));
        EXPECT_EQ(clock.Began(), now);
        EXPECT_EQ(clock.Follow(), TimeSpan()) << "Each step is reported once";
    }
}

TEST(WorldClock, FollowsTheMachineWhenItsClockIsSet) {
    const auto machine = Make<Desktop>();
    machine->date = now;
    machine->isTold = true;
    WorldClock clock(machine, yesterday);
    // The clock takes over any new date, but a difference of seconds isn't reported as a step.
    for (auto [seconds, isStep] : {std::pair(2, false), {-2, false}, {3600, true}, {-86400, true}}) {
        const DateTime before = clock.ServerTime();
        machine->date = before.AddSeconds(seconds);
        EXPECT_EQ(clock.Follow(), isStep ? TimeSpan::FromSeconds(seconds) : TimeSpan()) << seconds;
        EXPECT_EQ(clock.ServerTime(), machine->date);
    }
}

TEST(WorldClock, WaitsForRunningRoundsBeforeADateChange) {
    for (auto [minutesOfRounds, minutesWaited] : {std::pair(0, 0), {3, 3}, {60, 15}}) {
        SCOPED_TRACE(minutesOfRounds);
        const auto machine = Make<Desktop>();
        machine->date = now;
        machine->isTold = true;
        const auto clock = Make<WorldClock>(machine, yesterday);
        CommonServiceFactory::Register<IClock>(clock);
        if (minutesOfRounds) WorldClock::LetRoundEnd(now.AddMinutes(minutesOfRounds));

        machine->date = now.AddDays(1);
        int waited = 0;
        for (; clock->Follow() == TimeSpan(); ++waited) {
            EXPECT_EQ(clock->ServerTime(), now.AddMinutes(waited));
            machine->date = machine->date.AddMinutes(1);
            machine->uptime = machine->uptime + TimeSpan::FromMinutes(1);
        }
        EXPECT_EQ(waited, minutesWaited);
        EXPECT_EQ(clock->ServerTime(), machine->date);
    }
    CommonServiceFactory::Register<IClock, Clock>();
}
