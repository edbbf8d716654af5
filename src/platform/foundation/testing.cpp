#include "platform/foundation/testing.h"

#include "base/pool.h"
#include "base/routine.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log_output.h"

namespace Kindrel::Testing {

void Reset() {
    DomainEvents::ShutDown();
    ServiceSlots::ResetAll();
    ServerEvents::Reset();
    // A file that is written late could appear in the next test.
    while (!TryFinishPoolWork()) std::this_thread::sleep_for(std::chrono::microseconds(100));
    TickerTimeout::CancelAll();
    MainThread::DropPostedWork();
    Frame::Reset();
    Log::Initialize(nullptr);
    MainThread::SetReporter(&LogOutput::ReportToLog);
}

Ref<GivenSettings> GiveSettings(OrderedMap<Text, Text> values) {
    auto settings = Make<GivenSettings>();
    settings->values = std::move(values);
    CommonServiceFactory::Register<ISettings>(settings);
    return settings;
}

static std::atomic<int> heardErrors = 0;

int UnheardErrors() {
    return LogOutput::ErrorCount() - heardErrors;
}

struct HeardLog::Sink : ILog {
    mutable std::mutex lock;
    std::vector<Line> lines;
    void Write(const LogEntry& e) override {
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
    Log::Initialize(nullptr);
}

std::vector<HeardLog::Line> HeardLog::Lines() const {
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
