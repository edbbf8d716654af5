// Links the player's account to an identity at another provider. Each Attach function first tries to sign in
// with the identity. This shows whether the identity belongs to this account, to another one, or to none. It
// is attached only if it belongs to none.
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/errors.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

// What differs between the providers. `noAccountError` is a reference, so the row must outlive the
// request. `attach` runs at most once, and has to pass on or forget the callback it gets.
struct UserService::IdentityLink {
    Ref<UserLoginRequest> signInRequest;  // signs in with the identity
    const ErrorRow& noAccountError;    // the server's error if the identity belongs to no account
    Function<void(ErrorCallback)> attach;
    std::optional<SsoType> savedIdType = {};  // if set, `savedId` is saved in the user's SsoId
    Text savedId = {};
};

// The sign-in can end in four ways. Another account: `userFound` decides. No account: `attach`
// runs. This account: nothing is sent, but the id is saved if the answer has no error. Any other
// error goes to the callback, and nothing is attached.
void UserService::AttachIdentity(IdentityLink link, UserFound userFound, ErrorCallback callback) {
    RequiresUserLoggedIn();
    // Taken out first, because `link` is moved into the handler before the request is queued.
    auto request = link.signInRequest;
    auto onSignInAnswer = [self = Weak(this), link = std::move(link), userFound = std::move(userFound),
                              callback = std::move(callback)](
                              Ref<ResponseOf<UserLoginResponse>> answer) mutable {
        // If account 7 is signed in and the answer has Id 9, this is true. It is false after a
        // failed sign-in, and also if no user is left to compare with when the answer arrives.
        const bool belongsToAnotherAccount =
            answer->IsSuccess && answer->Data && self->User && answer->Data->Id != self->User->Id;
        if (belongsToAnotherAccount) {
            // The player may switch to that account.
            return userFound(answer->Data, [self, answer, callback = std::move(callback)](bool shouldSwitch) {
                // The first answer is kept for this moment, so switching needs no second sign-in.
                // The callback now belongs to this function: it stays silent until `userFound`
                // passes on a decision.
                if (shouldSwitch) {
                    self->HandleUserLoginResponse(answer, callback);
                } else {
                    callback(Errors::General::UserCancelledOperation);
                }
            });
        }
        // Wraps the callback so that the id is saved before the caller hears of the success. After
        // an error, the user's SsoId stays as it was.
        ErrorCallback onAttached = [self, type = link.savedIdType, id = link.savedId,
                                       callback = std::move(callback)](Ref<Error> error) {
            if (!error && type) self->SetLocalUserSsoId(*type, id);
            callback(error);
        };
        // Only this error proves that the identity is free. After a different one, such as a lost
        // connection, its owner is unknown, so attaching would be a guess.
        if (link.noAccountError.Is(answer->Error)) {
            link.attach(std::move(onAttached));
        } else {
            onAttached(answer->Error);
        }
    };
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::SignIn(request), std::move(onSignInAnswer)));
}

// Throws on an empty token while the link is still being put together, so no request is queued.
static Ref<UserLoginRequest> MakeSignInRequest(SsoType type, const Text& token) {
    if (token.Empty()) throw InvalidArgument("No token of the provider");
    auto request = Make<UserLoginRequest>();
    request->SsoType = type;
    request->SsoToken = token;
    return request;
}

// For requests whose success needs no change to the user here. The rest of the answer is dropped.
static ResponseCallback PassErrorTo(UserService::ErrorCallback callback) {
    return [callback = std::move(callback)](Ref<Response> answer) { callback(answer->Error); };
}

// Attaches nothing: Update sets the e-mail address of the player's account. This function is for switching to
// the account that has the address already.
void UserService::AttachEmail(
    const Text& email, const Text& password, UserFound userFound, ErrorCallback callback) {
    if (email.Empty() || password.Empty()) throw InvalidArgument("An e-mail address and a password");
    auto signInRequest = Make<UserLoginRequest>();
    signInRequest->Email = email;
    signInRequest->Password = password;
    // InvalidLogin stands for "no account" here, and `refuse` hands the same error back. So the
    // caller gets the answer of an ordinary failed sign-in.
    auto refuse = [](ErrorCallback callback) { callback(Errors::Sessions::InvalidLogin); };
    AttachIdentity(
        {signInRequest, Errors::Sessions::InvalidLogin, refuse}, std::move(userFound), std::move(callback));
}

// If the identity belongs to no account, the caller hears only through `noAccount`. In the other
// cases `callback` reports as usual, for example when the player declines to switch. No id is
// saved in SsoId, as the link names no type.
void UserService::AttachGooglePlay(
    const Text& googleAccessToken, UserFound userFound, Function<void()> noAccount, ErrorCallback callback) {
    // `noAccount` attaches the identity, so `callback` is no longer needed.
    auto attach = [noAccount = std::move(noAccount)](ErrorCallback callback) {
        callback.Forget();
        noAccount();
    };
    AttachIdentity({MakeSignInRequest(SsoType::GooglePlayGame, googleAccessToken),
                       Errors::Sessions::SsoTokenHasNoAccount, std::move(attach)},
        std::move(userFound), std::move(callback));
}

