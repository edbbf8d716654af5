// Facts that one package of the SDK wants all analytics events to carry: the advert package's "sys.ads_sdk_version".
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
