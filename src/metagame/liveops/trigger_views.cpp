/*
 * Two components for screens: one fires a trigger set on the part, and the other shows developers
 * the name of the latest trigger raised as GameTriggerInvokedEvent. The display is switched by
 * console commands through a stored preference and fades out by itself.
 */
#include "metagame/liveops/trigger_views.h"

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

void GameTriggerBinder::Describe(PartFields& f) {
    ObservableBehaviour::Describe(f);
    PART_FIELDS(f, GameTriggerBinder, _trigger);
}

void GameTriggerBinder::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _checkForDynamicContent);
}

void GameTriggerBinder::FireTrigger() {
    // Passes no callback, so the outcome of the check is not reported back to the screen.
    Service<ITriggerService>()->CheckTrigger(
        _trigger, /*callback=*/nullptr, /*allowDynamic=*/false, /*ignoreRules=*/false);
}

void GameTriggerDebug::Describe(PartFields& f) {
    Component::Describe(f);
    PART_FIELDS(f, GameTriggerDebug, _text, _group);
}

void GameTriggerDebug::OnStarted() {
    // Without the console there is no way to switch the display on, so the node is turned off and
    // nothing is registered.
    if (!GameConsole::IsInitialized()) return node->SetActive(false);
    _commands += GameConsole::AddCallback(
        "triggers-show", [] { PlayerPrefsProxy::PutInt(KEY, 1); }, "Displays Game Triggers");
    _commands += GameConsole::AddCallback(
        "triggers-hide",
        [this] {
            PlayerPrefsProxy::PutInt(KEY, 0);
            // Hides a name that is still showing at the next tick, without the fade.
            _secondsLeft = 0;
        },
        "Turns Game Trigger Display Off");
    _commands += DomainEvents::RegisterDomainEventHandler<GameTriggerInvokedEvent>([this](auto& event) {
        if (PlayerPrefsProxy::GetInt(KEY) != 1) return;
        _text->text = event.Trigger;
        _secondsLeft = STAY_SECONDS + FADE_SECONDS;
    });
}

void GameTriggerDebug::OnTick() {
    _secondsLeft = std::max(_secondsLeft - Time::Delta(), 0.f);
    // Full strength until only the fade is left, then a steady drop to 0. With a fade of 2
    // seconds, 3 seconds left give 1 and 1 second left gives 0.5.
    _group->alpha = std::min(_secondsLeft / FADE_SECONDS, 1.f);
}

}
