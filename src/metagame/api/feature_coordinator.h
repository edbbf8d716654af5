// The larger features that can come and go at run time. Each has a service, which is told when the feature
// becomes available and when it no longer is. A folder registers the service in its Feature:
//
//   RegisterFeatureService<IWordPowerMeterService, WordPowerMeterService>(FeatureName::WORD_POWER_METER,
//       {.IsOn = Settings::WpmFeatureEnabled, .Name = "wpm", .Lock = FeatureLocks::WORD_POWER_METER});
//   .start = {{StartStage::LATE, Initialize<FeatureName::WORD_POWER_METER>}}
#pragma once
#include "base/answer.h"
#include "base/enum_names.h"
#include "metagame/api/feature_enabled_helper.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

enum class FeatureName : int32_t {
    ADVENTURES,
    GAUNTLET,
    SHOWDOWN,
    EDUCATION,
    EOTT_NEXT_GAME,
    WORD_POWER_METER,
    TERMS_OF_SERVICE
};
ENUM_NAMES(FeatureName, ADVENTURES, GAUNTLET, SHOWDOWN, EDUCATION, EOTT_NEXT_GAME, WORD_POWER_METER,
    TERMS_OF_SERVICE)

struct FeatureAvailabilityStatusChangedEvent {
    FeatureLocks FeatureId{};
    bool Enabled = false;
};

class IFeatureService {
public:
    virtual ~IFeatureService() = default;
    virtual void Init() {}  // called before all others, and again after each teardown
    virtual void OnConfigSettingsUpdated() {}
    virtual void OnTeardown() {}
    // Called when the feature becomes available, which means enabled and unlocked, and when it no longer is.
    // At first it isn't available.
    virtual void EnabledStatusChange(bool /*enabled*/) {}
};

// All other methods throw if the feature hasn't been registered with SetFeatureService.
class IFeatureCoordinator {
public:
    virtual ~IFeatureCoordinator() = default;

    virtual void SetFeatureService(FeatureName, Ref<IFeatureService>, const FeatureGate&) = 0;
    virtual Ref<IFeatureService> GetFeatureService(FeatureName) = 0;
    // Lets a feature add its own checks, and set the time when it ends.
    virtual FeatureEnabledHelper& GetFeatureStatus(FeatureName) = 0;

    virtual void InitializeFeature(FeatureName) = 0;
    virtual bool IsInitializedFeature(FeatureName) = 0;

    virtual bool IsConfigEnabled(FeatureName) = 0;  // the server has enabled it for this client version
    virtual bool IsEnabled(FeatureName) = 0;  // also checks the feature's own rules, but not its lock
    virtual bool IsLocked(FeatureName) = 0;  // also true until the locks are known
};

template <class I, class T>
void RegisterFeatureService(FeatureName name, const FeatureGate& gate) {
    auto service = Make<T>();
    CommonServiceFactory::Register<I>(service);
    Service<IFeatureCoordinator>()->SetFeatureService(name, service, gate);
}

template <FeatureName name>
void Initialize(Answer<>) {
    Service<IFeatureCoordinator>()->InitializeFeature(name);
}

}
