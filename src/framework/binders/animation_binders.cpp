// Binders that play clips and call a view model when a clip has ended.
#include "engine/animator.h"
#include "engine/app.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// SAMPLE_END and SAMPLE_START don't play the clip. They put the nodes where it ends or starts.
enum class PlayOptions { PLAY = 0, SAMPLE_END = 1, SAMPLE_START = 2 };
ENUM_NAMES(PlayOptions, PLAY, SAMPLE_END, SAMPLE_START)

// Plays one clip on a player, after an optional delay, and notices when the clip has ended. Without a clip
// it ends in the same frame.
class ClipPlayback {
public:
    void Begin(
        ClipPlayer& player, const Ref<Clip>& clip, float delay, PlayOptions option = PlayOptions::PLAY) {
        _player = &player;
        _clip = clip;
        _delay = delay;
        _state = State::Ending;
        if (!clip) return;
        if (option != PlayOptions::PLAY) {
            return clip->Pose(*player.node, option == PlayOptions::SAMPLE_END ? clip->length : 0);
        }
        _state = State::Waiting;
        if (delay <= 0) Play();
    }
    // Breaks off the clip or the delay, and puts the nodes where the clip would have left them.
    void Finish() {
        const bool wasUnderWay = std::exchange(_state, State::None) != State::None;
        if (!wasUnderWay || !_player || !_clip) return;
        if (_player->CurrentClip() == _clip) _player->Stop();
        _clip->Pose(*_player->node, _clip->length);
    }
    // Must be called once a frame, in OnLateTick. Returns true in the frame in which the clip ends.
    bool Update() {
        if (_state == State::Waiting) {
            _delay -= Time::SmoothDelta();
            if (_delay <= 0) Play();
        } else if (_state == State::Playing && (!_player || _player->CurrentClip() != _clip)) {
            Finish();
            return true;
        }
        if (_state != State::Ending) return false;
        _state = State::None;
        return true;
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

class AnimationStateBinder final : public WithTarget<StateBinderBase, ClipPlayer> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(
            f, AnimationStateBinder, Clip, _delay, _stopWhenChangedState, _onComplete, _onCompleteArgument);
    }

private:
    void OnBind(bool state) override {
        if (!_target || !IsActiveAndEnabled()) return;
        if (state) {
            _playback.Begin(*_target, Clip, _delay);
        } else if (_stopWhenChangedState) {
            _playback.Finish();
        } else {
            // The clip plays on, but _onComplete won't be called.
            _playback = {};
        }
    }
    void OnLateTick() override {
        if (_playback.Update()) _onComplete.Post(_onCompleteArgument);
    }
    Ref<Engine::Clip> Clip;
    float _delay = 0;
    bool _stopWhenChangedState = true;
    ObserverOf<AnyPost> _onComplete;
    int _onCompleteArgument = 0;
    ClipPlayback _playback;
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

class MultipleAnimationStateBinder final
    : public WithTarget<MultipleStatesBinderBase<AnimationConfig>, ClipPlayer> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, MultipleAnimationStateBinder, _onComplete);
    }

private:
    void Bind(int i) override {
        if (!_target || !IsActiveAndEnabled()) return;
        _playback.Finish();
        auto& config = _properties[size_t(i)];
        float delay = config.StartDelaySource.HasObservable() ? config.StartDelaySource.GetValue<float>()
                                                              : config.StartDelay;
        _playback.Begin(*_target, config.Clip, delay, Exposes("Option") ? config.Option : PlayOptions::PLAY);
    }
    void OnLateTick() override {
        if (_playback.Update()) _onComplete.InvokeAction();
    }
    ActionObserver _onComplete;
    ClipPlayback _playback;
};

}

void RegisterAnimationBinders() {
    REGISTER_PARTS(AnimationStateBinder, MultipleAnimationStateBinder);
}

}
