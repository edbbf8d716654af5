// Binders that make new observables of others, and some that act on the tree.
#include "base/numbers.h"
#include "engine/animator.h"
#include "engine/app.h"
#include "engine/random.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// ---- New observables ----

// A number from one range brought to another.
class NormalizeBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, NormalizeBinder, _input, _minValueAt, _maxValueAt, _minValue, _maxValue);
    }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _output, _outputChanged, _isAtMin, _isAtMax);
    }
    void OnStarted() override {
        _input.Bind<int>([this](int value) { Take(float(value)); });
        _input.Bind<float>([this](float value) { Take(value); });
    }
    void Take(float value) {
        float span = _maxValueAt - _minValueAt;
        float part = span != 0 ? std::clamp((value - _minValueAt) / span, 0.f, 1.f) : value >= _maxValueAt;
        float output = Lerp(_minValue, _maxValue, part);
        if (output != _output) {
            _output.Set(output);
            _outputChanged.Raise();
        }
        constexpr float tolerance = 0.001f;
        float way = span < 0 ? -1 : 1;  // a range may fall
        _isAtMin.Set((value - _minValueAt) * way <= tolerance);
        _isAtMax.Set((value - _maxValueAt) * way >= -tolerance);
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

// Whether a value is one of several.
class StateCombinerBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, StateCombinerBinder, _dataSource, _multiStates); }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _state, _trigger); }
    void OnStarted() override {
        auto take = [this](int state) {
            _state.Set(std::ranges::any_of(
                _multiStates, [&](auto& one) { return _dataSource.StateOf(one._activeState) == state; }));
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
        PART_FIELDS(f, SwitchActiveStateBinder, _activate);
    }

private:
    void OnBind(bool state) override {
        if (_target && state == _activate) _target->SetActive(state);
    }
    bool _activate = true;
};

class SwitchParentBinder final : public Aimed<StateBinderBase, Node> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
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
        bool other = state && _otherParent;
        auto* parent = other ? _otherParent.Get() : _defaultParent.Get();
        if (parent != _target->Parent()) _target->SetParent(parent, _worldPositionStays);
        if (other ? _setOtherSiblingIndex : _setDefaultSiblingIndex) {
            _target->SetSiblingIndex(other ? _otherSiblingIndex : _defaultSiblingIndex);
        }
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
        PART_FIELDS(f, RandomNumberGenerator, Random_Min, Random_Max, Generate_Interval, Parameter_Name,
            Different_Number_Each_Time);
        f.Method("Start_Number_Generation", &RandomNumberGenerator::Start_Number_Generation);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        Draw();
    }
    void Start_Number_Generation() {
        After(Generate_Interval, [this] { Draw(); });
    }
    void Draw() {
        int among = Random_Max - Random_Min + 1;
        int number = Random::Range(Random_Min, Random_Max + 1);
        if (Different_Number_Each_Time && among > 1 && number == _last) {
            number = number == Random_Max ? Random_Min : number + 1;
        }
        _last = number;
        if (_target) _target->SetInt(Parameter_Name, number);
    }
    int Random_Min = 0, Random_Max = 0;
    float Generate_Interval = 0;  // seconds
    Text Parameter_Name;
    bool Different_Number_Each_Time = false;
    int _last = 0;
};

// Small movements here and there: every now and then one of the sleeping nodes wakes, and its clip sends it to sleep again.
class RNG_Manager final : public Component {
public:
    static inline std::vector<Weak<Animator>> Nodes;

    static void Describe(PartFields& f) {
        PART_FIELDS(f, RNG_Manager, Random_Min, Random_Max, Parameter_Name, Update_Interval);
    }

private:
    void OnTick() override {
        if ((_waited += Time::Delta()) < Update_Interval) return;
        _waited = 0;
        std::erase_if(Nodes, [](auto& animator) { return !animator; });
        const auto asleep =
            std::ranges::find_if(Nodes, [](auto& animator) { return !animator->node->ActiveSelf(); });
        if (asleep == Nodes.end()) return;
        (*asleep)->node->SetActive(true);
        (*asleep)->SetInt(Parameter_Name, Random::Range(Random_Min, Random_Max + 1));
    }
    int Random_Min = 0, Random_Max = 0;
    Text Parameter_Name;
    float Update_Interval = 1, _waited = 0;  // seconds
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
