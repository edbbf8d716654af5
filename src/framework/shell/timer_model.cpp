/*
 * Computes how far a time span has run and shows it as a countdown. The view model copies the
 * model's answers into its fields on each model update, and again when the countdown to the
 * beginning is over.
 */
#include "framework/shell/timer_model.h"

#include "engine/parts.h"
#include "platform/foundation/clock.h"

namespace Harbix {

DateTime TimerModel::GetCurrentTime() {
    return Clock::Instance()->DeviceTime();
}

double TimerModel::SecondsBeforeExpiration(DateTime at) const {
    return _expireTime ? std::ceil((*_expireTime - at).TotalSeconds()) : 0;
}

bool TimerModel::IsExpiringSoon() const {
    // Without a beginning this is false even if ExpiringSoonTime is set.
    if (!InitTime || !_expireTime) return false;
    double soonSeconds =
        ExpiringSoonTime ? ExpiringSoonTime->TotalSeconds() : (*_expireTime - *InitTime).TotalSeconds() / 10;
    return SecondsBeforeExpiration() <= soonSeconds;
}

bool TimerModel::ExpiresAfter(const Ref<TimerModel>& other) const {
    return other && other->_expireTime && _expireTime && *_expireTime > *other->_expireTime;
}

void TimerVM::Describe(PartFields& f) {
    PART_FIELDS(f, TimerVM, _observer);
}

void TimerVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _time, _isUpcoming, _isComingSoon, _hasExpired, _timeOut);
    ViewModel::Fields(binder);
}

void TimerVM::OnStarted() {
    _timeOut.Set({this, &TimerVM::TimeOut});
    _observer.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void TimerVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // Without a valid countdown, _time keeps its last value.
    if (Model()->IsTimeValid()) _time.Set(Model()->GetTime());
    _isUpcoming.Set(Model()->IsUpcoming(), /*forceSet=*/true);
    _hasExpired.Set(Model()->HasExpired(), /*forceSet=*/true);
    _isComingSoon.Set(Model()->IsExpiringSoon(), /*forceSet=*/true);
}

void TimerVM::TimeOut() {
    // _isUpcoming still holds the answer of the last update, so this refreshes after the countdown
    // to the beginning, not after the one to the end.
    if (_isUpcoming && Model()) OnModelUpdate();
}

}
