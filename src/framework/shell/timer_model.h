// When something is on: an event, a quest, an invitation. By the device's clock, in UTC.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

class TimerModel : public ModelBase {
public:
    std::optional<DateTime> InitTime;          // none: it has always been on
    std::optional<TimeSpan> ExpiringSoonTime;  // before the end; none: the last tenth

    TimerModel() = default;
    explicit TimerModel(std::optional<DateTime> expireTime) { SetExpireTime(expireTime); }
    TimerModel(std::optional<DateTime> initTime, std::optional<DateTime> expireTime) : InitTime(initTime) {
        SetExpireTime(expireTime);
    }

    // None: it never ends. Neither does what the server ends at the beginning of time.
    const std::optional<DateTime>& ExpireTime() const { return _expireTime; }
    void SetExpireTime(std::optional<DateTime> time) {
        _expireTime = time == DateTime::Min() ? std::nullopt : time;
    }
    bool HasExpirationDate() const { return _expireTime.has_value(); }

    static DateTime GetCurrentTime();
    bool IsUpcoming(DateTime at = GetCurrentTime()) const { return InitTime && *InitTime > at; }
    bool IsActive(DateTime at = GetCurrentTime()) const {
        return !IsUpcoming(at) && (!_expireTime || at <= *_expireTime);
    }
    // also what never ends
    bool IsPast(DateTime at = GetCurrentTime()) const { return !_expireTime || at > *_expireTime; }
    bool HasExpired(DateTime at = GetCurrentTime()) const { return _expireTime && at >= *_expireTime; }
    bool IsExpiringSoon() const;  // or over
    // whole ones, below zero afterwards; 0 without an end
    double SecondsBeforeExpiration(DateTime at = GetCurrentTime()) const;
    bool ExpiresAfter(const Ref<TimerModel>& other) const;

    // What a countdown runs to: the beginning, then the end.
    bool IsTimeValid() const { return IsUpcoming() || (IsActive() && _expireTime); }
    DateTime GetTime() const { return (IsUpcoming() ? InitTime : _expireTime).value_or(DateTime()); }

private:
    std::optional<DateTime> _expireTime;
};

class TimerVM final : public ViewModel<TimerModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

private:
    void TimeOut();  // the countdown has come to its end

    ObserverOf<ObservableValue> _observer;
    Observable<DateTime> _time;
    Observable<bool> _isUpcoming, _isComingSoon, _hasExpired;
    Observable<Action<>> _timeOut;
};

}
