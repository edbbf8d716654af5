// The client's one source of time and of ticks.
#pragma once
#include "base/date_time.h"
#include "base/object.h"
#include "base/signal.h"

namespace Kindrel {
using namespace Base;

// Registered in CommonServiceFactory; the frame loop calls Update once a frame. Main thread only.
class IClock {
public:
    Signal<> SecondTicker;       // at most once a frame, when a second has passed since the last
    Signal<float> UpdateTicker;  // every frame, with the seconds since the last

    virtual ~IClock() = default;
    virtual DateTime ServerTime() = 0;  // UTC
    virtual DateTime DeviceTime() = 0;  // UTC
    virtual void Update() = 0;          // does nothing while an update runs
    // the application was paused or resumed: server time is no longer certain
    virtual void Sync() = 0;
};

// Both times are the device's. A derived clock that overrides DeviceTime drives ticks and timeouts by it.
class Clock : public IClock {
public:
    static Ref<IClock> Instance();  // the registered one

    DateTime ServerTime() override { return DateTime::UtcNow(); }
    DateTime DeviceTime() override { return DateTime::UtcNow(); }
    void Update() override;
    void Sync() override {}

private:
    std::optional<int64_t> _lastTicks;
    float _seconds = 0;  // towards the next second tick
};

inline DateTime Now() {
    return Clock::Instance()->ServerTime();
}

// At most so long ago. What lies further ahead was noted by a clock that was ahead.
inline bool IsFresh(DateTime since, TimeSpan limit, DateTime now = Now()) {
    return (now - since).Duration() <= limit;
}

// Calls back once, so many seconds from now (0: in the clock's next update), unless it is destroyed or replaced before.
//
//   _cooldown = TickerTimeout(5, [this] { EndCooldown(); });
class [[nodiscard]] TickerTimeout {
public:
    TickerTimeout() = default;
    TickerTimeout(double seconds, Function<void()> callback);
    TickerTimeout(TickerTimeout&&) noexcept = default;
    TickerTimeout& operator=(TickerTimeout&& other) noexcept;
    ~TickerTimeout() { Dispose(); }

    explicit operator bool() const { return Left() >= 0; }  // it has still to come
    double Left() const;  // seconds; −1 when there is nothing to come
    void Dispose();
    void Detach() { _timer = nullptr; }  // it will call back although nobody holds it

    static void DropAll();

private:
    friend class Clock;
    struct Timer {
        double left;  // as a float, six days would stand still
        Function<void()> callback;
    };
    static std::vector<std::shared_ptr<Timer>>& All();
    static void Advance(double seconds);

    std::shared_ptr<Timer> _timer;
};

}
