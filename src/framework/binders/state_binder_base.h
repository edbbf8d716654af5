// The bases of binders: components that follow one observable of a view model and change what a player sees. They bind
// when they start, and go on following while they are inactive. So a binder may switch its own node off and on again, but
// one whose node begins inactive never starts.
#pragma once
#include "engine/parts.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

// Two states. A number or an enumeration is on while it is `_activeState`, a flag counts as 1 or 0, an event is on each
// time it is raised.
//
//   "ActiveStateBinder": {"_dataSource": ["..:PageItemVM", "_isSelected"], "_activeState": 1}
//   "ActiveStateBinder": {"_dataSource": ["/:GameCardVM", "_state"], "_activeState": "YOUR_TURN"}
class StateBinderBase : public Component {
public:
    static void Describe(PartFields& f);

protected:
    virtual void OnStart() {}  // before the first OnBind
    virtual void OnBind(bool state) = 0;  // at once, and at every change
    void OnStarted() override;
    bool HasSource() const { return _dataSource.HasObservable(); }

private:
    void CheckState() const { _dataSource.StateOf(_activeState); }

    ObserverOf<bool, int, AnyEnum, ObservableEvent> _dataSource;
    Value _activeState = 0;  // a flag is on while it is false, unless the file says 1
    bool inverseState = false;
};

// One of several options. Each of `_states` is a value with the option at the same place; with its flag in `_skips` set,
// it has none of its own and shares the one before.
template <class Option = void>
class MultipleStatesBinderBase;

template <>
class MultipleStatesBinderBase<void> : public Component {
public:
    static void Describe(PartFields& f);

protected:
    virtual void Bind(int i) = 0;  // the option at i
    virtual void UnBind() {}  // no option fits
    void OnStarted() override;

    bool Exposes(std::string_view property) const {
        return std::ranges::find(exposedProperties, property, &Text::View) != exposedProperties.end();
    }
    void CheckOptions(const PartType& option, size_t count) const;

    std::vector<Value> _states;
    std::vector<bool> _skips;

private:
    void Listener(int value);
    void CheckStates() const { _dataSource.StatesOf(_states); }

    StateObserver _dataSource;
    std::vector<int> _values;  // of the states
    bool _hasDefault = false;  // the last option is for all other values
    std::vector<Text> exposedProperties;
};

// Options that are records. Of their fields, those apply whose names stand in `exposedProperties`.
//
//   "MultipleImageStatesBinder": {
//       "_dataSource": ["/:ShopVM", "_offer"], "_states": ["NONE", "SALE"], "exposedProperties": ["Color"],
//       "_properties": [{"Color": "stone"}, {"Color": "gold"}]}
template <class Option>
class MultipleStatesBinderBase : public MultipleStatesBinderBase<> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase<>::Describe(f);
        PART_FIELDS(f, MultipleStatesBinderBase, _properties);
        f.Check(&MultipleStatesBinderBase::Check);
    }

protected:
    std::vector<Option> _properties;

private:
    void Check() const { CheckOptions(PartType::Of<Option>(), _properties.size()); }
};

}
