#include "metagame/progression/feature_coordinator.h"

#include "education/api/records/settings.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/records/settings.h"
#include "modes/api/records/settings.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

static constexpr struct {
    FeatureName name;
    const Setting<bool>& setting;
    const char *versionName, *defaultClientVersion;
    FeatureLocks lock;
    bool inStreamline;
} features[] = {
    {FeatureName::ADVENTURES, Settings::AdventuresEnabled, "adventures", "0.0.0", FeatureLocks::ADVENTURES, false},
    {FeatureName::SHOWDOWN, Settings::ShowdownFeatureEnabled, "showdown", "0.0.0", FeatureLocks::SHOWDOWN, false},
    {FeatureName::EDUCATION, Settings::EducationFeatureEnabled, "education", "0.0.0", FeatureLocks::EDUCATION, false},
    {FeatureName::EOTT_NEXT_GAME, Settings::EottNextGameButtonFeatureEnabled, "eott-next-game-button", "1.54.0",
     FeatureLocks::EOTT_NEXT_GAME, true},
    {FeatureName::WORD_POWER_METER, Settings::WpmFeatureEnabled, "wpm", "1.63.0", FeatureLocks::WORD_POWER_METER, false},
    {FeatureName::TERMS_OF_SERVICE, Settings::TermsOfServiceFeatureEnabled, "terms-of-service", "0.0.0", FeatureLocks::NONE,
     true},
};

FeatureCoordinator::FeatureCoordinator() {
    for (auto& feature : features) {
        auto& container = _featureContainers[feature.name];
        container.status.AddConfigEnabled(feature.setting, feature.versionName, ClientVersion(feature.defaultClientVersion));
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
