// The bases of binders: components that follow an observable of a view model and change what the player sees.
// A binder binds to its observable when it starts, and still follows it while its node is inactive. So a
// binder may switch its own node off and on again. But if the node is inactive from the beginning, the binder
// never starts.
#pragma once
#include "engine/parts.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

// For binders with two states. The state is true while a number or an enumeration equals _activeState. A bool
// counts as 1 or 0. An event sets the state to true each time it is raised.
//
//   "ActiveStateBinder": {"_dataSource": ["..:PageItemVM", "_isSelected"], "_activeState": 1}
//   "ActiveStateBinder": {"_dataSource": ["/:GameCardVM", "_state"], "_activeState": "YOUR_TURN"}
class StateBinderBase : public Component {
public:
    static void Describe(PartFields& f);

protected:
    virtual void OnStart() {}  // called before the first OnBind
    virtual void OnBind(bool state) = 0;  // called at the start and at each change
    void OnStarted() override;
    bool HasSource() const { return _dataSource.HasObservable(); }

private:
    void CheckState() const { _dataSource.StateOf(_activeState); }

    ObserverOf<bool, int, AnyEnum, ObservableEvent> _dataSource;
    // With this default, the state is true while a bool is false. Screen files say 1 for the opposite.
    Value _activeState = 0;
    bool inverseState = false;
};

// For binders that choose one of several options. The value at an index of _states chooses the option at the
// same index. If _skips has true there, the value chooses the same option as the value before it.
template <class Option = void>
class MultipleStatesBinderBase;

template <>
class MultipleStatesBinderBase<void> : public Component {
public:
    static void Describe(PartFields& f);

protected:
    virtual void Bind(int i) = 0;  // applies the option at index i
    virtual void UnBind() {}  // called when no option belongs to the value
    void OnStarted() override;

    bool Exposes(std::string_view property) const {
        return std::ranges::find(exposedProperties, property, &Text::View) != exposedProperties.end();
    }
    void CheckOptions(const PartType& option, size_t count) const;

    std::vector<Value> _states;
    std::vector<bool> _skips;

private:
    void Listener(int value);
    // In a template, the source may still be missing. When a screen links it, the states are checked again.
    void CheckStates() const {
        if (_dataSource.HasObservable()) _dataSource.StatesOf(_states);
    }

    StateObserver _dataSource;
    std::vector<int> _values;  // _states as numbers
    bool _hasDefault = false;  // the last option is also for all other values
    std::vector<Text> exposedProperties;
};

// For options that have several fields. Only the fields named in exposedProperties are applied.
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
