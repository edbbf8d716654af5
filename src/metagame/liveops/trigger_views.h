// The parts by which screens fire triggers, and a display of triggers for developers.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Engine {
class CanvasGroup;
class Label;
}

namespace Lexaro {

// Lets a button or another control fire the trigger that its screen file names.
class GameTriggerBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void FireTrigger();

    Text _trigger;
    Observable<Action<>> _checkForDynamicContent{{this, &GameTriggerBinder::FireTrigger}};
};

// Shows the name of each trigger as it fires, for developers. The console commands "triggers-show" and
// "triggers-hide" turn it on and off.
class GameTriggerDebug final : public Component {
public:
    static void Describe(PartFields& f);
    void OnStarted() override;
    void OnTick() override;

private:
    static constexpr const char* KEY = "GAME_TRIGGER_DEBUG";
    static constexpr float STAY_SECONDS = 6, FADE_SECONDS = 3;

    Weak<Label> _text;
    Weak<CanvasGroup> _group;
    float _secondsLeft = 0;
    Connections _commands;
};

}
