// Has the server's settings (platform/foundation/api/setting.h) come, and tells when there are others.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

// Settings have come, perhaps others than before.
struct ConfigSettingsUpdatedEvent : SingletonEvent<ConfigSettingsUpdatedEvent> {};

enum class ServiceState : int32_t { REQUESTING = 0, SUCCESS = 1, ERROR = 2 };
ENUM_NAMES(ServiceState, REQUESTING, SUCCESS, ERROR)

class IConfigSettingsService : public virtual IBaseService {
public:
    virtual ServiceState State() const = 0;
    virtual Text CountryCode() const = 0;
    // that hold for this player, in place of the usual ones
    virtual std::vector<Text> GetStorefrontMappings() const = 0;
    // Asks the server, unless there are settings and nobody insists. What was there stays until others come.
    virtual void RefreshSettings(Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) = 0;
};

}
