/*
 * Turns the clock's updates into timer callbacks and signals. Update measures the time since the
 * previous call, advances the timeouts, raises the second ticker if it is due, and raises the
 * update ticker last. A TickerTimeout shares its Timer with the list in All(). An empty callback
 * marks a timer as cancelled or finished, and Advance removes such timers from the list.
 */
#include "platform/foundation/clock.h"

#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

Ref<IClock> Clock::Instance() {
    return CommonServiceFactory::GetService<IClock>();
}

void Clock::Update() {
    // Static, so a callback can't start a nested update through another clock either.
    static bool isUpdating = false;
    if (isUpdating) return;
    struct Updating {
        Updating() { isUpdating = true; }
        ~Updating() { isUpdating = false; }
    } guard;

    int64_t ticks = DeviceTime().Ticks();
    // The first update has no earlier time to compare with, so it counts as 0 seconds.
    const double seconds = double(ticks - _lastTicks.value_or(ticks)) / TimeSpan::PerSecond;
    const auto delta = float(seconds);
    _lastTicks = ticks;
    _secondsSinceTick += delta;

    TickerTimeout::Advance(seconds);
    if (_secondsSinceTick >= 1) {
        // Keeps the fraction and drops further whole seconds: 2.5 raises one signal and leaves
        // 0.5.
        _secondsSinceTick = std::fmod(_secondsSinceTick, 1.0f);
        SecondTicker.RaiseGuarded("A clock's second tick");
    }
    UpdateTicker.RaiseGuarded("A clock's tick", delta);
}

TickerTimeout::TickerTimeout(double seconds, Function<void()> callback)
    : _timer(std::make_shared<Timer>(seconds, std::move(callback))) {
    All().push_back(_timer);
}

TickerTimeout& TickerTimeout::operator=(TickerTimeout&& other) noexcept {
    if (this != &other) {
        Dispose();
        _timer = std::move(other._timer);
    }
    return *this;
}

double TickerTimeout::SecondsLeft() const {
    return _timer && _timer->callback ? std::max(_timer->secondsLeft, 0.0) : -1;
}

void TickerTimeout::Dispose() {
    if (auto timer = std::exchange(_timer, nullptr)) timer->callback = nullptr;
}

void TickerTimeout::CancelAll() {
    for (auto& timer : All()) timer->callback = nullptr;
}

std::vector<std::shared_ptr<TickerTimeout::Timer>>& TickerTimeout::All() {
    static auto& timers = *new std::vector<std::shared_ptr<Timer>>;
    return timers;
}

void TickerTimeout::Advance(double seconds) {
    auto& timers = All();
    // Timers that are started by a callback aren't advanced before the next call.
    const size_t count = timers.size();
    for (size_t i = 0; i < std::min(count, timers.size()); ++i) {
        auto timer = timers[i];
        if (!timer->callback) continue;
        timer->secondsLeft -= seconds;
        if (timer->secondsLeft > 0) continue;
        // Taken out before the call, so that the timer already counts as finished there, and a
        // callback that replaces its own TickerTimeout isn't destroyed while it runs.
        auto callback = std::exchange(timer->callback, nullptr);
        try {
            callback();
        } catch (...) {
            MainThread::Report("A timeout");
        }
    }
    std::erase_if(timers, [](auto& timer) { return !timer->callback; });
}

}
