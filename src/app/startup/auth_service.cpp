#include "app/startup/auth_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/api/account_service.h"

namespace Lexaro {

bool AuthService::HasConnectedToFB() const {
    return _user->IsLoggedIn() && PlayerPrefsProxy::GetBool(FacebookActiveKey);
}

void AuthService::Init() {
    _loggedOut = DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>(
        [this](auto&) { _status = AuthStatus::RESOLVING; });
    int run = ++_runs;
    _status = AuthStatus::RESOLVING;
    if (_user->IsLoggedIn()) return Finish(run, nullptr);
    _user->AttemptAutoLogin(
        [self = Weak(this), run](const Ref<UserLoginResponse>& user, const Ref<Error>& error) {
            if (!self || run != self->_runs) return;
            if (!user || error) return self->CreateAccount(run);
            self->_status = AuthStatus::FOUND;
            self->_user->AutoLogin(user, [self, run](const Ref<Error>& refused) {
                if (self) self->Finish(run, refused);
            });
        });
}

void AuthService::CreateAccount(int run) {
    // The player may have signed in meanwhile.
    if (_user->IsLoggedIn()) return Finish(run, nullptr);
    _user->Create([self = Weak(this), run](const Ref<Error>& error) {
        if (!self) return;
        self->Finish(run, error);
        if (!error) Service<IAccountService>()->AssociateUserWithMobilePlatform();
    });
}

void AuthService::Finish(int run, const Ref<Error>& error) {
    if (run != _runs) return;
    bool success = !error && _user->IsLoggedIn();
    if (!success) {
        Log()
            .WithDimension("error", error ? error->ToString() : "no answer")
            .Error("Nobody could be signed in");
    }
    _status = success ? AuthStatus::COMPLETE : AuthStatus::ERROR;
    // The start doesn't wait for this connection.
    if (success && HasConnectedToFB()) Service<IAccountService>()->ConnectFacebook(nullptr);
    OnInitCallback();
}

}
