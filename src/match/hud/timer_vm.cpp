/*
 * Counts down to an end date and publishes the time left as text, milliseconds and a fraction.
 * Initialize and AddTime hand the end to SetEnd, which turns it into _remainingTime; OnTick then
 * takes the frame time off that number without reading the device clock again. The second ticker
 * calls OnSecond, which refreshes the slower values and ends the timer at zero.
 */
#include "match/hud/timer_vm.h"

#include "engine/parts.h"
#include "framework/mvvm/client_events.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

using enum TimerVMState;

void TimerVM::Describe(PartFields& f) {
    PART_FIELDS(f, TimerVM, _countdownAlertMinThreshold, _countdownAlertMaxThreshold);
}

void TimerVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, timeRemaining, millisecondsRemaining, _percentageRemaining,
        millisecondsRemainingSteadyUpdate, _percentageRemainingSteadyUpdate, _overtimeFillTrigger,
        _countdownAlertTrigger);
}

// There may be no frames while the application is paused, so the time left is calculated again.
void TimerVM::OnCreated() {
    // Sets only the time left and the flag. The next OnSecond finds zero left and calls
    // TimerEnded, whose handler can already read the flag.
    _applicationPause = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (event.IsPaused || _state != STARTED || !_endDate) return;
        _remainingTime = (*_endDate - Clock::Instance()->DeviceTime()).TotalSeconds();
        ExpiredDuringPause = _remainingTime <= 0;
    });
}

bool TimerVM::Initialize(DateTime endDateUtc, TimeRangeDisplay rangeDisplay, bool autoStart,
    bool lexicalDisplay, bool calculatePercent, int totalTime) {
    _rangeDisplay = rangeDisplay;
    _lexicalDisplay = lexicalDisplay;
    _totalMilliseconds = calculatePercent ? totalTime : 0;
    ExpiredDuringPause = false;
    SetEnd(endDateUtc);
    timeRemaining.Set(FormatTime(RemainingTime(), _rangeDisplay, _lexicalDisplay));
    bool isTimeLeft = RemainingTime() > TimeSpan();
    if (isTimeLeft && autoStart) Begin();
    return isTimeLeft;
}

bool TimerVM::AddTime(DateTime endDateUtc) {
    SetEnd(endDateUtc);
    bool isTimeLeft = RemainingTime() > TimeSpan();
    if (isTimeLeft) Begin();
    return isTimeLeft;
}

void TimerVM::SetEnd(DateTime endDateUtc) {
    if (_endDate == endDateUtc) return;
    // The first end raises nothing, because there is no earlier one to compare it with.
    if (_endDate && endDateUtc > *_endDate) _overtimeFillTrigger.Raise();
    _endDate = endDateUtc;
    _remainingTime = (endDateUtc - Clock::Instance()->DeviceTime()).TotalSeconds();
}

void TimerVM::Begin() {
    _secondTickConnection = Clock::Instance()->SecondTicker.Connect([this] { OnSecond(); });
    _state = STARTED;
}

void TimerVM::Stop() {
    _secondTickConnection.End();
    _state = STOPPED;
}

void TimerVM::Pause() {
    if (_state == STARTED) _state = PAUSED;
}

void TimerVM::UnPause() {
    if (_state != PAUSED) return;
    // The end moves along with the pause: with 30 seconds left it is now 30 seconds away, however
    // long the pause was. The handler in OnCreated relies on this date.
    _endDate = Clock::Instance()->DeviceTime().AddSeconds(_remainingTime);
    _state = STARTED;
}

TimeSpan TimerVM::RemainingTime() const {
    // A rest of 0.9 or of -3 seconds gives zero, the value at which OnSecond ends the timer.
    return _remainingTime < 1 ? TimeSpan() : TimeSpan::FromSeconds(_remainingTime);
}

void TimerVM::OnTick() {
    if (_state != PAUSED) _remainingTime -= Frame::Delta();
    if (_state == STARTED) UpdateSteadyValues();
}

void TimerVM::UpdateSteadyValues() {
    double left = RemainingTime().TotalMilliseconds();
    millisecondsRemainingSteadyUpdate.Set(int64_t(left));
    if (_totalMilliseconds > 0) {
        // With 99 seconds left of a total of 90,000 milliseconds the quotient is 1.1, which is cut
        // to 1.
        _percentageRemainingSteadyUpdate.Set(std::min(float(left / _totalMilliseconds), 1.f));
    }
}

void TimerVM::OnSecond() {
    if (_state != STARTED) return;
    TimeSpan left = RemainingTime();
    UpdateSteadyValues();
    timeRemaining.Set(FormatTime(left, _rangeDisplay, _lexicalDisplay));
    millisecondsRemaining.Set(millisecondsRemainingSteadyUpdate);
    _percentageRemaining.Set(_percentageRemainingSteadyUpdate);
    if (TimerUpdated) TimerUpdated();
    if (left == TimeSpan()) {
        // Stopping first lets a TimerEnded handler start the timer again; a Stop after the call
        // would end that new run.
        Stop();
        if (TimerEnded) TimerEnded();
    } else if (left.TotalSeconds() > _countdownAlertMinThreshold &&
        left.TotalSeconds() < _countdownAlertMaxThreshold) {
        _countdownAlertTrigger.Raise();
    }
}

}
