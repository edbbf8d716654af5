/*
 * Turns the values of an observable into calls of OnBind, or of Bind and UnBind, which derived
 * binders implement. The states from the screen are converted to numbers once at the start, and
 * each later value is compared with those.
 */
#include "framework/binders/state_binder_base.h"

namespace Harbix {

// ---- Two states ----

void StateBinderBase::Describe(PartFields& f) {
    PART_FIELDS(f, StateBinderBase, _dataSource, _activeState, inverseState);
    f.Check(&StateBinderBase::CheckState);
}

void StateBinderBase::OnStarted() {
    OnStart();
    _dataSource.BindState([this, active = _dataSource.StateOf(_activeState)](
                              int value) { OnBind((value == active) != inverseState); });
    _dataSource.Bind([this] { OnBind(!inverseState); });
}

// ---- One of several options ----

void MultipleStatesBinderBase<>::Describe(PartFields& f) {
    PART_FIELDS(f, MultipleStatesBinderBase, _dataSource, _states, _skips, _hasDefault, exposedProperties);
    f.Check(&MultipleStatesBinderBase::CheckStates);
}

void MultipleStatesBinderBase<>::CheckOptions(const PartType& option, size_t count) const {
    if (count < _states.size()) {
        throw FormatError(Concat("_properties has ", count, " options for ", _states.size(), " states"));
    }
    for (auto& name : exposedProperties) {
        if (!option.Field(name)) {
            throw FormatError(Concat("exposedProperties: no option has a \"", name, "\""));
        }
    }
}

void MultipleStatesBinderBase<>::OnStarted() {
    if (!_dataSource.HasObservable()) return;
    // The numbers must be ready before BindState, because Listener compares with them.
    _values = _dataSource.StatesOf(_states);
    _dataSource.BindState([this](int value) { Listener(value); });
}

// The first equal state wins. With states 5, 7, 9 and a skip at the second, 7 chooses option 0 and
// 9 option 2. A skip at the first still gives option 0. Without states nothing is called.
void MultipleStatesBinderBase<>::Listener(int value) {
    if (_values.empty()) return;
    size_t option = 0;
    for (size_t i = 0; i < _values.size(); ++i) {
        if (i >= _skips.size() || !_skips[i]) option = i;
        if (_values[i] == value) return Bind(int(option));
    }
    if (_hasDefault) {
        Bind(int(_values.size()) - 1);
    } else {
        UnBind();
    }
}

}
