/*
 * Clears the program's shared state between tests, steps frames until something happens, and
 * records the log. A HeardLog installs its sink as the log service, and the sink counts the errors
 * it receives. UnheardErrors subtracts these from the total of LogOutput, which leaves the errors
 * that no test was listening for.
 */
#include "platform/foundation/testing.h"

#include "base/pool.h"
#include "base/routine.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log_output.h"

namespace Kindrel::Testing {

// Reset leaves both counts alone, so a single test has to compare the values before and after.
static std::atomic<int> heardErrors = 0;
static std::atomic<int> unheardExceptions = 0;

int UnheardErrors() {
    return LogOutput::ErrorCount() - heardErrors;
}
int UnheardExceptions() {
    return unheardExceptions;
}

// Counts the exception only if logging it raises UnheardErrors. If a HeardLog takes it, both sides
// grow: 5 - 2 becomes 6 - 3, and the difference stays 3.
static void ReportException(std::string_view where, const std::exception_ptr& exception) {
    const int errorsBefore = UnheardErrors();
    LogOutput::ReportToLog(where, exception);
    if (UnheardErrors() > errorsBefore) ++unheardExceptions;
}

void Reset() {
    DomainEvents::ShutDown();
    ServiceSlots::ResetAll();
    ServerEvents::Reset();
    // A file that is written late could appear in the next test.
    while (!TryFinishPoolWork()) std::this_thread::sleep_for(std::chrono::microseconds(100));
    TickerTimeout::CancelAll();
    // Comes after the wait for the pool, so that callbacks posted by its last work are dropped
    // too.
    MainThread::DropPostedWork();
    Frame::Reset();
    Log::Initialize(nullptr);
    MainThread::SetReporter(&ReportException);
}

void RunUntil(const std::function<bool()>& condition, double secondsAFrame, std::source_location where) {
    // The limit is real time, whatever secondsAFrame says, and the steady clock ignores changes of
    // the system's time.
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) {
            throw InvalidOperation(
                Concat(where.file_name(), ":", where.line(), ": It has not happened within two minutes"));
        }
        Frame::Step(secondsAFrame);
        // Without this pause, requests could reach their time limit on a busy machine before the server has
        // had time to answer.
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

Ref<GivenSettings> GiveSettings(OrderedMap<Text, Text> values) {
    auto settings = Make<GivenSettings>();
    settings->values = std::move(values);
    CommonServiceFactory::Register<ISettings>(settings);
    return settings;
}

struct HeardLog::Sink : ILog {
    mutable std::mutex lock;
    std::vector<Line> lines;
    void Write(const LogEntry& e) override {
        // Adds 1 for an error and 0 for any other level.
        heardErrors += e.level == LogLevel::Error;
        std::lock_guard hold(lock);
        lines.push_back({e.level, std::string(e.message), std::string(e.exception), e.dimensions});
    }
};

HeardLog::HeardLog() : _sink(Make<Sink>()) {
    struct Service : ILogService {
        Ref<ILog> sink;
        bool IsInfoEnabled() const override { return true; }
        std::vector<Ref<ILog>> Loggers() const override { return {sink}; }
    };
    auto service = Make<Service>();
    service->sink = _sink;
    Log::Initialize(service);
}

HeardLog::~HeardLog() {
    // Doesn't bring back an earlier service: after an inner HeardLog has ended, an outer one hears
    // nothing more.
    Log::Initialize(nullptr);
}

std::vector<HeardLog::Line> HeardLog::Lines() const {
    // The copy is made under the lock, so callers can walk through it while other threads go on
    // logging.
    std::lock_guard hold(_sink->lock);
    return _sink->lines;
}

std::vector<std::string> HeardLog::Messages(LogLevel level) const {
    std::vector<std::string> messages;
    for (auto& line : Lines()) {
        if (line.level == level) messages.push_back(line.message);
    }
    return messages;
}

}
