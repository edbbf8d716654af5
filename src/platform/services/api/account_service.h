// The account that this device plays with, and its links to identities by which other devices find it.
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
    virtual bool IsNewUser() const = 0;  // the account was made in this start
    virtual bool IsBanned() const = 0;   // and he is being told so
    virtual bool IsSolvingAccountConflict() const = 0;

    virtual bool IsFacebookConnected() const = 0;
    virtual bool IsMobilePlatformConnected() const = 0;  // on this device
    virtual bool IsMobilePlatformAttached() const = 0;   // as the server knows it
    virtual bool IsSignInWithAppleAttached() const = 0;

    // When the identity belongs to another account the player chooses one; the client starts anew with that.
    virtual void ConnectFacebook(Answer<bool> onFinish, Function<void()> onBeforeAttach = nullptr) = 0;
    virtual void DisconnectFacebook() = 0;
    virtual void ConnectMobilePlatform(Answer<bool> callback, bool forceUI) = 0;
    virtual void AssociateUserWithMobilePlatform() = 0;
    virtual void ConnectSignInWithApple(Answer<bool> callback) = 0;

    // Whoever knows both finds the account on other devices. Those of another account lead to it, if the player wants that.
    // Until the answer has come he may withdraw the request; what would follow it is done only while `isWanted`.
    virtual Ref<NetworkRequest> ConnectEmail(
        const Text& email, const Text& password, Function<bool()> isWanted, Answer<Ref<Error>> callback) = 0;
    // Leads to the account that has both, and changes none.
    virtual void SignInByEmail(
        const Text& email, const Text& password, Function<bool()> isWanted, Answer<Ref<Error>> callback) = 0;

    // With success the client starts anew. He may withdraw this one, too.
    virtual Ref<NetworkRequest> PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) = 0;
    virtual void CopyRecoveryLink(Answer<bool> copied) = 0;  // to this account, into the clipboard
    // Before another account takes this one's place here: who could not find back gets that link, and is asked once more.
    virtual void ConfirmLeaving(Answer<bool> leaves) = 0;
    virtual void LogUserOut() = 0;
};

}
