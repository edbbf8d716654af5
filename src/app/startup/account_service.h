// Implements IAccountService: signs the player in, and links the account to other providers.
#pragma once
#include "app/startup/api/identity_providers.h"
#include "framework/mvvm/base_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/user_service.h"
#include "social/api/contacts.h"

namespace Lexaro {

struct LexaroProfileModel;

// Keeps little state of its own: the user, the Facebook session and the platform session live in
// the three services below, and most queries here are passed on to them.
class AccountService : public BaseService, public IAccountService, public Tracked {
public:
    // Without a user this is NO_ACCOUNT, so ids can be compared before and after a request even if
    // nobody was signed in.
    int UserId() const override { return _user->User ? _user->User->Id : NO_ACCOUNT; }
    bool IsNewUser() const override { return _isNewUser; }
    bool IsBanned() const override { return _isBanned; }
    bool IsSolvingAccountConflict() const override { return _isSolvingAccountConflict; }

    bool IsFacebookConnected() const override { return _facebook->IsConnected(); }
    bool IsMobilePlatformConnected() const override { return _platform->IsConnected(); }
    // Attached means that the account lists the identity. Connected, as above, concerns the
    // session on this device, so one can be true without the other.
    bool IsMobilePlatformAttached() const override {
        return IsAttached(SsoType::GameCenter) || IsAttached(SsoType::GooglePlayGame);
    }
    bool IsSignInWithAppleAttached() const override;

    void ConnectFacebook(Answer<bool> onFinish, Function<void()> onBeforeAttach = nullptr) override;
    void DisconnectFacebook() override;
    void ConnectMobilePlatform(Answer<bool> callback, bool forceUI) override;
    void AssociateUserWithMobilePlatform() override;
    void ConnectSignInWithApple(Answer<bool> callback) override;

    // isWanted is asked after an answer has arrived, before the player is taken further towards
    // another account. It should return false once he has given up.
    Ref<NetworkRequest> ConnectEmail(const Text& email, const Text& password, Function<bool()> isWanted,
        Answer<Ref<Error>> callback) override;
    void SignInByEmail(const Text& email, const Text& password, Function<bool()> isWanted,
        Answer<Ref<Error>> callback) override;
    Ref<NetworkRequest> PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) override;
    void CopyRecoveryLink(Answer<bool> onCopied) override;
    // Answers true if the current account may be left. A guest is asked first, so the answer can
    // come much later.
    void ConfirmLeaving(Answer<bool> onDecided) override;
    void LogUserOut() override { _user->Logout(); }

protected:
    void Init() override;

private:
    using Provider = IMobilePlatformService::PlatformType;

    void ReportUser();
    void ApplyPlatformName();
    bool IsAttached(SsoType type) const { return _user->User && _user->User->SsoId.Contains(type); }
    void AttachMobilePlatform(Answer<bool> callback);

    // Callbacks for linking the account to an identity of another provider. MakeConflictHandler asks the
    // player what to do if the identity belongs to another account. MakeAttachedHandler handles the result.
    UserService::UserFound MakeConflictHandler(Provider provider, Function<bool()> isWanted = nullptr);
    // Notes the current user id when it is called, so it must be made before the request starts.
    // Otherwise a switch of accounts would go unnoticed.
    UserService::ErrorCallback MakeAttachedHandler(Provider provider, Answer<bool> callback);
    void ShowAccountConflictPopup(
        Ref<LexaroProfileModel> conflict, Provider provider, Answer<bool> shouldSwitch);

    void AddCommands();

    // The first flag lasts from login to teardown, the second while the ban popup is open, and the
    // third while the player is choosing between two accounts.
    bool _isNewUser = false, _isBanned = false, _isSolvingAccountConflict = false;
    Service<UserService> _user;
    Service<IFacebookService> _facebook;
    Service<IMobilePlatformService> _platform;
};

}
