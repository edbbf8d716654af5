// What is fixed about this client.
#pragma once
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro::AppConfig {

constexpr const char* version = "1.75.1";
inline ClientVersion CurrentVersion() { return ClientVersion(version); }
constexpr const char* displayResolution = "1";  // which build of archives that have one for each
constexpr int GAME_ENUM = 19;  // this game's number on the platform

// Features that need a newer client than some have. The key ends with "-min-client-version".
struct Support {
    bool IsSupported;
    ClientVersion Minimum;
};
inline Support IsFeatureSupported(const IConfigSettingsService& settings, const Text& configKey, std::string_view defaultMinVersion) {
    if (!configKey.Str().ends_with("-min-client-version")) throw InvalidArgument("configKey should end with -min-client-version");
    auto minimum = settings.GetSetting(configKey, ClientVersion(defaultMinVersion));
    return {CurrentVersion() >= minimum, minimum};
}

}
