#pragma once
#include "platform/network/api/network_events.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

class NetworkHealthService : public BaseService, public INetworkHealthService {
public:
    Ref<::Harbix::NetworkHealthModel> NetworkHealthModel() const override { return _model; }
    bool IsReachable() const override;
    NetworkHealthStatus Status() const override { return _status; }
    void Simulate(std::optional<NetworkHealthStatus> status);  // for developers; none: as it is

protected:
    void Init() override;

private:
    void NoteOutcome(bool success);
    void UpdateNetworkQuality();

    Ref<::Harbix::NetworkHealthModel> _model = Make<::Harbix::NetworkHealthModel>();
    NetworkHealthStatus _status = NetworkHealthStatus::CONNECTED_HEALTHY;
    std::optional<NetworkHealthStatus> _simulated;
    bool _networkSuccess = true;               // as the last request ended that could tell
    std::optional<DateTime> _lastInterruption;  // server time at which that changed last
    Service<NetworkService> _network;
    Connections _connections;
};

// What the server wants of the network, kept on the device for the next start.
class NetworkConfigManager {
public:
    static double SavedTimeoutSeconds();
    static bool IsError503TreatAsOffline();
    static bool IsNetworkRequestBatchingAllowed();

    static void Update(NetworkService& network);
};

}
