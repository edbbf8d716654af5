// The model of a progress meter, and the view model that shows it.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

// Holds the progress, range and state of a meter, and declares the view model that copies them
// into observables. The setters store a value and raise a change, which makes a bound view model
// publish the values again. The fields are public, but writing one directly raises nothing, so a
// meter already on screen wouldn't follow.
enum class MeterState : int32_t { EMPTY = 0, FILLING = 1, STOPPED_FILLING = 2, FILLED = 3 };
ENUM_NAMES(MeterState, EMPTY, FILLING, STOPPED_FILLING, FILLED)

class MeterModel : public ModelBase {
public:
    MeterState State{};
    float MeterProgress, MinimumProgress, MaximumProgress;
    bool IsMeterActive = false;

    MeterModel(float progress, float maxProgress) : MeterModel(progress, 0, maxProgress) {}
    MeterModel(float progress, float minProgress, float maxProgress)
        : MeterProgress(progress), MinimumProgress(minProgress), MaximumProgress(maxProgress) {}

    // The minimum isn't part of this: a progress of 30 in a range of 20 to 40 gives 0.75. A
    // maximum of zero or less gives 0, which avoids dividing by zero. The result isn't clamped, so
    // it exceeds 1 when the progress exceeds the maximum.
    float MeterProgressNormalized() const {
        return MaximumProgress > 0 ? MeterProgress / MaximumProgress : 0;
    }

    // These call RaiseChange.
    void SetProgress(float progress) { SetField(MeterProgress, progress); }
    void SetMinimumProgress(float progress) { SetField(MinimumProgress, progress); }
    void SetMaximumProgress(float progress) { SetField(MaximumProgress, progress); }
    void SetActive(bool active) { SetField(IsMeterActive, active); }
    void SetState(MeterState state) { SetField(State, state); }

private:
    // Raises a change even if the value stays the same. Setting several values through the setters
    // raises one change for each.
    template <class T>
    void SetField(T& field, T to) {
        field = to;
        RaiseChange();
    }
};

// Shows a MeterModel, or a number between 0 and 1.
class MeterVM final : public ViewModel<MeterModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

private:
    void Show(const MeterModel& meter);

    ObserverOf<float, ObservableValue> _meterModel;
    Color _fillColor;
    Observable<MeterState> _meterState;
    Observable<float> _meterProgress, _meterProgressMinusMin, _meterProgressNormalized;
    Observable<float> _meterMinimumProgress, _meterMaximumProgress, _meterMaximumProgressMinusMin;
    Observable<bool> _meterActive;
    Observable<Color> _meterFillColor;
};

}
