// Binders that make new observables of others, and some that act on the tree.
#include "base/numbers.h"
#include "engine/animator.h"
#include "engine/random.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// ---- New observables ----

struct InputBoolean {
    Observer Input;
    bool InverseState = false;
    static void Describe(PartFields& f) {
        f.Field("Input", &InputBoolean::Input);
        f.Field("InverseState", &InputBoolean::InverseState);
    }
};

// Keeps _output true while each input, after its own inversion, is true. A change of one input
// makes Combine read all of them again, so the handlers don't need the value they are given.
class AndGateBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { f.Field("_inputs", &AndGateBinder::_inputs); }

private:
    void Fields(ObservableBinder& binder) override { binder.Field("_output", _output); }
    void OnStarted() override {
        // Needed for an empty list of inputs too: no handler would ever run, and this call sets
        // _output to true.
        Combine();
        for (auto& input : _inputs) input.Input.Bind<bool>([this](bool) { Combine(); });
    }
    void Combine() {
        // The comparison turns the input round if InverseState is set: false then counts as true.
        _output.Set(std::ranges::all_of(_inputs, [](auto& input) { return input.Input.template GetValue<bool>() != input.InverseState; }));
    }
    std::vector<InputBoolean> _inputs;
    Observable<bool> _output;
};

// A number from one range brought to another.
class NormalizeBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        f.Field("_input", &NormalizeBinder::_input);
        f.Field("_minValueAt", &NormalizeBinder::_minValueAt);
        f.Field("_maxValueAt", &NormalizeBinder::_maxValueAt);
        f.Field("_minValue", &NormalizeBinder::_minValue);
        f.Field("_maxValue", &NormalizeBinder::_maxValue);
    }

private:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_output", _output);
        binder.Field("_outputChanged", _outputChanged);
        binder.Field("_isAtMin", _isAtMin);
        binder.Field("_isAtMax", _isAtMax);
    }
    void OnStarted() override {
        _input.Bind<int>([this](int value) { Take(float(value)); });
        _input.Bind<float>([this](float value) { Take(value); });
    }
    // Finds how far the value lies between _minValueAt and _maxValueAt and takes the same share
    // between _minValue and _maxValue. With 0 to 200 brought to 0 to 1, 50 gives 0.25. The first
    // range may also fall: from 100 to 0, 75 is a quarter of the way.
    void Take(float value) {
        float span = _maxValueAt - _minValueAt;
        // Values outside the range stay at its ends. If both ends are the same, dividing isn't
        // possible, and the part jumps from 0 to 1 at that number.
        float part = span != 0 ? std::clamp((value - _minValueAt) / span, 0.f, 1.f) : value >= _maxValueAt;
        float output = Lerp(_minValue, _maxValue, part);
        // While the input moves beyond an end, the output stays and no event is raised. The output
        // is set first, so listeners of the event read the new number.
        if (output != _output) {
            _output.Set(output);
            _outputChanged.Raise();
        }
        constexpr float tolerance = 0.001f;
        float way = span < 0 ? -1 : 1;  // a range may fall
        // Both flags look at the input, not at the clamped output, and the tolerance is in the
        // input's units. In a range from 100 to 0, an input of 120 gives 20 × −1 = −20 and so is
        // at the minimum.
        _isAtMin.Set((value - _minValueAt) * way <= tolerance);
        _isAtMax.Set((value - _maxValueAt) * way >= -tolerance);
    }
    Observer _input;
    float _minValueAt = 0, _maxValueAt = 100, _minValue = 0, _maxValue = 100;
    Observable<float> _output;
    ObservableEvent _outputChanged;
    Observable<bool> _isAtMin, _isAtMax;
};

struct MultiState {
    int _activeState = 0;
    static void Describe(PartFields& f) { f.Field("_activeState", &MultiState::_activeState); }
};

// Whether a value is one of several.
class StateCombinerBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        f.Field("_dataSource", &StateCombinerBinder::_dataSource);
        f.Field("_multiStates", &StateCombinerBinder::_multiStates);
    }

private:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_state", _state);
        binder.Field("_trigger", _trigger);
    }
    void OnStarted() override {
        auto take = [this](int state) {
            _state.Set(std::ranges::find(_multiStates, state, &MultiState::_activeState) != _multiStates.end());
            // With 1 and 2 in the list, going from 1 to 2 leaves _state at true but raises the
            // event again; 3 sets it to false and raises nothing.
            if (_state) _trigger.Raise();  // also from one of them to another
        };
        _dataSource.Bind<int>(take);
        _dataSource.BindEnum(take);
    }
    Observer _dataSource;
    std::vector<MultiState> _multiStates;
    Observable<bool> _state;
    ObservableEvent _trigger;
};

