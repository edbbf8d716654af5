// Tell screens whether the device has a network. NetworkHealthVM has a field, for elements that are shown or
// hidden. ConnectionStatusVM also calls actions when the network is lost and when it comes back.
//
//   "NetworkHealthVM": {},
//   "ActiveStateBinder": {
//     "_dataSource": [".:NetworkHealthVM", "_isReachable"], "_activeState": 0, "_target": "Offline"}
#pragma once
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "platform/network/api/network_health_service.h"

namespace Harbix {

class NetworkHealthVM final : public ViewModel<NetworkHealthModel> {
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

    Observable<bool> _isReachable{true};
};

class ConnectionStatusVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;

    Observable<bool> _isOnline;  // false until the first NetworkHealthEvent
    ObserverOf<Action<>> _onConnected, _onDisconnected;
    Connection _networkConnection;
};

}
