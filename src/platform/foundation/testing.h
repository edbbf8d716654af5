// Helpers for tests. Each test starts in the state of a program that has just been started: reset_test.cpp
// calls Reset after every test.
#pragma once
#include <source_location>

#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"

namespace Kindrel::Testing {

// Drops all services, event handlers, timeouts and posted callbacks, resets the time of the frames, and waits
// until the thread pool is idle.
void Reset();

// Makes frames until the condition is true. If it isn't after two minutes, an exception names the line that
// waits.
void RunUntil(const std::function<bool()>& condition, double secondsAFrame = 0.001,
    std::source_location where = std::source_location::current());

// Collects what is logged while it exists, including infos. Replaces the installed log service.
class HeardLog {
public:
    struct Line {
        LogLevel level;
        std::string message;
        std::string exception;
        LogDimensions dimensions;
    };
    HeardLog();
    ~HeardLog();

    std::vector<Line> Lines() const;
    std::vector<std::string> Messages(LogLevel level) const;

private:
    struct Sink;
    Ref<Sink> _sink;
};

// A clock that shows the same time until the test changes `now`.
struct TestClock final : Clock {
    DateTime now;
    explicit TestClock(DateTime now) : now(now) {}
    DateTime ServerTime() override { return now; }
    DateTime DeviceTime() override { return now; }
};

// Settings that the test gives in place of the server's.
struct GivenSettings final : ISettings {
    OrderedMap<Text, Text> values;
    Text FindSetting(const Text& key) const override { return values.Get(key); }
};
// Registers the settings. The test can change `values` of the returned object at any time.
Ref<GivenSettings> GiveSettings(OrderedMap<Text, Text> values = {});

// These count since the program's start, and only while no HeardLog exists.
int UnheardErrors();  // errors in the log
int UnheardExceptions();  // those errors of them that were exceptions which no caller has caught

}
