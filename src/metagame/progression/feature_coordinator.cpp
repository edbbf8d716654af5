/*
 * Passes settings updates, the teardown and changes of availability on to the services of the
 * features. A service must be set before its feature is initialized, and until then it hears
 * nothing from here. A teardown puts the features back into that state, so they can be initialized
 * again.
 */
#include "metagame/progression/feature_coordinator.h"

#include "framework/shell/api/teardown_events.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

FeatureCoordinator::FeatureCoordinator() {
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        for (auto& [name, container] : _featureContainers) {
            if (container.isInitialized) container.service->OnConfigSettingsUpdated();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        for (auto& [name, container] : _featureContainers) {
            // Both flags are cleared before the service is called, so a status change during its
            // teardown isn't passed on.
            container.isAvailable = false;
            if (std::exchange(container.isInitialized, false)) container.service->OnTeardown();
        }
    });
}

void FeatureCoordinator::SetFeatureService(
    FeatureName name, Ref<IFeatureService> service, const FeatureGate& gate) {
    // try_emplace does nothing if the name exists, so the old container has to go first.
    _featureContainers.erase(name);
    _featureContainers.try_emplace(name, std::move(service), gate);
}

FeatureCoordinator::FeatureContainer& FeatureCoordinator::ContainerOf(FeatureName name) {
    auto found = _featureContainers.find(name);
    if (found == _featureContainers.end()) {
        throw InvalidArgument(Concat(EnumName(name), " is no coordinated feature"));
    }
    return found->second;
}

void FeatureCoordinator::InitializeFeature(FeatureName name) {
    auto& container = ContainerOf(name);
    // The flag is set before Init, so a nested call returns at once, and NotifyIfStateChanged
    // already lets changes through.
    if (std::exchange(container.isInitialized, true)) return;
    container.service->Init();
    container.status.RefreshAndNotify();
    // Does nothing if the refresh above has already told the service.
    container.NotifyIfStateChanged();
}

void FeatureCoordinator::FeatureContainer::NotifyIfStateChanged() {
    const bool available = status.FeatureEnabled();
    // A feature starts as unavailable, so one that is off from the beginning causes no call.
    if (!isInitialized || isAvailable == available) return;
    isAvailable = available;
    service->EnabledStatusChange(available);
}

}
