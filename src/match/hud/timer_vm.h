// The clock of a timed round. It counts frame by frame, so that it can be paused.
//
//   timer.TimerEnded = [this] { EndRound(); };
//   timer.Initialize(endsOn, TimeRangeDisplay::MINUTES, /*autoStart=*/true, /*lexicalDisplay=*/false,
//       /*calculatePercent=*/true, /*totalTime=*/90'000);
#pragma once
#include "framework/assets/time_format.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

enum class TimerVMState : int32_t { STOPPED = 0, PAUSED = 1, STARTING = 2, STARTED = 3 };
ENUM_NAMES(TimerVMState, STOPPED, PAUSED, STARTING, STARTED)

class TimerVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    // Returns whether any time is left. If the end is the same as before, the clock runs on unchanged.
    // `totalTime`: in milliseconds.
    bool Initialize(DateTime endDateUtc, TimeRangeDisplay rangeDisplay, bool autoStart, bool lexicalDisplay,
        bool calculatePercent, int totalTime);
    bool AddTime(DateTime endDateUtc);  // moves the end and lets the clock run on
    void Begin();
    void Stop();
    void Pause();
    void UnPause();

    TimerVMState State() const { return _state; }
    TimeSpan RemainingTime() const;  // zero when less than a second is left
    bool ExpiredDuringPause = false;  // the time ran out while the application was paused
    Action<> TimerUpdated, TimerEnded;

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    void OnCreated() override;
    void SetEnd(DateTime endDateUtc);
    void OnSecond();
    void UpdateSteadyValues();

    // Updated once a second
    Observable<Text> timeRemaining;
    Observable<int64_t> millisecondsRemaining;
    Observable<float> _percentageRemaining{1};
    // Updated in every frame
    Observable<int64_t> millisecondsRemainingSteadyUpdate;
    Observable<float> _percentageRemainingSteadyUpdate{1};

    ObservableEvent _overtimeFillTrigger;  // the end has moved to a later time
    // Raised every second while the time left lies between these limits, in seconds.
    ObservableEvent _countdownAlertTrigger;
    float _countdownAlertMinThreshold = 0, _countdownAlertMaxThreshold = 10;

    TimerVMState _state{};
    std::optional<DateTime> _endDate;
    double _remainingTime = 0;  // seconds
    TimeRangeDisplay _rangeDisplay{};
    bool _lexicalDisplay = false;
    int _totalMilliseconds = 0;  // 0: the percentage isn't shown
    Connection _secondTickConnection, _applicationPause;
};

}
