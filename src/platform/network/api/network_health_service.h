// Tells whether the network can be used, for features that need it.
//
//   if (!NetworkHealthHelper::IsInternetReachable()) return;
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

enum class NetworkHealthStatus : int32_t {
    CONNECTED_HEALTHY = 0,
    CONNECTED_UNHEALTHY = 1,  // the server can't be reached, or could not a moment ago
    DISCONNECTED = 2,         // the device has no network
};
ENUM_NAMES(NetworkHealthStatus, CONNECTED_HEALTHY, CONNECTED_UNHEALTHY, DISCONNECTED)

struct NetworkHealthEvent : SingletonEvent<NetworkHealthEvent> {
    NetworkHealthStatus Status = NetworkHealthStatus::CONNECTED_HEALTHY;
    bool IsReachable() const { return Status != NetworkHealthStatus::DISCONNECTED; }
};

struct NetworkHealthModel : ModelBase {
    bool IsReachable = false;
    void SetIsReachable(bool value) {
        const bool wasReachable = std::exchange(IsReachable, value);
        if (wasReachable != value) RaiseChange();
    }
};

class INetworkHealthService : public virtual IBaseService {
public:
    virtual Ref<::Harbix::NetworkHealthModel> NetworkHealthModel() const = 0;
    virtual bool IsReachable() const = 0;  // whether the device has a network
    virtual NetworkHealthStatus Status() const = 0;
    bool IsHealthy() const { return Status() == NetworkHealthStatus::CONNECTED_HEALTHY; }
};

namespace NetworkHealthHelper {
inline bool IsInternetReachable() {
    return Service<INetworkHealthService>()->IsReachable();
}
inline bool IsInternetHealthy() {
    return Service<INetworkHealthService>()->IsHealthy();
}
// Whether the server answers. The other functions can't tell that: a device may have a network without the
// server, and a connection counts as healthy only after some seconds.
bool IsServerReachable();
void ShowNetworkTimeoutPopup();
inline bool CheckInternetReachableWithNetworkTimeoutPopup() {
    if (IsInternetReachable()) return true;
    ShowNetworkTimeoutPopup();
    return false;
}
}

}
