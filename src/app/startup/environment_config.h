// The server environment that this client uses. Each one has its own preferences and caches on this device.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class Environment : int32_t {
    PREVIEW = 1,
    QA = 2,
    LOCAL_DEV_SERVER = 3,
    STAGE = 5,
    PRODUCTION = 9,
    RAZEVEV_DEV_SERVER = 14,
    CUSTOM_URL = 15,
};
ENUM_NAMES(Environment, PREVIEW, QA, LOCAL_DEV_SERVER, STAGE, PRODUCTION, RAZEVEV_DEV_SERVER, CUSTOM_URL)

class EnvironmentConfig {
public:
    static inline Environment Current = Environment::PRODUCTION;
    static inline Text ApiUrl;  // the address of the game server

    // To be called before preferences and caches are read.
    static void SetEnvironment(Environment environment, const Text& apiUrl);

    static bool IsProduction() { return Current == Environment::PRODUCTION; }
    static bool IsDevelopment() { return !IsProduction(); }
};

}
