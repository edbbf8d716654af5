// Loads the server's settings (platform/foundation/api/setting.h), and tells when they have been loaded.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

// Raised when settings have been loaded. They may be the same as before.
struct ConfigSettingsUpdatedEvent : SingletonEvent<ConfigSettingsUpdatedEvent> {};

enum class ServiceState : int32_t { REQUESTING = 0, SUCCESS = 1, ERROR = 2 };
ENUM_NAMES(ServiceState, REQUESTING, SUCCESS, ERROR)

class IConfigSettingsService : public virtual IBaseService {
public:
    virtual ServiceState State() const = 0;
    virtual Text CountryCode() const = 0;
    // The names of storefronts that replace the usual ones for this player.
    virtual std::vector<Text> GetStorefrontMappings() const = 0;
    // Asks the server for settings. If there are some already, it does so only with `forceRefresh`.
    // The old settings are used until new ones come.
    virtual void RefreshSettings(Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) = 0;
};

}