void UserService::AttachFacebookAccessToken(
    const Text& facebookAccessToken, UserFound userFound, ErrorCallback callback) {
    // Attaching takes two requests, one after the other: Update gives the token to the account,
    // then Open runs with the same token. An error of Update ends the chain, so Open isn't called.
    // Otherwise the error of Open is the result.
    auto attach = [self = Weak(this), facebookAccessToken](ErrorCallback callback) {
        auto update = Make<UserUpdateRequest>();
        update->FacebookAccessToken = facebookAccessToken;
        update->FacebookTimelineEnabled = false;
        self->Update(update,
            [self, facebookAccessToken, callback = std::move(callback)](const Ref<Error>& error) mutable {
                if (error) return callback(error);
                self->Open(self->_pushToken, facebookAccessToken,
                    [callback = std::move(callback)](auto, Ref<Error> error) { callback(error); });
            });
    };
    AttachIdentity({MakeSignInRequest(SsoType::Facebook, facebookAccessToken),
                       Errors::Sessions::SsoTokenHasNoAccount, std::move(attach)},
        std::move(userFound), std::move(callback));
}

void UserService::AttachGameCenter(
    Ref<GameCenterAuthRequest> request, UserFound userFound, ErrorCallback callback) {
    auto signInRequest = Make<UserLoginRequest>();
    signInRequest->GameCenterAuthRequest = request;
    // Signing in uses the whole request, but attaching sends only the player's id and name.
    auto attach = [self = Weak(this), request](ErrorCallback callback) {
        auto update = Make<GameCenterUpdateRequest>();
        update->PlayerId = request->PlayerId;
        update->PlayerName = request->PlayerName;
        self->_network->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(Api::AttachGameCenter(update),
                [self, request, callback = std::move(callback)](Ref<Response> answer) {
                    if (answer->IsSuccess) {
                        // Set before the callback runs. That callback then saves the same id in
                        // SsoId, so the caller finds both in place.
                        self->User->GameCenterUserId = request->PlayerId;
                        self->UserInfoUpdated();
                    }
                    callback(answer->Error);
                }));
    };
    AttachIdentity({signInRequest, Errors::Sessions::GameCenterPlayerIdHasNoAccount, std::move(attach),
                       SsoType::GameCenter, request->PlayerId},
        std::move(userFound), std::move(callback));
}

// The credential plays three parts: all of it signs in, its IdentityToken attaches the identity,
// and its UserIdentifier is what SsoId keeps after a success.
void UserService::AttachSignInWithAppleCredential(Ref<AuthorizationAppleIdCredential> credential,
    const Text& email, UserFound userFound, ErrorCallback callback) {
    auto signInRequest = Make<UserLoginRequest>();
    signInRequest->Email = email;
    signInRequest->SsoType = SsoType::SignInWithApple;
    signInRequest->AuthorizationAppleIdCredential = credential;
    auto attach = [self = Weak(this), credential](ErrorCallback callback) {
        auto update = Make<SignInWithAppleUpdateRequest>();
        update->UserToken = credential->IdentityToken;
        self->_network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            Api::AttachSignInWithApple(update), PassErrorTo(std::move(callback))));
    };
    AttachIdentity({signInRequest, Errors::Sessions::SignInWithAppleUserIdentifierHasNoAccount,
                       std::move(attach), SsoType::SignInWithApple, credential->UserIdentifier},
        std::move(userFound), std::move(callback));
}

// Sends the link directly, without trying to sign in first. So `userFound` has no part in it, and
// a conflict can only show up as the error of this answer. SsoId isn't changed.
void UserService::Update(Ref<GooglePlayGamesRequest> request, ErrorCallback callback) {
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::AttachGamesService(std::move(request)), PassErrorTo(std::move(callback))));
}

void UserService::LogoutFromSso(SsoType type, ErrorCallback callback) {
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::SignOutOfIdentity(EnumName(type)),
            [self = Weak(this), type, callback = std::move(callback)](Ref<Response> answer) {
                // The local id goes only after the server has agreed, so a failed request leaves
                // both sides linked. The user may have signed out in the meantime, and is saved
                // only if Remove reports a change.
                if (answer->IsSuccess && self->User && self->User->SsoId.Remove(type)) self->SaveUser();
                callback(answer->Error);
            }));
}

// Does nothing without a user, since the answer that leads here can arrive after a logout.
void UserService::SetLocalUserSsoId(SsoType type, const Text& id) {
    if (!User) return;
    User->SsoId.Set(type, id);
    SaveUser();
}

}
