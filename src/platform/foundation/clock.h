// The program's clock, and timers that it drives.
#pragma once
#include "base/date_time.h"
#include "base/object.h"
#include "base/signal.h"

namespace Kindrel {
using namespace Base;

// Tells the time and raises a signal in every frame. The frame loop calls Update once a frame. To be used on
// the main thread only.
class IClock {
public:
    // Raised when at least a second has passed since the last time, but at most once a frame.
    Signal<> SecondTicker;
    Signal<float> UpdateTicker;  // every frame, with the seconds since the last one

    virtual ~IClock() = default;
    virtual DateTime ServerTime() = 0;  // UTC
    virtual DateTime DeviceTime() = 0;  // UTC
    virtual void Update() = 0;          // does nothing if an update is running already
    // Called when the application is paused or resumed, or the machine has slept. The server's time must be
    // read again then.
    virtual void Sync() = 0;
};

// Both times are those of the device. Ticks and timeouts follow DeviceTime(), even if it is overridden.
class Clock : public IClock {
public:
    static Ref<IClock> Instance();  // the registered clock

    DateTime ServerTime() override { return DateTime::UtcNow(); }
    DateTime DeviceTime() override { return DateTime::UtcNow(); }
    void Update() override;
    void Sync() override {}

private:
    std::optional<int64_t> _lastTicks;
    float _secondsSinceTick = 0;  // counts up to 1, when SecondTicker is raised
};

inline DateTime Now() {
    return Clock::Instance()->ServerTime();
}

// Whether `since` is at most `limit` ago. A date far in the future isn't fresh either: it was written while
// the clock was wrong.
inline bool IsFresh(DateTime since, TimeSpan limit, DateTime now = Now()) {
    return (now - since).Duration() <= limit;
}

// A timer. It calls back once, after the given number of seconds, or in the clock's next update if that is 0.
// A timer that is destroyed or replaced before that doesn't call back.
//
//   _cooldown = TickerTimeout(5, [this] { EndCooldown(); });
class [[nodiscard]] TickerTimeout {
public:
    TickerTimeout() = default;
    TickerTimeout(double seconds, Function<void()> callback);
    TickerTimeout(TickerTimeout&&) noexcept = default;
    TickerTimeout& operator=(TickerTimeout&& other) noexcept;
    ~TickerTimeout() { Dispose(); }

    explicit operator bool() const { return SecondsLeft() >= 0; }  // whether the callback is still to come
    double SecondsLeft() const;  // in seconds; -1 if no callback is to come
    void Dispose();  // cancels the callback
    // Lets the timer run on when this object is destroyed.
    void Detach() { _timer = nullptr; }

    static void CancelAll();  // cancels all timers; for tests

private:
    friend class Clock;
    struct Timer {
        // In seconds. A float would be too coarse to subtract single frames from several days.
        double secondsLeft;
        Function<void()> callback;
    };
    static std::vector<std::shared_ptr<Timer>>& All();
    static void Advance(double seconds);

    std::shared_ptr<Timer> _timer;
};

}
