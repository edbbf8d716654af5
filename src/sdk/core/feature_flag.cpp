#include "sdk/core/feature_flag.h"

#include "engine/random.h"

namespace Corvane {

bool FeatureFlag::ShouldEnableFeature(
    Engine::Preferences& store, std::string_view featureName, int reportPercentage, bool forceRefresh) {
    auto key = Concat("Corvane.FeatureFlag.", featureName);
    if (forceRefresh || !store.Has(key)) {
        store.Set(key, Engine::Random::Range(0, 99));
        store.Save();
    }
    return store.GetInt(key) < reportPercentage;
}

}
