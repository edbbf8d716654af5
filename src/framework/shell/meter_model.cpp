/*
 * Fills the observables of a meter from either a plain fraction or a bound MeterModel. Both ways
 * end in Show: a fraction is first wrapped in a temporary model that runs from 0 to 1.
 */
#include "framework/shell/meter_model.h"

#include "engine/parts.h"

namespace Harbix {

void MeterVM::Describe(PartFields& f) {
    PART_FIELDS(f, MeterVM, _meterModel, _fillColor);
}

void MeterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _meterProgress, _meterProgressMinusMin, _meterProgressNormalized,
        _meterMinimumProgress, _meterMaximumProgress, _meterMaximumProgressMinusMin, _meterState,
        _meterActive, _meterFillColor);
    ViewModel::Fields(binder);
}

void MeterVM::OnStarted() {
    _meterFillColor.Set(_fillColor);
    _meterModel.Bind<float>([this](float fraction) {
        MeterModel meter(fraction, 1);
        // A new MeterModel is inactive, so without this line a plain number would publish an
        // inactive meter.
        meter.IsMeterActive = true;
        Show(meter);
    });
    _meterModel.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void MeterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _meterState.Set(Model()->State);
    Show(*Model());
}

void MeterVM::Show(const MeterModel& meter) {
    _meterMinimumProgress.Set(meter.MinimumProgress);
    _meterMaximumProgress.Set(meter.MaximumProgress);
    _meterActive.Set(meter.IsMeterActive);
    _meterProgress.Set(meter.MeterProgress);
    _meterProgressNormalized.Set(meter.MeterProgressNormalized());
    // With a range of 20 to 100 and a progress of 50, these two give 30 and 80.
    _meterProgressMinusMin.Set(meter.MeterProgress - meter.MinimumProgress);
    _meterMaximumProgressMinusMin.Set(meter.MaximumProgress - meter.MinimumProgress);
}

}
