// The clock of a timed round. It counts by frames, so that it can be held.
//
//   timer.TimerEnded = [this] { EndRound(); };
//   timer.Initialize(endsOn, TimeRangeDisplay::MINUTES, true, false, true, 90'000);
#pragma once
#include "framework/assets/time_format.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

enum class TimerVMState : int32_t { STOPPED = 0, PAUSED = 1, STARTING = 2, STARTED = 3 };
ENUM_NAMES(TimerVMState, STOPPED, PAUSED, STARTING, STARTED)

class TimerVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    // Whether time remains. The same end once more leaves the count as it is. `totalTime` in milliseconds.
    bool Initialize(DateTime endDateUtc, TimeRangeDisplay rangeDisplay, bool autoStart, bool lexicalDisplay,
        bool calculatePercent, int totalTime);
    bool AddTime(DateTime endDateUtc);  // runs on to that end
    void Begin();
    void Stop();
    void Pause();
    void UnPause();

    TimerVMState State() const { return _state; }
    TimeSpan RemainingTime() const;  // less than a second is none
    bool ExpiredDuringPause = false;  // of the application
    Action<> TimerUpdated, TimerEnded;

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    void OnCreated() override;
    void SetEnd(DateTime endDateUtc);
    void OnSecond();
    void ShowSteadily();

    Observable<Text> timeRemaining;  // these once a second
    Observable<int64_t> millisecondsRemaining;
    Observable<float> _percentageRemaining{1};
    Observable<int64_t> millisecondsRemainingSteadyUpdate;  // these in every frame
    Observable<float> _percentageRemainingSteadyUpdate{1};
    ObservableEvent _overtimeFillTrigger;  // the end has moved later
    ObservableEvent _countdownAlertTrigger;  // each second between these two
    float _countdownAlertMinThreshold = 0, _countdownAlertMaxThreshold = 10;

    TimerVMState _state{};
    std::optional<DateTime> _endDate;
    double _remainingTime = 0;  // seconds
    TimeRangeDisplay _rangeDisplay{};
    bool _lexicalDisplay = false;
    int _totalMilliseconds = 0;  // 0: nobody asks for the part that is left
    Connection _seconds, _applicationPause;
};

}
