// For developers: settings that hold in place of the server's.
#pragma once
#include "platform/foundation/api/setting.h"
#include "platform/foundation/log.h"

namespace Lexaro {
using namespace Kindrel;

namespace Settings {
inline const Setting<int> AdsMinLevel{"ads-min-level-override", 5};
inline const Setting<Text> DevicePerformanceLevel{"clientPerformanceLevel"};
}

class ConfigSettingsOverrider {
public:
    struct ConfigOverride {
        Text Key, Value;
        bool OverrideEnabled = true;
        Text PreviousValue = {};
    };
    std::vector<ConfigOverride> Overrides;

    void AddOverride(const Text& key, const Text& value) {  // the first for a key counts
        if (std::ranges::none_of(Overrides, [&](auto& known) { return known.Key == key; })) {
            Overrides.push_back({key, value});
        }
    }
    void EnableAll(bool enabled = true) {
        for (auto& one : Overrides) one.OverrideEnabled = enabled;
    }
    void PostProcessConfigSettings(OrderedMap<Text, Text>& settings) {
        for (auto& one : Overrides) {
            if (!one.OverrideEnabled) continue;
            one.PreviousValue = settings.Get(one.Key);
            settings.Set(one.Key, one.Value);
            Log::Info("Config Settings Override",
                {{"key", one.Key}, {"previous_value", one.PreviousValue}, {"new_value", one.Value}});
        }
    }
};

}
