#pragma once
#include "app/startup/api/account_service.h"
#include "platform/services/user_service.h"

namespace Lexaro {

class AccountService : public BaseService, public IAccountService, public Tracked {
public:
    int UserId() const override { return _user->User ? _user->User->Id : NO_ACCOUNT; }
    bool IsNewUser() const override { return _isNewUser; }
    bool IsBanned() const override { return _banDetected; }
    bool IsSolvingAccountConflict() const override { return _isSolvingAccountConflict; }

    void ConnectFacebook(Answer<bool> onFinish) override;
    void DisconnectFacebook() override;
    void PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) override;
    void LogUserOut() override { _user->Logout(); }

protected:
    void Init() override;

private:
    void ReportUser();
    void AttachFacebook(Answer<bool> onFinish);
    void CheckAccountSwitch(const UserLoginResponse& other, Answer<bool> shouldSwitch);
    void AddCommands();

    bool _isNewUser = false, _banDetected = false, _isSolvingAccountConflict = false;
    Service<UserService> _user;
    Service<IAccountPopups> _popups;
    Connections _connections;
};

}
