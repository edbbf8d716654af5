// The server's settings, by key. Whoever reads one says its type and what holds without it.
#pragma once
#include "base/json.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/api/enums/network_request_priority.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Harbix {

// Settings have come, perhaps others than before.
struct ConfigSettingsUpdatedEvent : SingletonEvent<ConfigSettingsUpdatedEvent> {};

enum class ServiceState : int32_t { REQUESTING = 0, SUCCESS = 1, ERROR = 2 };
ENUM_NAMES(ServiceState, REQUESTING, SUCCESS, ERROR)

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
    ClientVersion GetSetting(const Text& key, const ClientVersion& otherwise) const;  // also in quotes
    std::vector<Text> GetListSetting(const Text& key) const;                          // "a,,b" has three entries

    virtual ServiceState State() const { return ServiceState::REQUESTING; }
    virtual Text CountryCode() const { return nullptr; }
    virtual std::vector<Text> GetStorefrontMappings() const { return {}; }  // that hold for this player, in place of the usual ones
    // Asks the server, unless there are settings and nobody insists. What was there stays until others come.
    virtual void RefreshSettings(Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) {
        (void)callback, (void)priority, (void)forceRefresh;
    }

protected:
    virtual Text FindSetting(const Text& key) const { return (void)key, nullptr; }

private:
    bool ReadSetting(const Text& key, const ValueType& type, void* to) const;
};

}
