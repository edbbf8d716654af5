// Binders that play clips and steer animators, and tell when these have ended.
#include "engine/animator.h"
#include "engine/app.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// ---- Clips ----

enum class PlayOptions { PLAY = 0, SAMPLE_END = 1, SAMPLE_START = 2 };  // SAMPLE: only shows how it ends or starts
ENUM_NAMES(PlayOptions, PLAY, SAMPLE_END, SAMPLE_START)

// One clip's turn on a player, perhaps after a wait. Without a clip it has ended as soon as it begins.
class ClipTurn {
public:
    void Begin(ClipPlayer& player, const Ref<Clip>& clip, float delay, PlayOptions option = PlayOptions::PLAY) {
        _player = &player, _clip = clip, _delay = delay, _state = State::Ending;
        if (!clip) return;
        if (option != PlayOptions::PLAY) return clip->Pose(*player.node, option == PlayOptions::SAMPLE_END ? clip->length : 0);
        _state = State::Waiting;
        if (delay <= 0) Play();
    }
    // Breaks it off; the nodes are left as at its end.
    void Finish() {
        bool under = std::exchange(_state, State::None) != State::None;
        if (!under || !_player || !_clip) return;
        if (_player->Playing() == _clip) _player->Stop();
        _clip->Pose(*_player->node, _clip->length);
    }
    // To be asked late in each frame: whether it has ended in this one.
    bool Ended() {
        if (_state == State::Waiting && (_delay -= Time::SmoothDelta()) <= 0) {
            Play();
        } else if (_state == State::Playing && (!_player || _player->Playing() != _clip)) {
            Finish();
            return true;
        }
        return _state == State::Ending && std::exchange(_state, State::None) == State::Ending;
    }

private:
    enum class State { None, Waiting, Playing, Ending };
    void Play() {
        if (_player) _player->Play(_clip);
        _state = State::Playing;
    }
    Weak<ClipPlayer> _player;
    Ref<Clip> _clip;
    float _delay = 0;
    State _state = State::None;
};

class AnimationStateBinder final : public Aimed<StateBinderBase, ClipPlayer> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
        PART_FIELDS(f, AnimationStateBinder, Clip, _delay, _stopWhenChangedState, _onComplete, _onCompleteArgument);
    }

private:
    void OnBind(bool state) override {
        if (!_target || !IsActiveAndEnabled()) return;
        if (state) _turn.Begin(*_target, Clip, _delay);
        else if (_stopWhenChangedState) _turn.Finish();
        else _turn = {};  // it goes on, but nobody waits for it
    }
    void OnLateTick() override {
        if (_turn.Ended()) _onComplete.Post(_onCompleteArgument);
    }
    Ref<Engine::Clip> Clip;
    float _delay = 0;
    bool _stopWhenChangedState = true;
    ObserverOf<AnyPost> _onComplete;
    int _onCompleteArgument = 0;
    ClipTurn _turn;
};

struct AnimationConfig {
    float StartDelay = 0;
    ObserverOf<float> StartDelaySource;
    Ref<Engine::Clip> Clip;
    PlayOptions Option{};

    static void Describe(PartFields& f) {
        PART_FIELDS(f, AnimationConfig, StartDelay, StartDelaySource, Clip, Option);
    }
};

class MultipleAnimationStateBinder final : public Aimed<MultipleStatesBinderBase<AnimationConfig>, ClipPlayer> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_target");
        PART_FIELDS(f, MultipleAnimationStateBinder, _onComplete);
    }

private:
    void Bind(int i) override {
        if (!_target || !IsActiveAndEnabled()) return;
        _turn.Finish();
        auto& config = _properties[size_t(i)];
        float delay = config.StartDelaySource.HasObservable() ? config.StartDelaySource.GetValue<float>() : config.StartDelay;
        _turn.Begin(*_target, config.Clip, delay, Exposes("Option") ? config.Option : PlayOptions::PLAY);
    }
    void OnLateTick() override {
        if (_turn.Ended()) _onComplete.InvokeAction();
    }
    ActionObserver _onComplete;
    ClipTurn _turn;
};

