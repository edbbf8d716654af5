#include "metagame/progression/feature_coordinator.h"

#include "framework/shell/api/teardown_events.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

static constexpr struct {
    FeatureName name;
    const char *configKey, *clientVersionKey, *defaultClientVersion;
    FeatureLocks lock;
    bool inStreamline;
} features[] = {
    {FeatureName::ADVENTURES, "adventures-enabled", "adventures-min-client-version", "0.0.0", FeatureLocks::ADVENTURES, false},
    {FeatureName::SHOWDOWN, "showdown-feature-enabled", "showdown-min-client-version", "0.0.0", FeatureLocks::SHOWDOWN, false},
    {FeatureName::EDUCATION, "education-feature-enabled", "education-min-client-version", "0.0.0", FeatureLocks::EDUCATION, false},
    {FeatureName::EOTT_NEXT_GAME, "eott-next-game-button-feature-enabled", "eott-next-game-button-min-client-version", "1.54.0",
     FeatureLocks::EOTT_NEXT_GAME, true},
    {FeatureName::WORD_POWER_METER, "wpm-feature-enabled", "wpm-min-client-version", "1.63.0", FeatureLocks::WORD_POWER_METER, false},
    {FeatureName::TERMS_OF_SERVICE, "terms-of-service-feature-enabled", "terms-of-service-min-client-version", "0.0.0", FeatureLocks::NONE,
     true},
};

FeatureCoordinator::FeatureCoordinator() {
    for (auto& feature : features) {
        auto& container = _featureContainers[feature.name];
        container.status.AddConfigEnabled(feature.configKey, feature.clientVersionKey, ClientVersion(feature.defaultClientVersion));
        container.status.AddIsFeatureUnlockCheck(feature.lock);
        if (!feature.inStreamline) container.status.AddIsNotStreamlineGameModeCheck();
        _connections += container.status.EnabledStateChanged.Connect([&container](bool) { container.NotifyIfStateChanged(); });
    }
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        for (auto& [name, container] : _featureContainers) {
            if (container.isInitialized) container.service->OnConfigSettingsUpdated();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        for (auto& [name, container] : _featureContainers) {
            container.isAvailable = false;
            if (std::exchange(container.isInitialized, false)) container.service->OnTeardown();
        }
    });
}

FeatureCoordinator::FeatureContainer& FeatureCoordinator::Of(FeatureName name) {
    auto found = _featureContainers.find(name);
    return found != _featureContainers.end() ? found->second : throw InvalidArgument(Concat(EnumName(name), " is no coordinated feature"));
}

void FeatureCoordinator::InitializeFeature(FeatureName name) {
    auto& container = Of(name);
    if (std::exchange(container.isInitialized, true)) return;
    container.service->Init();
    container.status.RefreshAndNotify();
    container.NotifyIfStateChanged();
}

void FeatureCoordinator::FeatureContainer::NotifyIfStateChanged() {
    const bool available = status.FeatureEnabled();
    if (isInitialized && std::exchange(isAvailable, available) != available) service->EnabledStatusChange(available);
}

}
