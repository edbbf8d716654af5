// Properties of this device that the SDK's packages add to those that analytics reports, such as
// "sys.ads_sdk_version" of the package for adverts.
#pragma once
#include "base/ordered_map.h"
#include "sdk/core/logger.h"

namespace Corvane {

class DevicePropertiesStorage {
public:
    void Add(const Text& key, const Text& value) {
        if (_properties.Contains(key)) {
            QDLogger::LogWarning("DevicePropertiesStorage replacing a key value that was already added.");
        }
        _properties.Set(key, value);
    }
    const OrderedMap<Text, Text>& GetAll() const { return _properties; }

private:
    OrderedMap<Text, Text> _properties;
};

}
