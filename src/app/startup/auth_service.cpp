/*
 * Tries three ways to a signed-in player in turn: a login that still holds, the account that
 * matches this device, and a new account. Init gives each attempt a number, and the callbacks hand
 * it on to Finish, which sets the final status and ends the wait. A retry raises the number, so
 * Finish drops a late answer to an older attempt.
 */
#include "app/startup/auth_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/errors.h"
#include "platform/services/api/account_service.h"

namespace Lexaro {

bool AuthService::HasConnectedToFB() const {
    return _user->IsLoggedIn() && PlayerPrefsProxy::GetBool(FacebookActiveKey);
}

void AuthService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>(
        [this](auto&) { _status = AuthStatus::RESOLVING; });
    // If a second Init raises this from 1 to 2, answers that still carry 1 are dropped in the
    // login callback and in Finish.
    int attempt = ++_attempts;
    _status = AuthStatus::RESOLVING;
    if (_user->IsLoggedIn()) return Finish(attempt, nullptr);
    _user->AttemptAutoLogin(
        [self = Weak(this), attempt](const Ref<UserLoginResponse>& user, const Ref<Error>& error) {
            if (!self || attempt != self->_attempts) return;
            // A new account gets the device, and a guest finds the old one only by the device. So after any
            // other error, the player may try again.
            const bool hasNoAccount =
                Errors::Autologin::NoDeviceMatch.Is(error) || Errors::Autologin::Aborted.Is(error);
            if (hasNoAccount) return self->CreateAccount(attempt);
            if (!user || error) return self->Finish(attempt, error);
            self->_status = AuthStatus::FOUND;
            self->_user->AutoLogin(user, [self, attempt](const Ref<Error>& refused) {
                if (self) self->Finish(attempt, refused);
            });
        });
}

void AuthService::CreateAccount(int attempt) {
    // The player may have signed in meanwhile.
    if (_user->IsLoggedIn()) return Finish(attempt, nullptr);
    _user->Create([self = Weak(this), attempt](const Ref<Error>& error) {
        if (!self) return;
        self->Finish(attempt, error);
        if (!error) Service<IAccountService>()->AssociateUserWithMobilePlatform();
    });
}

void AuthService::Finish(int attempt, const Ref<Error>& error) {
    if (attempt != _attempts) return;
    // The absence of an error isn't enough: an answer that leaves nobody logged in ends in ERROR
    // too.
    bool success = !error && _user->IsLoggedIn();
    if (!success) {
        Log()
            .WithDimension("error", error ? error->ToString() : "no answer")
            .Error("Nobody could be signed in");
    }
    _status = success ? AuthStatus::COMPLETE : AuthStatus::ERROR;
    // The start doesn't wait for this connection.
    if (success && HasConnectedToFB()) Service<IAccountService>()->ConnectFacebook(nullptr);
    // Called after a failure as well, so whoever waits must read Status to learn how it went.
    OnInitCallback();
}

}
