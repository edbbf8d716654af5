#include "framework/binders/state_binder_base.h"

namespace Harbix {

// ---- Two states ----

void StateBinderBase::Describe(PartFields& f) {
    PART_FIELDS(f, StateBinderBase, _dataSource, _activeState, inverseState);
}

void StateBinderBase::OnStarted() {
    OnStart();
    _dataSource.BindState([this](int value) { OnBind((value == _activeState) != inverseState); });
    _dataSource.Bind([this] { OnBind(!inverseState); });
}

// ---- One of several options ----

void MultipleStatesBinderBase<>::Describe(PartFields& f) {
    PART_FIELDS(f, MultipleStatesBinderBase, _dataSource, _states, _skips, _hasDefault, exposedProperties);
}

void MultipleStatesBinderBase<>::CheckOptions(const PartType& option, size_t count) const {
    if (count < _states.size()) throw FormatError(Concat("_properties has ", count, " options for ", _states.size(), " states"));
    for (auto& name : exposedProperties) {
        if (!option.Field(name)) throw FormatError(Concat("exposedProperties: no option has a \"", name, "\""));
    }
}

void MultipleStatesBinderBase<>::OnStarted() {
    _dataSource.BindState([this](int value) { Listener(value); });
}

void MultipleStatesBinderBase<>::Listener(int value) {
    if (_states.empty()) return;
    size_t option = 0;
    for (size_t i = 0; i < _states.size(); ++i) {
        if (i >= _skips.size() || !_skips[i]) option = i;
        if (_states[i] == value) return Bind(int(option));
    }
    if (_hasDefault) Bind(int(_states.size()) - 1);
    else UnBind();
}

}
