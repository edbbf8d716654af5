// Binders that derive new observables from others, and some that change nodes.
#include "engine/animator.h"
#include "engine/app.h"
#include "engine/random.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// ---- Derived observables ----

// Maps a number from the range _minValueAt to _maxValueAt to the range _minValue to _maxValue.
class NormalizeBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, NormalizeBinder, _input, _minValueAt, _maxValueAt, _minValue, _maxValue);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _output, _outputChanged, _isAtMin, _isAtMax);
    }
    void OnStarted() override {
        _input.Bind<int>([this](int value) { UpdateOutput(float(value)); });
        _input.Bind<float>([this](float value) { UpdateOutput(value); });
    }
    void UpdateOutput(float value) {
        float inputRange = _maxValueAt - _minValueAt;
        float fraction =
            inputRange != 0 ? std::clamp((value - _minValueAt) / inputRange, 0.f, 1.f) : value >= _maxValueAt;
        float output = Lerp(_minValue, _maxValue, fraction);
        if (output != _output) {
            _output.Set(output);
            _outputChanged.Raise();
        }
        constexpr float tolerance = 0.001f;
        const float direction = inputRange < 0 ? -1 : 1;  // _minValueAt may be the higher end of the range
        _isAtMin.Set((value - _minValueAt) * direction <= tolerance);
        _isAtMax.Set((value - _maxValueAt) * direction >= -tolerance);
    }
    ObserverOf<int, float> _input;
    float _minValueAt = 0, _maxValueAt = 100, _minValue = 0, _maxValue = 100;
    Observable<float> _output;
    ObservableEvent _outputChanged;
    Observable<bool> _isAtMin, _isAtMax;
};

struct MultiState {
    Value _activeState = 0;
    static void Describe(PartFields& f) { PART_FIELDS(f, MultiState, _activeState); }
};

// Offers whether a value is one of several.
class StateCombinerBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, StateCombinerBinder, _dataSource, _multiStates); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _state, _trigger); }
    void OnStarted() override {
        auto applyState = [this](int state) {
            const bool isListed = std::ranges::any_of(_multiStates,
                [&](auto& listed) { return _dataSource.StateOf(listed._activeState) == state; });
            _state.Set(isListed);
            // This is also raised when one listed value follows another.
            if (_state) _trigger.Raise();
        };
        _dataSource.Bind<int>(applyState);
        _dataSource.BindEnum(applyState);
    }
    Observer _dataSource;
    std::vector<MultiState> _multiStates;
    Observable<bool> _state;
    ObservableEvent _trigger;
};

// ---- Changes to nodes ----

// Switches its target on, but never off. If _activate is false, it switches it off, but never on.
class SwitchActiveStateBinder final : public WithTarget<StateBinderBase, Node> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, SwitchActiveStateBinder, _activate);
    }

private:
    void OnBind(bool state) override {
        if (_target && state == _activate) _target->SetActive(state);
    }
    bool _activate = true;
};

// Moves its target from one parent to another and back.
class SwitchParentBinder final : public WithTarget<StateBinderBase, Node> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, SwitchParentBinder, _defaultParent, _otherParent, _worldPositionStays,
            _setDefaultSiblingIndex, _defaultSiblingIndex, _setOtherSiblingIndex, _otherSiblingIndex);
    }

private:
    void OnStart() override {
        if (!_target) return;
        if (!_defaultParent) _defaultParent = _target->Parent();
        for (int* index : {&_defaultSiblingIndex, &_otherSiblingIndex}) {
            if (*index < 0) *index = _target->SiblingIndex();
        }
    }
    void OnBind(bool state) override {
        if (!_target) return;
        const bool usesOtherParent = state && _otherParent;
        auto* parent = usesOtherParent ? _otherParent.Get() : _defaultParent.Get();
        if (parent != _target->Parent()) _target->SetParent(parent, _worldPositionStays);
        const bool setsIndex = usesOtherParent ? _setOtherSiblingIndex : _setDefaultSiblingIndex;
        if (setsIndex) _target->SetSiblingIndex(usesOtherParent ? _otherSiblingIndex : _defaultSiblingIndex);
    }
    Weak<Node> _defaultParent;  // if the file names none, the target's parent at the start
    Weak<Node> _otherParent;    // if the file names none, the target stays where it is
    bool _worldPositionStays = true;
    bool _setDefaultSiblingIndex = true, _setOtherSiblingIndex = false;
    int _defaultSiblingIndex = -1, _otherSiblingIndex = -1;  // −1: the target's index at the start
};

