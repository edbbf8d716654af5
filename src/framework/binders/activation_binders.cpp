// Binders that switch nodes and components on and off.
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "framework/binders/targets_binder.h"

namespace Harbix {

namespace {

// Activates the target while the number is at least _activeState; with lessThanState, while it is smaller.
class ActiveGreaterOrEqualStateBinder final : public WithTarget<Component, Node> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, ActiveGreaterOrEqualStateBinder, _dataSource, _activeState, lessThanState);
        f.Check(&ActiveGreaterOrEqualStateBinder::CheckState);
    }

private:
    void CheckState() const { _dataSource.StateOf(_activeState); }
    void OnStarted() override {
        WithTarget::OnStarted();
        auto bind = [this, minState = _dataSource.StateOf(_activeState)](int state) {
            if (_target) _target->SetActive((state >= minState) != lessThanState);
        };
        _dataSource.Bind<int>(bind);
        _dataSource.BindEnum(bind);
    }
    Observer _dataSource;
    Value _activeState = 0;
    bool lessThanState = false;
};

// Switches all its nodes and components on while the value is one of the states, and off otherwise.
class ActiveMultiStatesBinder final : public MultipleStatesBinderBase<> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, ActiveMultiStatesBinder, Objects, Components);
    }

private:
    void Bind(int) override { SwitchAll(true); }
    void UnBind() override { SwitchAll(false); }
    void SwitchAll(bool on) {
        for (auto& node : Objects) {
            if (node) Switch(*node, on);
        }
        for (auto& part : Components) {
            if (part) Switch(*part, on);
        }
    }
    std::vector<Weak<Node>> Objects;
    std::vector<Weak<Component>> Components;
};

// One input of an AndGateBinder. With InverseState it must be false instead of true.
struct InputBoolean {
    ObserverOf<bool> Input;
    bool InverseState = false;
    static void Describe(PartFields& f) { PART_FIELDS(f, InputBoolean, Input, InverseState); }
};

// Combines several flags: _output is true while all inputs are as they should be.
class AndGateBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AndGateBinder, _inputs); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _output); }
    void OnStarted() override {
        Combine();
        for (auto& input : _inputs) input.Input.Bind<bool>([this](bool) { Combine(); });
    }
    void Combine() {
        _output.Set(std::ranges::all_of(_inputs,
            [](auto& input) { return input.Input.template GetValue<bool>() != input.InverseState; }));
    }
    std::vector<InputBoolean> _inputs;
    Observable<bool> _output;
};

}

void RegisterActivationBinders() {
    Switches("ActiveStateBinder", "_target", [](Node& node, bool on) { Switch(node, on); });
    Switches("EnableStateBinder", "_target", [](Component& part, bool on) { Switch(part, on); });
    REGISTER_PARTS(ActiveGreaterOrEqualStateBinder, ActiveMultiStatesBinder, AndGateBinder);
    Parts::Register<TargetsBinder<Node>>("MultipleActiveStatesBinder");
}

}
