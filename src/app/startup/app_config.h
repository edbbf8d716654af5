// Constants that identify this client, and the check whether it is new enough for a feature.
#pragma once
#include "app/startup/api/records/settings.h"
#include "engine/device.h"

namespace Lexaro::AppConfig {

constexpr const char* Version = Engine::Device::AppVersion;
inline ClientVersion CurrentVersion() {
    return ClientVersion(Version);
}
constexpr const char* DisplayResolution = "1";  // the variant of archives to load; see AssetVariantService
constexpr int GAME_ENUM = 19;                   // the platform's number for this game

// Whether this client supports a feature, and the lowest version that does.
struct Support {
    bool IsSupported;
    ClientVersion Minimum;
};
// The server's settings can replace the default minimum.
inline Support IsFeatureSupported(const Text& feature, std::string_view defaultMinVersion) {
    const auto minimum = Settings::MinClientVersion.Or(ClientVersion(defaultMinVersion), feature);
    return {CurrentVersion() >= minimum, minimum};
}

}
