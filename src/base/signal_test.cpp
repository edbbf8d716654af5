/*
 * Checks what a raise does when its listeners end connections, add listeners, destroy the signal
 * or throw, and that a Function survives being replaced during its own call.
 */
#include "base/signal.h"

#include <gtest/gtest.h>

#include "base/text.h"

using namespace Base;

TEST(Signal, AnEndedConnectionStillHearsTheCurrentRaise) {
    Signal<int> signal;
    std::vector<std::string> heard;
    Connection ended, destroyed, late;
    auto first = signal.Connect([&](int n) {
        heard.push_back(Concat("first ", n));
        ended.End();
        destroyed = {};
        if (!late) late = signal.Connect([&](int n) { heard.push_back(Concat("late ", n)); });
    });
    ended = signal.Connect([&](int n) { heard.push_back(Concat("ended ", n)); });
    destroyed = signal.Connect([&](int n) { heard.push_back(Concat("destroyed ", n)); });

    // The raise goes through the three listeners it began with. "ended" has only left the list and
    // is still called, "destroyed" is silenced and skipped, and "late" is first heard in the
    // second raise.
    signal.Raise(1);
    signal.Raise(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"first 1", "ended 1", "first 2", "late 2"}));
    first.End();
    EXPECT_EQ(signal.Count(), 1u);
}

TEST(Signal, CanBeDestroyedWhileBeingRaised) {
    auto signal = std::make_unique<Signal<>>();
    int heard = 0;
    Connections connections;
    // The Pass keeps the list and its listeners alive, so the second listener is still called
    // after the signal is gone.
    connections += signal->Connect([&] { signal.reset(); });
    connections += signal->Connect([&] { ++heard; });
    signal->Raise();
    EXPECT_EQ(heard, 1);
    connections.Clear();  // when the signal is gone already
}

TEST(Signal, AFailingListenerStopsOnlyAnUnguardedRaise) {
    Signal<> signal;
    int heard = 0;
    auto fails = signal.Connect([] { throw InvalidOperation("no"); });
    auto next = signal.Connect([&] { ++heard; });
    EXPECT_THROW(signal.Raise(), InvalidOperation);
    EXPECT_EQ(heard, 0);

    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
    signal.RaiseGuarded("Test");
    MainThread::SetReporter(nullptr);
    EXPECT_EQ(heard, 1);
}

TEST(Function, MayBeReplacedWhileItRuns) {
    Function<int()> function;
    // `kept` belongs to the closure that the assignment replaces, yet it is read afterwards, so
    // the running call must keep the old closure alive.
    function = [&, kept = std::string(100, 'x')] {
        function = [] { return 1; };
        return int(kept.size());
    };
    EXPECT_EQ(function(), 100);
    EXPECT_EQ(function(), 1);
    function = nullptr;
    EXPECT_THROW(function(), NullReference);
}
