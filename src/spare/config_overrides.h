// Lets developers replace the server's settings.
#pragma once
#include "platform/foundation/api/setting.h"
#include "platform/foundation/log.h"

namespace Lexaro {
using namespace Kindrel;

namespace Settings {
inline const Setting<int> AdsMinLevel{"ads-min-level-override", 5};
inline const Setting<Text> DevicePerformanceLevel{"clientPerformanceLevel"};
}

// Entries are applied in list order. AddOverride keeps their keys distinct, so no entry writes
// over the value of an earlier one.
class ConfigSettingsOverrider {
public:
    struct ConfigOverride {
        Text Key, Value;
        // A disabled entry stays in the list and still occupies its key, so a later AddOverride
        // for that key has no effect.
        bool OverrideEnabled = true;
        Text PreviousValue = {};
    };
    std::vector<ConfigOverride> Overrides;

    // Ignores the new value if there is an override for the key already.
    void AddOverride(const Text& key, const Text& value) {
        if (std::ranges::none_of(Overrides, [&](auto& known) { return known.Key == key; })) {
            Overrides.push_back({key, value});
        }
    }
    void EnableAll(bool enabled = true) {
        for (auto& entry : Overrides) entry.OverrideEnabled = enabled;
    }
    void PostProcessConfigSettings(OrderedMap<Text, Text>& settings) {
        for (auto& entry : Overrides) {
            if (!entry.OverrideEnabled) continue;
            // Has to be read before Set replaces it. Each run records it anew for the enabled
            // entries, while disabled ones keep what they had from an earlier run.
            entry.PreviousValue = settings.Get(entry.Key);
            settings.Set(entry.Key, entry.Value);
            Log::Info("Config Settings Override",
                {{"key", entry.Key}, {"previous_value", entry.PreviousValue}, {"new_value", entry.Value}});
        }
    }
};

}