// ---- Animators ----

// Carries any value into one parameter. Once the clip that this starts has ended, it tells.
class AnimatorBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, AnimatorBinder, _dataSource, _callback, _parameterStateName, _sampleEnd);
    }

private:
    void OnEnabled() override {
        _animator = node->GetFirstInChildren<Animator>(true);
        _dataSource.Bind<int>([this](int value) { Set(&Animator::SetInt, value); });
        _dataSource.Bind<bool>([this](bool value) { Set(&Animator::SetBool, value); });
        _dataSource.BindEnum([this](int value) { Set(&Animator::SetInt, value); });
        _dataSource.Bind([this] { Set(&Animator::SetTrigger); });
    }
    void OnDisabled() override { _dataSource.UnBind(); }

    template <class... A>
    void Set(void (Animator::*set)(Animator::Id, A...), std::type_identity_t<A>... value) {
        if (!_animator || !_animator->IsActiveAndEnabled()) return;
        (*_animator.*set)(_parameterStateName, value...);
        _waiting.Stop();  // only the last value's clip is waited for
        _waiting = Start(WaitForClip());
    }
    Routine WaitForClip() {
        co_await NextFrame();
        co_await NextFrame();
        co_await EndOfFrame();
        auto clips = _animator ? _animator->Clips() : std::vector<Ref<Clip>>();
        if (!clips.empty()) {
            float length = clips[0]->length;
            if (_sampleEnd) _animator->Advance(length);
            co_await RealSeconds(length);
        }
        _callback.InvokeAction();
    }
    ObserverOf<int, bool, AnyEnum, ObservableEvent> _dataSource;
    ActionObserver _callback;
    Text _parameterStateName = "state";
    bool _sampleEnd = false;  // goes to the clip's end at once, and waits all the same
    Weak<Animator> _animator;
    RoutineHandle _waiting;
};

class AnimatorBoolStateBinder final : public Aimed<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorBoolStateBinder, _boolName);
    }

private:
    void OnBind(bool state) override {
        _last = state;
        if (_target) _target->SetBool(_boolName, state);
    }
    void OnEnabled() override {  // the animator has begun anew
        if (_last) OnBind(*_last);
    }
    Text _boolName;
    std::optional<bool> _last;
};

class AnimatorTriggerStateBinder final : public Aimed<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorTriggerStateBinder, _triggerName);
    }

private:
    void OnBind(bool state) override {
        if (state && _target) _target->SetTrigger(_triggerName);
    }
    Text _triggerName;
};

// Sets a number, and sets it back to 0 once the animator has reached the state that says it is done.
class AnimatorStateBinder final : public Aimed<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorStateBinder, _callback, _stateToChange, _allStates, _parameterStateName, _callbackState);
    }

private:
    void OnBind(bool state) override {
        if (!state || !_target || !node->ActiveInHierarchy()) return;
        _target->SetInt(_parameterStateName, _stateToChange);
        _waiting.Stop();
        _waiting = Start(WaitUntilDone());
    }
    Routine WaitUntilDone() {
        auto done = [this] { return !_target || _target->StateHash() == Animator::Hash(_callbackState); };
        do {
            co_await Until(done);
            if (!_target) co_return;
            _target->SetInt(_parameterStateName, 0);
            _callback.InvokeAction();
            if (_allStates) co_await Until([done] { return !done(); });
        } while (_allStates);
    }
    ActionObserver _callback;
    int _stateToChange = 0;
    bool _allStates = false;  // goes on telling, also of later values that others set
    Text _parameterStateName = "state", _callbackState = "COMPLETE";
    RoutineHandle _waiting;
};

}

void RegisterAnimationBinders() {
    REGISTER_PARTS(AnimationStateBinder, MultipleAnimationStateBinder, AnimatorBinder, AnimatorBoolStateBinder,
        AnimatorTriggerStateBinder, AnimatorStateBinder);
}

}
