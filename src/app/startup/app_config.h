// What is fixed about this client.
#pragma once
#include "app/startup/api/records/settings.h"

namespace Lexaro::AppConfig {

constexpr const char* version = "1.75.1";
inline ClientVersion CurrentVersion() {
    return ClientVersion(version);
}
constexpr const char* displayResolution = "1";  // which build of archives that have one for each
constexpr int GAME_ENUM = 19;  // this game's number on the platform

// Features that need a newer client than some have.
struct Support {
    bool IsSupported;
    ClientVersion Minimum;
};
inline Support IsFeatureSupported(const Text& feature, std::string_view defaultMinVersion) {
    const auto minimum = Settings::MinClientVersion.Or(ClientVersion(defaultMinVersion), feature);
    return {CurrentVersion() >= minimum, minimum};
}

}
