#include "sdk/core/common_config.h"

#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "sdk/core/logger.h"

namespace Corvane {

const RecordType CommonConfig::record = RecordType::Of<CommonConfig>("CommonConfig", nullptr, {
    {1, "BuildType", &CommonConfig::BuildType},
    {2, "ApiKey", &CommonConfig::ApiKey},
    {3, "EventPipelineEnabled", &CommonConfig::EventPipelineEnabled},
});

static Ref<CommonConfig> Read() {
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
    static const Ref<CommonConfig> config = Read();
    return *config;
}

}
