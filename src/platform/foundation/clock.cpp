#include "platform/foundation/clock.h"

#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

Ref<IClock> Clock::Instance() {
    return CommonServiceFactory::GetService<IClock>();
}

void Clock::Update() {
    static bool updating = false;
    if (updating) return;
    struct Updating {
        Updating() { updating = true; }
        ~Updating() { updating = false; }
    } guard;

    int64_t ticks = DeviceTime().Ticks();
    const double seconds = double(ticks - _lastTicks.value_or(ticks)) / TimeSpan::PerSecond;
    const auto delta = float(seconds);
    _lastTicks = ticks;
    _seconds += delta;

    TickerTimeout::Advance(seconds);
    if (_seconds >= 1) {
        _seconds = std::fmod(_seconds, 1.0f);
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

double TickerTimeout::Left() const {
    return _timer && _timer->callback ? std::max(_timer->left, 0.0) : -1;
}

void TickerTimeout::Dispose() {
    if (auto timer = std::exchange(_timer, nullptr)) timer->callback = nullptr;
}

void TickerTimeout::DropAll() {
    for (auto& timer : All()) timer->callback = nullptr;
}

std::vector<std::shared_ptr<TickerTimeout::Timer>>& TickerTimeout::All() {
    static auto& all = *new std::vector<std::shared_ptr<Timer>>;
    return all;
}

void TickerTimeout::Advance(double seconds) {
    auto& all = All();
    // Timers that are started by a callback aren't advanced before the next call.
    const size_t count = all.size();
    for (size_t i = 0; i < std::min(count, all.size()); ++i) {
        auto timer = all[i];
        if (!timer->callback) continue;
        timer->left -= seconds;
        if (timer->left > 0) continue;
        auto callback = std::exchange(timer->callback, nullptr);
        try {
            callback();
        } catch (...) {
            MainThread::Report("A timeout");
        }
    }
    std::erase_if(all, [](auto& timer) { return !timer->callback; });
}

}
