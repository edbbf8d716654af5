// Watches how well the server can be reached, and applies the server's settings for the network.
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
    void Simulate(std::optional<NetworkHealthStatus> status);  // for developers; no value ends the simulation

protected:
    void Init() override;

private:
    void RecordOutcome(bool success);
    void UpdateNetworkQuality();

    Ref<::Harbix::NetworkHealthModel> _model = Make<::Harbix::NetworkHealthModel>();
    NetworkHealthStatus _status = NetworkHealthStatus::CONNECTED_HEALTHY;
    std::optional<NetworkHealthStatus> _simulatedStatus;
    bool _hasReachedServer = true;  // whether the last request has reached the server
    std::optional<DateTime> _lastChange;  // the server's time when _hasReachedServer last changed
    Service<NetworkService> _network;
};

// The server's settings for the network. They are kept on the device, so that the next start can use them
// before the server has answered.
class NetworkConfigManager {
public:
    static double SavedTimeoutSeconds();
    static bool IsError503TreatAsOffline();
    static bool IsNetworkRequestBatchingAllowed();

    static void Update(NetworkService& network);
};

}
