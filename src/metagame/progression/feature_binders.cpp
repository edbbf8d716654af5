/*
 * Two parts for screens, which turn the state of a feature into observable values that a button
 * can bind to. One follows the feature's lock and the other compares the configured location of
 * its button with its own. Both work out their value when they start, and again when an event says
 * that the locks or the settings have changed.
 */
#include "metagame/progression/feature_binders.h"

#include "app/lobby/api/enums/lobby.h"
#include "app/lobby/api/records/settings.h"
#include "engine/parts.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

namespace {

// Tells a screen whether a feature is locked. `_requestInformation` explains to the player how to unlock it.
class FeatureLockBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, FeatureLockBinder, _feature, _featureLockObserver); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isLocked, _requestInformation); }
    void OnStarted() override {
        // The screen can hand over another feature at any time, for example when an entry of a
        // list is reused. The lock is then checked again at once, without waiting for an event.
        _featureLockObserver.Bind<FeatureLocks>([this](FeatureLocks feature) {
            _feature = feature;
            UpdateIsLocked();
        });
        _lockConnection =
            DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { UpdateIsLocked(); });
        // The event reports only changes, so the state at the start has to be read here.
        UpdateIsLocked();
    }
    void UpdateIsLocked() {
        // NONE stands for no feature and counts as unlocked, without asking the service.
        _isLocked.Set(
            _feature != FeatureLocks::NONE && Service<ILevelUpService>()->CheckFeatureLocked(_feature));
    }
    void ExplainLock() {
        // Without a trigger there is nothing to show to the player, so the request ends here with
        // a log entry.
        if (ITriggerService::GetTriggerForFeature(_feature).Empty()) {
            return Log::Error("No trigger found", {{"feature", _feature}});
        }
        Service<ITriggerService>()->CheckTrigger(_feature, /*callback=*/nullptr, /*allowDynamic=*/false);
    }

    FeatureLocks _feature{};
    ObserverOf<FeatureLocks> _featureLockObserver;  // if it is bound, its value replaces _feature
    Observable<bool> _isLocked;
    Observable<Action<>> _requestInformation{{this, &FeatureLockBinder::ExplainLock}};
    Connection _lockConnection;
};

// Tells a screen whether the server's settings put the button that leads to a feature at this location.
class FeatureAccessPointBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, FeatureAccessPointBinder, _featureLock, _featureAccessPointLocation);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _result); }
    void OnStarted() override {
        // The settings can change while the screen is open, and the button may then belong
        // somewhere else.
        _settingsConnection = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
            [this](auto&) { UpdateResult(); });
        UpdateResult();
    }
    void UpdateResult() {
        // The setting is looked up by the name of the enum value, so renaming a value of
        // FeatureLocks also changes which setting is read.
        _result.Set(Settings::FeatureAccessPoint(EnumName(_featureLock)) == _featureAccessPointLocation);
    }

    FeatureLocks _featureLock{};
    FeatureAccessPointLocation _featureAccessPointLocation{};
    Observable<bool> _result;
    Connection _settingsConnection;
};

}

void RegisterFeatureBinders() {
    REGISTER_PARTS(FeatureLockBinder, FeatureAccessPointBinder);
}

}
