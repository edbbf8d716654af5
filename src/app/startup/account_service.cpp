#include "app/startup/account_service.h"

#include "app/startup/api/auth_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/network/api/records/banned_event.h"
#include "sdk/care/api/error_reporter.h"
#include "sdk/core/api/core_api.h"
#include "sdk/core/service_factory.h"
#include "social/api/contacts.h"

namespace Lexaro {

using Services = CommonServiceFactory;

static void Restart(const Text& reason) { Services::GetService<ITeardownService>()->Teardown(reason, true); }
static void Report(const Text& name, const Text& value) { Services::GetService<Corvane::IErrorReporterApi>()->SetCustomData("user", name, value); }
static void Report(const Text& name, bool flag) { Report(name, Text(flag ? "True" : "False")); }

void AccountService::Init() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>([this](auto& e) {
        _isNewUser = e.IsNewUser;
        ReportUser();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { _isNewUser = false; });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>([](auto& e) { Report("Level", Concat(e.Model->Level)); });
    _connections += DomainEvents::RegisterDomainEventHandler<LevelUpEvent>([](auto& e) { Report("Level", Concat(e.CurrentLevel)); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserSwitchDomainEvent>([this](auto& e) {
        _user->HandleUserLoginResponse(Response::Success<UserLoginResponse>(e.UserLoginResponse), [](const Ref<Error>& error) {
            if (!error) Restart("UserSwitchDomainEvent");
        });
    });
    _connections += DomainEvents::RegisterDomainEventHandler<BannedEvent>([this](auto& e) {
        if (std::exchange(_banDetected, true)) return;
        _popups->ShowBan(e.BannedUntilUtc, [self = Weak(this)] {
            if (self) self->_banDetected = false;
        });
    });
    AddCommands();
    ReportUser();
}

// Reports of errors never carry his e-mail address.
void AccountService::ReportUser() {
    if (!_user->IsLoggedIn()) return;
    Corvane::CorvaneServiceFactory::GetService<Corvane::ICoreApi>()->SetProfileUserId(Concat(UserId()));
    Report("Name", _user->User->Name);
    Report("DisplayName", _user->User->DisplayName);
    Report("IsGuest", _user->User->IsGuest);
    Report("IsNewUser", _isNewUser);
    Report("IsFirstDeviceStartup", !PlayerPrefsProxy::HasKey(Concat("startup-block-config-settings", UserId())));
}

void AccountService::PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) {
    _user->RecoverAccount(secret, [callback = std::move(callback)](const Ref<Error>& error) {
        if (error) Log::Warn("PostAccountRecovery returned error", {{"error_message", error->Message}});
        callback(error);
        if (!error) Restart("Account recovered");
    });
}

// ---- Another identity ----

void AccountService::ConnectFacebook(Answer<bool> onFinish) {
    auto facebook = Services::GetService<IFacebookService>();
    if (facebook->IsConnected() && !facebook->AccessToken().Empty()) return AttachFacebook(std::move(onFinish));
    facebook->Login([self = Weak(this), onFinish = std::move(onFinish)](bool success) mutable {
        if (!self) return;
        if (!success) {
            self->Log().Error("Failed to login to Facebook");
            return onFinish(false);
        }
        PlayerPrefsProxy::PutBool(IAuthService::FacebookActiveKey, true);
        self->AttachFacebook(std::move(onFinish));
    });
}

void AccountService::AttachFacebook(Answer<bool> onFinish) {
    auto found = [self = Weak(this)](Ref<UserLoginResponse> other, Answer<bool> shouldSwitch) {
        if (self) self->CheckAccountSwitch(*other, std::move(shouldSwitch));
    };
    auto done = [self = Weak(this), before = UserId(), onFinish = std::move(onFinish)](const Ref<Error>& error) {
        if (!self) return;
        if (error) self->Log().Warn(error->Message);
        onFinish(!error);
        if (error) return;
        if (self->UserId() == before) FacebookAttachedEvent::Raise();
        else Restart("Account switched after account conflict");
    };
    _user->AttachFacebookAccessToken(Services::GetService<IFacebookService>()->AccessToken(), found, std::move(done));
}

void AccountService::CheckAccountSwitch(const UserLoginResponse& other, Answer<bool> shouldSwitch) {
    if (other.Id == UserId()) return shouldSwitch(true);
    auto profiles = Services::GetService<ILexaroProfileService>();
    profiles->GetProfile(other.Id, [self = Weak(this), own = profiles->Self(), shouldSwitch = std::move(shouldSwitch)](const auto& conflict) mutable {
        if (!self) return;
        if (!conflict.Data) {
            self->Log().Error("An error occured attaching your Facebook Account to you Kindrel Profile. Please try again later.");
            return shouldSwitch(false);
        }
        FacebookConflictEvent::Raise();
        self->_isSolvingAccountConflict = true;
        self->_popups->ShowConflict(own, conflict.Data, [self, shouldSwitch = std::move(shouldSwitch)](bool switched) {
            if (self) self->_isSolvingAccountConflict = false;
            if (!switched) Services::GetService<IFacebookService>()->Logout();
            shouldSwitch(switched);
        });
    });
}

void AccountService::DisconnectFacebook() {
    Services::GetService<IFacebookService>()->Logout();
    if (_user->IsLoggedIn()) _user->LogoutFromSso(SsoType::Facebook, nullptr);
}

void AccountService::AddCommands() {
    auto say = [](const char* command, const Text& message) { Log::Warn("Console_Output", {{"command", command}, {"message", message}}); };
    _connections += GameConsole::AddCallback("Account-display-user-info", [this, say] {
        auto& user = _user->User;
        say("Account-display-user-info",
            user ? Concat("UserId  : ", user->Id, "\nIsGuest : ", user->IsGuest ? "True" : "False", "\nName    : ", user->Name) : "User is not logged in!");
    }, "Who is signed in");
    _connections += GameConsole::AddCallback("Account-facebook-login", [this, say] {
        ConnectFacebook([say](bool success) { say("Account-facebook-login", success ? "User logged into Facebook Successfully" : "Error logging into Facebook"); });
    }, "Links this account");
    _connections += GameConsole::AddCallback("Account-facebook-logout", [this] { DisconnectFacebook(); }, "Ends the link");
}

}
