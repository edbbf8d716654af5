#include "app/startup/api/config_settings_service.h"

namespace Harbix {

bool IConfigSettingsService::ReadSetting(const Text& key, const ValueType& type, void* to) const {
    Text setting = GetSetting(key);
    if (setting.Empty()) return false;
    try {
        FromJson(ParseJson(setting), type, to);
        return true;
    } catch (const Exception& e) {
        Log::Error("Unable to parse setting value.", {{"setting_key", key}, {"setting_value", setting}, {"message", e.Message()}});
        return false;
    }
}

}