// ---- The tree ----

// Switches its target on and never off; or the other way round.
class SwitchActiveStateBinder final : public Aimed<StateBinderBase, Node> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
        f.Field("_activate", &SwitchActiveStateBinder::_activate);
    }

private:
    void OnBind(bool state) override {
        // With _activate, true switches the target on and false is ignored; without it, false
        // switches the target off and true is ignored.
        if (_target && state == _activate) _target->SetActive(state);
    }
    bool _activate = true;
};

class SwitchParentBinder final : public Aimed<StateBinderBase, Node> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
        f.Field("_defaultParent", &SwitchParentBinder::_defaultParent);
        f.Field("_otherParent", &SwitchParentBinder::_otherParent);
        f.Field("_worldPositionStays", &SwitchParentBinder::_worldPositionStays);
        f.Field("_setDefaultSiblingIndex", &SwitchParentBinder::_setDefaultSiblingIndex);
        f.Field("_defaultSiblingIndex", &SwitchParentBinder::_defaultSiblingIndex);
        f.Field("_setOtherSiblingIndex", &SwitchParentBinder::_setOtherSiblingIndex);
        f.Field("_otherSiblingIndex", &SwitchParentBinder::_otherSiblingIndex);
    }

private:
    // Fills in the places that weren't set from where the target is now. They have to be noted
    // before the first move, or the way back would be lost.
    void OnStart() override {
        if (!_target) return;
        if (!_defaultParent) _defaultParent = _target->Parent();
        for (int* index : {&_defaultSiblingIndex, &_otherSiblingIndex}) {
            if (*index < 0) *index = _target->SiblingIndex();
        }
    }
    void OnBind(bool state) override {
        if (!_target) return;
        // Without another parent, true is treated like false, and the default parent is used.
        bool other = state && _otherParent;
        auto* parent = other ? _otherParent.Get() : _defaultParent.Get();
        // The parent comes first, because the index counts among the children of the parent that
        // the target has by then. The index is set even if the parent stays the same.
        if (parent != _target->Parent()) _target->SetParent(parent, _worldPositionStays);
        if (other ? _setOtherSiblingIndex : _setDefaultSiblingIndex) _target->SetSiblingIndex(other ? _otherSiblingIndex : _defaultSiblingIndex);
    }
    Weak<Node> _defaultParent, _otherParent;  // none: where it is at the start; no other
    bool _worldPositionStays = true;
    bool _setDefaultSiblingIndex = true, _setOtherSiblingIndex = false;
    int _defaultSiblingIndex = -1, _otherSiblingIndex = -1;  // −1: as at the start
};

// Gives an animator a number by chance, at the start and whenever a clip asks for one.
class RandomNumberGenerator final : public Aimed<Component, Animator> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "Object_Animator");
        f.Field("Random_Min", &RandomNumberGenerator::Random_Min);
        f.Field("Random_Max", &RandomNumberGenerator::Random_Max);
        f.Field("Generate_Interval", &RandomNumberGenerator::Generate_Interval);
        f.Field("Parameter_Name", &RandomNumberGenerator::Parameter_Name);
        f.Field("Different_Number_Each_Time", &RandomNumberGenerator::Different_Number_Each_Time);
        f.Method("Start_Number_Generation", &RandomNumberGenerator::Start_Number_Generation);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        Draw();
    }
    // Each call leads to one draw after the delay; to go on drawing, the clip has to call again.
    void Start_Number_Generation() { After(Generate_Interval, [this] { Draw(); }); }
    void Draw() {
        int among = Random_Max - Random_Min + 1;
        int number = Random::Range(Random_Min, Random_Max + 1);
        // A repeated number is replaced by the next one, and the highest by the lowest. With 1 to
        // 3, a second 2 becomes 3 and a second 3 becomes 1. A range of just one number has to
        // repeat it.
        if (Different_Number_Each_Time && among > 1 && number == _last) number = number == Random_Max ? Random_Min : number + 1;
        _last = number;
        if (_target) _target->SetInt(Parameter_Name, number);
    }
    int Random_Min = 0, Random_Max = 0;
    float Generate_Interval = 0;  // seconds
    Text Parameter_Name;
    bool Different_Number_Each_Time = false;
    int _last = 0;
};

}

void RegisterLogicBinders() {
    Parts::Register<AndGateBinder>("AndGateBinder");
    Parts::Register<NormalizeBinder>("NormalizeBinder");
    Parts::Register<StateCombinerBinder>("StateCombinerBinder");
    Parts::Register<SwitchActiveStateBinder>("SwitchActiveStateBinder");
    Parts::Register<SwitchParentBinder>("SwitchParentBinder");
    Parts::Register<RandomNumberGenerator>("Random_Number_Generator");
}

}
