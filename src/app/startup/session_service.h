// Opens a session with the game server for each player who signs in. Opens it again after a long pause, and
// when the server's address has changed.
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

    void OnPlayerReturned();
    Routine HandleReturnWithoutLink();

    bool _isSessionOpen = false;
    bool _wasPaused = false;  // at least once; from then on, each link that is followed counts as a return
    std::string _address;       // the server's address when the session was opened
    bool _isDeviceAnnounced = false;  // whether the player's other devices know that this one is in use
    Service<UserService> _user;
    Service<IAuthService> _auth;
    Service<INetworkRequestService> _requests;
    RoutineHandle _opening, _returnHandling;
    Routines _routines;
};

}
