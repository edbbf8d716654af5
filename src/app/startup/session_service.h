// Keeps this device's session with the game server open: from the first sign-in on, anew for each player, and after a long
// pause.
#pragma once
#include "app/startup/api/auth_service.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"

namespace Lexaro {

class SessionService : public BaseService {
public:
    bool IsSessionOpen() const { return _isSessionOpen; }

protected:
    void Init() override;

private:
    void Open();
    Routine OpenSession();

    void TrackAppOpened();
    Routine TrackAppOpenedSoon();

    bool _isSessionOpen = false;
    bool _wasPaused = false;
    std::string _address;  // of the server with which it is open
    bool _isAnnounced = false;  // the player's other devices know that he is on this one now
    Connections _connections;
    Service<UserService> _user;
    Service<IAuthService> _auth;
    Service<INetworkRequestService> _requests;
    RoutineHandle _opening, _tracking;
    Routines _routines;
};

}
