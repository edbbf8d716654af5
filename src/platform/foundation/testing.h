// For tests. Each test starts as if the program had just begun: Reset runs after every one by itself.
#pragma once
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"

namespace Kindrel::Testing {

// No service, no handler, no timeout, no routine's time, nothing posted, no work on the pool.
void Reset();

// Hears the log while it lives, info included. It takes the place of an installed log service.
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

// A clock that stands until the test sets it.
struct TestClock final : Clock {
    DateTime now;
    explicit TestClock(DateTime now) : now(now) {}
    DateTime ServerTime() override { return now; }
    DateTime DeviceTime() override { return now; }
};

// Settings in place of the server's.
struct GivenSettings final : ISettings {
    OrderedMap<Text, Text> values;
    Text FindSetting(const Text& key) const override { return values.Get(key); }
};
Ref<GivenSettings> GiveSettings(OrderedMap<Text, Text> values = {});

int UnheardErrors();  // in the log since the program began, while no HeardLog lived

}
