/*
 * Turns the end of a touch into a sound and a posted argument. TouchUp calls the virtual Click,
 * which ends in PostWithSound; the exclusive button overrides Click to test a lock first. The lock
 * spreads through a static signal, and each button keeps its own release time.
 */
#include "framework/binders/game_buttons.h"

#include "engine/canvas.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/touch_manager.h"

namespace Harbix {

void PostWithSound(Observer& action, int argument, LexaroButtonAudioType sound) {
    if (!action.HasObservable()) return;
    Lexaro::LexaroAudioConfig::PlayButtonSound(sound);
    // Both branches yield an int, so a bool target is posted 1 or 0; argument 2 arrives as 0.
    const bool takesBool = action.IsValue<Action<bool>>() || action.IsValue<bool>();
    action.Post(takesBool ? argument == 1 : argument);
}

namespace {

class GameButtonBinder : public TouchManager {
public:
    static void Describe(PartFields& f) {
        TouchManager::Describe(f);
        PART_FIELDS(f, GameButtonBinder, _onClickObserver, _argument, _clickAudio);
    }

protected:
    virtual void Click() { PostWithSound(_onClickObserver, _argument, _clickAudio); }

private:
    ObserverOf<AnyPost> _onClickObserver;
    int _argument = 0;
    LexaroButtonAudioType _clickAudio{};
    Connection _clicked = TouchUp.Connect([this](TouchManager&) { Click(); });
};

// Keeps the player from doing something twice by accident: after a click, all buttons of the same
// _exclusiveGroup ignore clicks for _lockTime seconds.
class GameExclusiveButtonTimeLockBinder final : public GameButtonBinder {
public:
    static void Describe(PartFields& f) {
        GameButtonBinder::Describe(f);
        PART_FIELDS(f, GameExclusiveButtonTimeLockBinder, _exclusiveGroup, _lockTime);
    }

private:
    void Click() override {
        // An ignored click returns before the signal, so it doesn't prolong the lock.
        if (Frame::RealNow() < _lockReleaseTime) return;
        // The signal reaches this button too, which locks it before its own action runs.
        LockGroup.Raise(_exclusiveGroup, _lockTime);
        GameButtonBinder::Click();
    }

    static inline Signal<int, float> LockGroup;

    int _exclusiveGroup = 0;
    float _lockTime = 0.5f;
    double _lockReleaseTime = 0;
    Connection _locked = LockGroup.Connect([this](int group, float seconds) {
        if (group == _exclusiveGroup) {
            // The release time never moves back: a lock until 10.5 survives a shorter one that
            // would end at 10.2.
            _lockReleaseTime = std::max(_lockReleaseTime, Frame::RealNow() + seconds);
        }
    });
};

}

void RegisterGameButtons() {
    REGISTER_PARTS(GameButtonBinder, GameExclusiveButtonTimeLockBinder);
}

}
