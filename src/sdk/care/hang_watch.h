// Reports an error when the main thread hangs. A thread of its own watches for this.
#pragma once
#include <condition_variable>
#include <thread>

#include "platform/foundation/api/error_reporter.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class HangWatch : public IServiceBehaviour {
public:
    using Clock = std::chrono::steady_clock;
    // `maxFrameTime` is the longest time that a frame may take.
    explicit HangWatch(Ref<IErrorReporterApi> reports, Clock::duration maxFrameTime = std::chrono::seconds(5))
        : _reports(std::move(reports)), _maxFrameTime(maxFrameTime) {}

    int Priority() const override { return 91; }
    void Update() override { _lastFrame = Clock::now(); }

private:
    void Watch(const std::stop_token& stop);

    const Ref<IErrorReporterApi> _reports;
    const Clock::duration _maxFrameTime;
    std::atomic<Clock::time_point> _lastFrame = Clock::now();
    std::jthread _thread{[this](const std::stop_token& stop) { Watch(stop); }};
};

}
