// The server's settings, by key. Whoever reads one says its type and what holds without it.
#pragma once
#include "base/json.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

// Settings have come, perhaps others than before.
struct ConfigSettingsUpdatedEvent : SingletonEvent<ConfigSettingsUpdatedEvent> {};

class IConfigSettingsService : public virtual IBaseService {
public:
    Text GetSetting(const Text& key) const { return FindSetting(key); }  // as it came; none when it is missing
    // Numbers, flags, records, lists: anything that JSON can say. One that can't be read is logged.
    template <class M>
    M GetSetting(const Text& key, M otherwise) const {
        M value{};
        return ReadSetting(key, valueType<M>, &value) ? value : otherwise;
    }
    Text GetSetting(const Text& key, const char* otherwise) const { return GetSetting(key).OrIfEmpty(otherwise); }

protected:
    virtual Text FindSetting(const Text& key) const { return (void)key, nullptr; }

private:
    bool ReadSetting(const Text& key, const ValueType& type, void* to) const;
};

}
