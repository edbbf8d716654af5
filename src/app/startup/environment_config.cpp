#include "app/startup/environment_config.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/disk_based_cache.h"

namespace Harbix {

// Stands before the keys of settings and in the names of cached files.
static const char* CacheAffix(Environment environment) {
    switch (environment) {
    case Environment::PRODUCTION: return "";
    case Environment::QA: return "q";
    case Environment::STAGE: return "s";
    case Environment::LOCAL_DEV_SERVER:
    case Environment::RAZEVEV_DEV_SERVER: return "d";
    default: return "p";
    }
}

void EnvironmentConfig::SetEnvironment(Environment environment, const Text& apiUrl) {
    Current = environment;
    ApiUrl = apiUrl;
    PlayerPrefsProxy::seed = CacheAffix(environment);
    CommonServiceFactory::GetService<DiskBasedCache>()->CacheVersionSuffix = CacheAffix(environment);
}

}
