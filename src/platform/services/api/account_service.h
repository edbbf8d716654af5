// The player's account, and its links to identities with which the player can sign in on other devices.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {
class NetworkRequest;
}

namespace Lexaro {

class IAccountService : public virtual IBaseService {
public:
    static constexpr int NO_ACCOUNT = 0;

    virtual int UserId() const = 0;
    bool IsComplete() const { return UserId() != NO_ACCOUNT; }
    virtual bool IsNewUser() const = 0;  // true if the player has just signed in for the first time
    virtual bool IsBanned() const = 0;   // true while a popup tells the player about a ban
    virtual bool IsSolvingAccountConflict() const = 0;

    virtual bool IsFacebookConnected() const = 0;
    virtual bool IsMobilePlatformConnected() const = 0;  // the player is signed in to it on this device
    virtual bool IsMobilePlatformAttached() const = 0;   // the server knows the link
    virtual bool IsSignInWithAppleAttached() const = 0;

    // If the identity belongs to another account, the player chooses one of the two. To switch to the other
    // one, the client restarts.
    virtual void ConnectFacebook(Answer<bool> onFinish, Function<void()> onBeforeAttach = nullptr) = 0;
    virtual void DisconnectFacebook() = 0;
    virtual void ConnectMobilePlatform(Answer<bool> callback, bool forceUI) = 0;
    virtual void AssociateUserWithMobilePlatform() = 0;
    virtual void ConnectSignInWithApple(Answer<bool> callback) = 0;

    // Sets the e-mail address and password with which the player can sign in on other devices. If another
    // account has the same address and password, the player may switch to it. The player can withdraw the
    // returned request until it is answered. After that, `shouldContinue` tells whether to go on.
    virtual Ref<NetworkRequest> ConnectEmail(const Text& email, const Text& password,
        Function<bool()> shouldContinue, Answer<Ref<Error>> callback) = 0;
    // Offers to switch to the account with this e-mail address and password. Changes neither account.
    virtual void SignInByEmail(const Text& email, const Text& password, Function<bool()> shouldContinue,
        Answer<Ref<Error>> callback) = 0;

    // Signs in with the code from a recovery link, or with another profile's session, and restarts the
    // client. The request can be withdrawn, too.
    virtual Ref<NetworkRequest> PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) = 0;
    // Copies a link to the clipboard with which the player can sign in to this account.
    virtual void CopyRecoveryLink(Answer<bool> onCopied) = 0;
    // Called before this device switches to another account. Guests have no other way back, so they get the
    // recovery link and have to confirm.
    virtual void ConfirmLeaving(Answer<bool> onDecided) = 0;
    virtual void LogUserOut() = 0;
};

}
