/*
 * Drives a WorldClock with a machine whose date, uptime and network state are plain fields, so
 * hours pass without waiting. The clock reads the machine when it is made and again at each call,
 * which is why a test changes the fields first and then calls AdoptMachineDate to let the clock
 * notice. The cases cover the choice of the starting date, later changes of the machine's date,
 * and steps held back by timed rounds.
 */
#include "server/core/world_clock.h"

#include <gtest/gtest.h>

#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;
using namespace Lexaro::Server;

namespace {

// A machine whose clock the test sets.
struct SettableMachine : Machine {
    DateTime date;
    // Below the three minutes after which WorldClock trusts a date without the network, so by
    // default only `isTold` makes the date count.
    TimeSpan uptime = TimeSpan::FromMinutes(1);
    bool isTold = false;
    DateTime Date() const override { return date; }
    TimeSpan Uptime() const override { return uptime; }
    bool HasNetworkTime() const override { return isTold; }
};

const DateTime now(2026, 12, 30, 8, 0, 0, 0, DateTimeKind::Utc);
const DateTime yesterday = now.AddHours(-10);

}

TEST(WorldClock, IgnoresTheMachinesDateUntilItIsReliable) {
    const struct {
        const char* machine;
        DateTime date;  // what the machine's clock shows
        std::optional<DateTime> lastVisit = yesterday;  // of a player
        bool isTold = false;  // whether the machine has got the time from the network
        double minutesUp = 1;
        DateTime serverTime = yesterday;  // at the start
        TimeSpan firstStep = {};  // how far the server's time moves at the first request
        TimeSpan stepOnceTold = {};  // how far it moves once the machine has got the time
    } cases[] = {
        {.machine = "right", .date = now, .isTold = true, .serverTime = now},
        {.machine = "of 1970", .date = DateTime(1970, 1, 1), .stepOnceTold = now - yesterday},
        {.machine = "hours ahead", .date = now.AddHours(2), .stepOnceTold = now - yesterday},
        {.machine = "months ahead", .date = now.AddDays(90), .stepOnceTold = now - yesterday},
        {.machine = "behind, without a visit",
            .date = now.AddDays(-60),
            .lastVisit = {},
            .serverTime = now.AddDays(-60),
            .stepOnceTold = TimeSpan::FromDays(60)},
        {.machine = "right, but not from the network", .date = now, .minutesUp = 10, .serverTime = now},
        {.machine = "right, but ahead at the last visit",
            .date = now,
            .lastVisit = now.AddDays(90),
            .isTold = true,
            .serverTime = now.AddDays(90),
            .firstStep = TimeSpan::FromDays(-90)},
    };
    // These names bind by position, so they must keep the order of the struct's fields.
    for (auto& [name, date, lastVisit, isTold, minutesUp, serverTime, firstStep, stepOnceTold] : cases) {
        SCOPED_TRACE(name);
        const auto machine = Make<SettableMachine>();
        machine->date = date;
        machine->isTold = isTold;
        machine->uptime = TimeSpan::FromMinutes(minutesUp);
        WorldClock clock(machine, lastVisit);
        EXPECT_EQ(clock.ServerTime(), serverTime);
        // Any step still to come makes the date unreliable, even if the machine itself can be
        // trusted, as in the case that starts 90 days ahead.
        EXPECT_EQ(clock.IsDateReliable(), firstStep == TimeSpan() && stepOnceTold == TimeSpan());

        EXPECT_EQ(clock.AdoptMachineDate(), firstStep);
        // Only the uptime moves here, which shows that the server's time runs on it and not on the
        // machine's date.
        machine->uptime = machine->uptime + TimeSpan::FromMinutes(1);
        EXPECT_EQ(clock.ServerTime(), (serverTime + firstStep).AddMinutes(1));

        machine->isTold = true;
        machine->date = now.AddMinutes(1);
        EXPECT_EQ(clock.AdoptMachineDate(), stepOnceTold);
        EXPECT_EQ(clock.ServerTime(), now.AddMinutes(1));
        // A step shifts the switch-on date from which StartDate is computed, so even the start in
        // the 1970 case is corrected to `now`.
        EXPECT_EQ(clock.StartDate(), now);
        EXPECT_EQ(clock.AdoptMachineDate(), TimeSpan()) << "Each step is reported once";
    }
}

TEST(WorldClock, FollowsTheMachineWhenItsClockIsSet) {
    const auto machine = Make<SettableMachine>();
    machine->date = now;
    machine->isTold = true;
    WorldClock clock(machine, yesterday);
    // The clock takes over any new date, but a difference of seconds isn't reported as a step.
    for (auto [seconds, isStep] : {std::pair(2, false), {-2, false}, {3600, true}, {-86400, true}}) {
        // The uptime stands still in this test, so the changes add up from pass to pass and
        // nothing else moves the time.
        const DateTime before = clock.ServerTime();
        machine->date = before.AddSeconds(seconds);
        EXPECT_EQ(clock.AdoptMachineDate(), isStep ? TimeSpan::FromSeconds(seconds) : TimeSpan()) << seconds;
        EXPECT_EQ(clock.ServerTime(), machine->date);
    }
}

TEST(WorldClock, WaitsForRunningRoundsBeforeADateChange) {
    // With 60 minutes of rounds, the step is due at uptime 1 and the rounds end at 61, but the
    // limit of 15 minutes lets it through at 16, after 15 passes.
    for (auto [minutesOfRounds, minutesWaited] : {std::pair(0, 0), {3, 3}, {60, 15}}) {
        SCOPED_TRACE(minutesOfRounds);
        const auto machine = Make<SettableMachine>();
        machine->date = now;
        machine->isTold = true;
        const auto clock = Make<WorldClock>(machine, yesterday);
        // DelayStepsUntil is static and looks up the registered clock, so this has to come before
        // it.
        CommonServiceFactory::Register<IClock>(clock);
        if (minutesOfRounds) WorldClock::DelayStepsUntil(now.AddMinutes(minutesOfRounds));

        machine->date = now.AddDays(1);
        int waited = 0;
        for (; clock->AdoptMachineDate() == TimeSpan(); ++waited) {
            EXPECT_EQ(clock->ServerTime(), now.AddMinutes(waited));
            // Date and uptime advance together, which keeps the pending step at exactly one day.
            machine->date = machine->date.AddMinutes(1);
            machine->uptime = machine->uptime + TimeSpan::FromMinutes(1);
        }
        EXPECT_EQ(waited, minutesWaited);
        EXPECT_EQ(clock->ServerTime(), machine->date);
    }
    CommonServiceFactory::Register<IClock, Clock>();
}
