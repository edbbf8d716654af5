/*
 * Compares configuration documents with the settings that the program declares. Both entry points
 * split their document into single values and give each to CheckBySettings(), which lets the
 * matching settings try it. Their failures become lines of text, so one bad value doesn't hide the
 * next.
 */
#include "sdk/config/config_check.h"

#include "base/json.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/config/remote_config.h"

namespace Corvane {

using Faults = std::vector<std::string>;

// Lets each setting that reads this content check it. If there is none, that is a fault, too.
template <class Setting, class Content>
static void CheckBySettings(const std::vector<const Setting*>& settings, Callee<bool(const Setting&)> canRead,
    const Content& content, const std::string& place, Faults& faults) {
    bool isRead = false;
    for (auto* setting : settings) {
        if (!canRead(*setting)) continue;
        isRead = true;
        // Several settings may read the same value. The loop goes on after a failure, so each of
        // them can add its own fault.
        try {
            setting->CheckValue(content);
        } catch (const Exception& failure) {
            faults.push_back(Concat(place, ": ", failure.what()));
        }
    }
    if (!isRead) faults.push_back(Concat(place, ": no setting is called so"));
}

static void CheckSections(const Value& value, const std::string& path, Faults& faults) {
    // Maps are walked down and anything else is checked: enabled inside heartbeat gets the path
    // heartbeat/enabled. An empty map yields no fault.
    if (value.Is<Value::Map>()) {
        for (auto& [name, inner] : value.As<Value::Map>()) {
            CheckSections(inner, Concat(path, path.empty() ? "" : "/", name), faults);
        }
    } else {
        CheckBySettings<RemoteSettingBase>(
            RemoteSettingBase::All(), [&](auto& setting) { return setting.Path == path; }, value, path,
            faults);
    }
}

Faults FaultsOfConfig(const Value& document) {
    Faults faults;
    CheckSections(document, "", faults);
    return faults;
}

Faults FaultsOfDynamicConfig(const Value& types) {
    Faults faults;
    for (auto& [type, properties] : FromJson<OrderedMap<Text, ConfigType::Properties>>(types, true)) {
        for (auto& property : properties) {
            auto canRead = [&](auto& setting) {
                // A setting with an empty Key accepts each property of its type, whatever the
                // property is called.
                return type == setting.Type && (setting.Key.empty() || property->key == setting.Key);
            };
            CheckBySettings<DynamicSettingBase>(DynamicSettingBase::All(), canRead, property->value,
                Concat(type, '/', property->key), faults);
        }
    }
    return faults;
}

}
