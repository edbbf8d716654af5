#include "sdk/core/common_config.h"

#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "sdk/core/logger.h"

namespace Corvane {

RECORD(CommonConfig, BuildType = 1, ApiKey = 2, EventPipelineEnabled = 3);

static Ref<CommonConfig> ReadConfig() {
    auto file = Engine::Device::ContentFolder() / "settings" / "CommonConfig.json";
    try {
        if (auto text = ReadFile(file)) {
            if (auto config = FromJson<CommonConfig>(AsChars(*text), true)) return config;
        }
        QDLogger::LogError(Concat("There's no apiKey setup: ", file.native(), " is missing"));
    } catch (const std::exception& failure) {
        QDLogger::LogError(Concat("There's no apiKey setup: ", file.native(), ": ", failure.what()));
    }
    return Make<CommonConfig>();
}

const CommonConfig& CommonConfig::GetConfig() {
    static const Ref<CommonConfig> config = ReadConfig();
    return *config;
}

}
