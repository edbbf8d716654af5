// Signs the player in during the start. If nobody was signed in when the program ended, the server may know
// the player from this device. If it doesn't, the service creates a guest account.
#pragma once
#include "app/startup/api/auth_service.h"
#include "platform/services/user_service.h"

namespace Lexaro {

class AuthService : public BaseService, public IAuthService, public Tracked {
public:
    AuthStatus Status() const override { return _status; }
    bool HasConnectedToFB() const override;

protected:
    void Init() override;

private:
    void CreateAccount(int attempt);
    void Finish(int attempt, const Ref<Error>& error);

    AuthStatus _status = AuthStatus::RESOLVING;
    int _attempts = 0;  // calls of Init; answers that belong to an earlier call are ignored
    Service<UserService> _user;
};

}
