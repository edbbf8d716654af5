// The time span in which something is active: an event, a quest or an invitation. Times are in UTC and are
// compared with the device's clock.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

class TimerModel : public ModelBase {
public:
    std::optional<DateTime> InitTime;          // null: it has always been active
    std::optional<TimeSpan> ExpiringSoonTime;  // before the end; null: a tenth of the whole time

    TimerModel() = default;
    explicit TimerModel(std::optional<DateTime> expireTime) { SetExpireTime(expireTime); }
    TimerModel(std::optional<DateTime> initTime, std::optional<DateTime> expireTime) : InitTime(initTime) {
        SetExpireTime(expireTime);
    }

    // Null if there is no end. The server may send DateTime::Min for this.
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
    // Also true if there is no end.
    bool IsPast(DateTime at = GetCurrentTime()) const { return !_expireTime || at > *_expireTime; }
    bool HasExpired(DateTime at = GetCurrentTime()) const { return _expireTime && at >= *_expireTime; }
    bool IsExpiringSoon() const;  // also true after the end
    // Whole seconds, negative after the end. 0 if there is no end.
    double SecondsBeforeExpiration(DateTime at = GetCurrentTime()) const;
    bool ExpiresAfter(const Ref<TimerModel>& other) const;

    // A countdown runs to the beginning, and after that to the end.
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
    void TimeOut();  // called by the view when the countdown is over

    ObserverOf<ObservableValue> _observer;
    Observable<DateTime> _time;
    Observable<bool> _isUpcoming, _isComingSoon, _hasExpired;
    Observable<Action<>> _timeOut;
};

}
