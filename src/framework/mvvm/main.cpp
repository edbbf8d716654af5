/*
 * Connects the engine's frames to the client's events. OnTick turns input into back and keystroke
 * events, and raises OnUpdate after them, so its listeners see what the keys have caused. Quit
 * depends on a flag that is read again whenever the config settings are updated. ShutDown is
 * static and needs no living instance.
 */
#include "framework/mvvm/main.h"

#include "app/startup/api/records/settings.h"
#include "engine/dialog.h"
#include "engine/display.h"
#include "engine/parts.h"
#include "engine/pointer.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "sdk/core/service_behaviour.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

namespace {

Weak<Main> instance;
bool moveToBackgroundEnabled = false;

void ReadSettings() {
    moveToBackgroundEnabled = Settings::MoveAppToBackgroundEnabled();
}

}

void Main::Describe(PartFields& f) {
    PART_FIELDS(f, Main, popupsCanvas, tooltipCanvas, ftueCanvas, toastCanvas);
}

Main* Main::Instance() {
    return instance.Get();
}

Signal<>& Main::OnUpdate() {
    // Never freed, so connections that are dropped late in the program's end still find the
    // signal.
    static auto& signal = *new Signal<>;
    return signal;
}
Signal<>& Main::ShuttingDown() {
    static auto& signal = *new Signal<>;
    return signal;
}

void Main::OnCreated() {
    node->SurviveSceneChanges();
    instance = this;
    // The flag is global and would outlast an earlier Main; until settings arrive, Quit really
    // quits.
    moveToBackgroundEnabled = false;
    _settingsChanged = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [](const ConfigSettingsUpdatedEvent&) { ReadSettings(); });
}

void Main::OnTick() {
    const bool isDialogOpen = Dialog::IsOpen();  // the dialog takes all keys
    if (!isDialogOpen && Input::WasBackKeyPressed() && !_navigation->IsBusy() &&
        _triggers->FtueBackEnabled()) {
        BackButtonEvent back;
        PriorityEvents<BackButtonEvent>::Raise(back);
    }
    // IsBusy is asked again because a handler of the back key may just have started a navigation.
    if (!isDialogOpen && !EventSystem::Selected() && !_navigation->IsBusy()) {
        // Works on a copy, so handlers can't disturb the loop if they cause the input's list to
        // change.
        for (auto& keystroke : std::vector(Input::Keystrokes())) {
            KeystrokeEvent typed(keystroke);
            PriorityEvents<KeystrokeEvent>::Raise(typed);
        }
    }
    OnUpdate().RaiseGuarded("Main::OnUpdate");
}

void Main::OnDestroyed() {
    _settingsChanged = {};
    // A newer Main may have registered itself already, and must stay registered.
    if (instance == this) instance = nullptr;
}

void Main::Quit() {
    if (moveToBackgroundEnabled) {
        Display::Minimize();
    } else {
        App::Quit();
    }
}

void Main::ShutDown() {
    ShuttingDown().RaiseGuarded("Shutting down");
    DomainEvents::ShutDown();
    CommonServiceFactory::ShutDownAll();
    Corvane::ServiceBehaviourRegister::UnRegisterAll();
    Corvane::CorvaneServiceFactory::ShutDownAll();
}

}
