// Replaces the service that signs the player in. A guest is signed in at once, and no server is needed.
//
//   CommonServiceFactory::Register<IAuthService, AuthMockService>();
#pragma once
#include "app/startup/api/auth_service.h"
#include "platform/foundation/api/records/users.h"

namespace Lexaro {

// Keeps no session. Each sign-in method ignores its input and goes through Succeed, which calls
// back before the method returns, so callers must be ready for the answer during their own call.
class AuthMockService final : public BaseService, public IAuthService {
public:
    // Only Status() reads this. Sign-ins still succeed and IsLoggedIn() stays true.
    bool ForceErrorAuthStatus = false;
    Ref<DeviceUserDto> User = Guest();

    AuthStatus Status() const override {
        return ForceErrorAuthStatus ? AuthStatus::ERROR : AuthStatus::COMPLETE;
    }
    bool HasConnectedToFB() const override { return false; }
    bool IsLoggedIn() const { return true; }

    void CreateAccount(Answer<bool> callback) const { Succeed("CreateAccount - successfully", callback); }
    void AutoLogin(Answer<bool> callback) const { Succeed("AutoLogin - successfully", callback); }
    void LoginWithEmail(const Text& /*email*/, const Text& /*password*/, Answer<bool> callback) const {
        Succeed("LoginWithEmail()", callback);
    }
    void StartSession() const { Log().Info("StartSession- successfully"); }
    // The one request that is answered with false, in line with HasConnectedToFB().
    void AttachFacebook(const Text& /*accessToken*/, Answer<bool> callback) const {
        Log().Info("ConnectAccountToFacebook()");
        callback(false);
    }
    void HandleApplicationPause(bool isPaused) const {
        Log().WithDimension("is_paused", isPaused).Info("HandleApplicationPause");
    }

private:
    // Reports that the service is ready while it is still being initialised, as there is nothing
    // to wait for.
    void Init() override { OnInitCallback(); }
    void Succeed(const char* what, const Answer<bool>& callback) const {
        Log().Info(what);
        callback(true);
    }
    // Makes a new record for each service, so a change to one User doesn't reach another service.
    static Ref<DeviceUserDto> Guest() {
        auto guest = Make<DeviceUserDto>();
        guest->DisplayName = "Agent 0";
        // Copies the display name, which therefore has to be set first.
        guest->Name = guest->DisplayName;
        guest->Email = "agent0@example.org";
        guest->IsGuest = true;
        return guest;
    }
};

}
