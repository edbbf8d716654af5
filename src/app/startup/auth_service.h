#pragma once
#include "app/startup/api/auth_service.h"
#include "platform/services/user_service.h"

namespace Lexaro {

// Whoever was signed in when the program ended still is. Else the server may know this device; else a guest begins here.
class AuthService : public BaseService, public IAuthService, public Tracked {
public:
    AuthStatus Status() const override { return _status; }
    bool HasConnectedToFB() const override;

protected:
    void Init() override;

private:
    void CreateAccount(int run);
    void Finish(int run, const Ref<Error>& error);

    AuthStatus _status = AuthStatus::RESOLVING;
    int _runs = 0;  // answers to an earlier one come too late
    Service<UserService> _user;
    Connection _loggedOut;
};

}
