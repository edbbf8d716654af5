#include "framework/shell/meter_model.h"

#include "engine/parts.h"

namespace Harbix {

void MeterVM::Describe(PartFields& f) {
    f.Field("_meterModel", &MeterVM::_meterModel);
    f.Field("_fillColor", &MeterVM::_fillColor);
}

void MeterVM::Fields(ObservableBinder& binder) {
    binder.Field("_meterProgress", _meterProgress);
    binder.Field("_meterProgressMinusMin", _meterProgressMinusMin);
    binder.Field("_meterProgressNormalized", _meterProgressNormalized);
    binder.Field("_meterMinimumProgress", _meterMinimumProgress);
    binder.Field("_meterMaximumProgress", _meterMaximumProgress);
    binder.Field("_meterMaximumProgressMinusMin", _meterMaximumProgressMinusMin);
    binder.Field("_meterState", _meterState);
    binder.Field("_meterActive", _meterActive);
    binder.Field("_meterFillColor", _meterFillColor);
    ViewModel::Fields(binder);
}

void MeterVM::OnStarted() {
    _meterFillColor.Set(_fillColor);
    _meterModel.Bind<float>([this](float fraction) {
        MeterModel meter(fraction, 1);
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
    _meterProgressMinusMin.Set(meter.MeterProgress - meter.MinimumProgress);
    _meterMaximumProgressMinusMin.Set(meter.MaximumProgress - meter.MinimumProgress);
}

}