// Sets a parameter of an animator to a random number, at the start and whenever a clip calls
// Start_Number_Generation.
class RandomNumberGenerator final : public WithTarget<Component, Animator> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "Object_Animator");
        PART_FIELDS(f, RandomNumberGenerator, Random_Min, Random_Max, Generate_Interval, Parameter_Name,
            Different_Number_Each_Time);
        f.Method("Start_Number_Generation", &RandomNumberGenerator::Start_Number_Generation);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        SetRandomNumber();
    }
    void Start_Number_Generation() {
        After(Generate_Interval, [this] { SetRandomNumber(); });
    }
    void SetRandomNumber() {
        const int count = Random_Max - Random_Min + 1;
        int number = Random::Range(Random_Min, Random_Max + 1);
        if (Different_Number_Each_Time && count > 1 && number == _lastNumber) {
            number = number == Random_Max ? Random_Min : number + 1;
        }
        _lastNumber = number;
        if (_target) _target->SetInt(Parameter_Name, number);
    }
    int Random_Min = 0, Random_Max = 0;
    float Generate_Interval = 0;  // seconds between the clip's call and the new number
    Text Parameter_Name;
    bool Different_Number_Each_Time = false;
    int _lastNumber = 0;
};

// Plays small animations in a scene. Every Update_Interval seconds it activates one of the inactive RNG_Nodes
// with a random number as its animator's parameter. The node's clip calls Set_Active_State to deactivate the
// node again.
class RNG_Manager final : public Component {
public:
    static inline std::vector<Weak<Animator>> Nodes;

    static void Describe(PartFields& f) {
        PART_FIELDS(f, RNG_Manager, Random_Min, Random_Max, Parameter_Name, Update_Interval);
    }

private:
    void OnTick() override {
        _elapsed += Time::Delta();
        if (_elapsed < Update_Interval) return;
        _elapsed = 0;
        std::erase_if(Nodes, [](auto& animator) { return !animator; });
        const auto inactiveAnimator =
            std::ranges::find_if(Nodes, [](auto& animator) { return !animator->node->ActiveSelf(); });
        if (inactiveAnimator == Nodes.end()) return;
        (*inactiveAnimator)->node->SetActive(true);
        (*inactiveAnimator)->SetInt(Parameter_Name, Random::Range(Random_Min, Random_Max + 1));
    }
    int Random_Min = 0, Random_Max = 0;
    Text Parameter_Name;
    float Update_Interval = 1, _elapsed = 0;  // seconds
};

class RNG_Node final : public Component {
public:
    static void Describe(PartFields& f) { f.Method("Set_Active_State", &RNG_Node::Set_Active_State); }

private:
    void OnStarted() override {
        if (auto* animator = node->Get<Animator>()) {
            RNG_Manager::Nodes.insert(RNG_Manager::Nodes.begin(), animator);
        }
        node->SetActive(false);
    }
    void Set_Active_State(Text state) {
        if (state == "True" || state == "False") node->SetActive(state == "True");
    }
};

}

void RegisterLogicBinders() {
    REGISTER_PARTS(NormalizeBinder, StateCombinerBinder, SwitchActiveStateBinder, SwitchParentBinder,
        RNG_Manager, RNG_Node);
    Parts::Register<RandomNumberGenerator>("Random_Number_Generator");
}

}
