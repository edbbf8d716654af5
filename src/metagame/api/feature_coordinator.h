// The larger features that come and go at run time. Each has a service, which is told when it becomes available or ceases to be:
//
//   RegisterFeatureService<IWordPowerMeterService, WordPowerMeterService>(FeatureName::WORD_POWER_METER,   // in its room's Feature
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
    virtual void Init() {}  // nothing else comes before it, or between a teardown and the next
    virtual void OnConfigSettingsUpdated() {}
    virtual void OnTeardown() {}
    virtual void EnabledStatusChange(bool /*enabled*/) {}  // enabled and unlocked; it begins as neither
};

// Asking about a feature that nobody has entered throws.
class IFeatureCoordinator {
public:
    virtual ~IFeatureCoordinator() = default;

    virtual void SetFeatureService(FeatureName, Ref<IFeatureService>, const FeatureGate&) = 0;
    virtual Ref<IFeatureService> GetFeatureService(FeatureName) = 0;
    // for rules of the feature's own, and the time at which it ends
    virtual FeatureEnabledHelper& GetFeatureStatus(FeatureName) = 0;

    virtual void InitializeFeature(FeatureName) = 0;
    virtual bool IsInitializedFeature(FeatureName) = 0;

    virtual bool IsConfigEnabled(FeatureName) = 0;  // by the server, for this version of the client
    virtual bool IsEnabled(FeatureName) = 0;  // and its rules hold; it may be locked all the same
    virtual bool IsLocked(FeatureName) = 0;  // also while the locks are not known yet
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
