// Implements IFeatureCoordinator.
#pragma once
#include "metagame/api/feature_coordinator.h"

namespace Lexaro {

// Keeps the service of each feature together with the status that decides whether it is available.
// Lookups by name go through ContainerOf, which throws if no service has been set for that name. A
// change of status reaches the service through the container's own connection.
class FeatureCoordinator final : public IFeatureCoordinator {
public:
    FeatureCoordinator();

    void SetFeatureService(FeatureName name, Ref<IFeatureService> service, const FeatureGate& gate) override;
    Ref<IFeatureService> GetFeatureService(FeatureName name) override { return ContainerOf(name).service; }
    // The reference holds until SetFeatureService replaces the same feature.
    FeatureEnabledHelper& GetFeatureStatus(FeatureName name) override { return ContainerOf(name).status; }

    void InitializeFeature(FeatureName name) override;
    bool IsInitializedFeature(FeatureName name) override { return ContainerOf(name).isInitialized; }

    bool IsConfigEnabled(FeatureName name) override { return ContainerOf(name).status.IsConfigEnabled(); }
    bool IsEnabled(FeatureName name) override { return ContainerOf(name).status.IsEnabled(); }
    bool IsLocked(FeatureName name) override { return ContainerOf(name).status.FeatureLocked(); }

private:
    // The handler below captures `this`, so a container must keep its address. The map builds it
    // in place and doesn't move it when others are added or erased.
    struct FeatureContainer {
        Ref<IFeatureService> service;
        FeatureEnabledHelper status;
        // Has to be declared after `status`, because members are initialized in the order of their
        // declaration.
        Connection stateConnection =
            status.EnabledStateChanged.Connect([this](bool) { NotifyIfStateChanged(); });
        bool isInitialized = false;
        bool isAvailable = false;  // what the service was told last

        FeatureContainer(Ref<IFeatureService> service, const FeatureGate& gate)
            : service(std::move(service)), status(gate) {}
        void NotifyIfStateChanged();
    };
    FeatureContainer& ContainerOf(FeatureName name);

    std::map<FeatureName, FeatureContainer> _featureContainers;
    Connections _connections;
};

}
