// The game's buttons: touch managers that call a view model with a number, and sound.
#include "engine/canvas.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/touch_manager.h"

namespace Harbix {

namespace {

using Lexaro::LexaroButtonAudioType;

void Trigger(Observer& action, int argument, LexaroButtonAudioType sound) {
    if (!action.HasObservable()) return;
    Lexaro::LexaroAudioConfig::PlayButtonSound(sound);
    action.Post(action.IsValue<Action<bool>>() || action.IsValue<bool>() ? argument == 1 : argument);
}

class GameButtonBinder : public TouchManager {
public:
    static void Describe(PartFields& f) {
        TouchManager::Describe(f);
        PART_FIELDS(f, GameButtonBinder, _onClickObserver, _argument, _clickAudio);
    }

protected:
    virtual void Click() { Trigger(_onClickObserver, _argument, _clickAudio); }

private:
    ObserverOf<AnyPost> _onClickObserver;
    int _argument = 0;
    LexaroButtonAudioType _clickAudio{};
    Connection _clicked = TouchUp.Connect([this](TouchManager&) { Click(); });
};

// Against doing a thing twice: after a click, all buttons of its group are deaf for a moment.
class GameExclusiveButtonTimeLockBinder final : public GameButtonBinder {
public:
    static void Describe(PartFields& f) {
        GameButtonBinder::Describe(f);
        PART_FIELDS(f, GameExclusiveButtonTimeLockBinder, _exclusiveGroup, _lockTime);
    }

private:
    void Click() override {
        if (Frame::RealNow() < _lockReleaseTime) return;
        LockGroup.Raise(_exclusiveGroup, _lockTime);
        GameButtonBinder::Click();
    }

    static inline Signal<int, float> LockGroup;

    int _exclusiveGroup = 0;
    float _lockTime = 0.5f;
    double _lockReleaseTime = 0;
    Connection _locked = LockGroup.Connect([this](int group, float seconds) {
        if (group == _exclusiveGroup) _lockReleaseTime = std::max(_lockReleaseTime, Frame::RealNow() + seconds);
    });
};

// Tells a click from a quick drag and the release after it.
class DraggableButtonBinder final : public TouchManager {
public:
    static void Describe(PartFields& f) {
        TouchManager::Describe(f);
        PART_FIELDS(f, DraggableButtonBinder, _onClickObserver, _onClickArgument, _clickAudio, _onDragObserver,
            _onDragArgument, _dragAudio, _onReleaseObserver, _onReleaseArgument, _releaseAudio);
    }

private:
    void OnCreated() override {
        _connections += TouchDown.Connect([this](TouchManager&) { _isMoving = false; });
        _connections += TouchMove.Connect([this](TouchManager&) {
            if (deltaMovementPosition.Length() <= 20) return;
            _isMoving = true;
            Trigger(_onDragObserver, _onDragArgument, _dragAudio);
        });
        _connections += TouchUp.Connect([this](TouchManager&) {
            if (_isMoving) Trigger(_onReleaseObserver, _onReleaseArgument, _releaseAudio);
            else Trigger(_onClickObserver, _onClickArgument, _clickAudio);
        });
    }

    ObserverOf<AnyPost> _onClickObserver, _onDragObserver, _onReleaseObserver;
    int _onClickArgument = 0, _onDragArgument = 0, _onReleaseArgument = 0;
    LexaroButtonAudioType _clickAudio{}, _dragAudio{}, _releaseAudio{};
    bool _isMoving = false;
    Connections _connections;
};

// ---- Switching them off ----

class EnableCanvasGroupInteractionStateBinder : public StateBinderBase {
protected:
    void OnBind(bool state) override {
        auto& group = node->GetOrAdd<CanvasGroup>();
        group.interactable = state;
        group.blocksRaycasts = state;
    }
};

class EnableGameButtonStateBinder final : public EnableCanvasGroupInteractionStateBinder {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, EnableGameButtonStateBinder, disableCanvasAlphaChange);
    }

private:
    void OnBind(bool state) override {
        auto* touch = node->Get<TouchManager>();
        if (!touch) return;
        EnableCanvasGroupInteractionStateBinder::OnBind(state);
        if (!state) touch->InvalidateTouch();  // or it would stay pressed
        touch->isDisabled = !state;
        if (!disableCanvasAlphaChange) node->Get<CanvasGroup>()->alpha = state ? 1 : 0.5f;
    }

    bool disableCanvasAlphaChange = false;
};

}

void RegisterGameButtons() {
    REGISTER_PARTS(GameButtonBinder, GameExclusiveButtonTimeLockBinder, DraggableButtonBinder,
        EnableCanvasGroupInteractionStateBinder, EnableGameButtonStateBinder);
}

}
