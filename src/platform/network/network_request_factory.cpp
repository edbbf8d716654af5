/*
 * Turns typed calls into requests for the server's routes. Each method but CreateNetworkRequest
 * picks an HTTP verb and a path, and passes them on with the callback and, if there is one, the
 * record that forms the body. Nothing is sent here: a request starts its way only when the caller
 * gives it to NetworkService::QueueNetworkRequest.
 */
#include "platform/network/network_request_factory.h"

#include "base/encoding.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

using Config = NetworkRequestConfig;

// For routes whose answer is just a success or an error. Response::record is the type that the
// answer is read as, so the callback gets no typed data.
Ref<NetworkRequest> NetworkRequestFactory::CreateNetworkRequest(NetworkRequestConfig config, ResponseCallback callback) {
    return Make<NetworkRequest>(std::move(config), Response::record, std::move(callback));
}

// Shares its path and answer type with Login. Only the verb tells the two apart, and no record is
// passed here.
Ref<NetworkRequest> NetworkRequestFactory::AutoLogin(ResponseCallbackOf<UserLoginResponse> callback) {
    return CreateNetworkRequest<UserLoginResponse>(Config::Get("me/sessions"), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::Login(Ref<UserLoginRequest> request, ResponseCallbackOf<UserLoginResponse> callback) {
    return CreateNetworkRequest<UserLoginResponse>(Config::Post("me/sessions", request), std::move(callback));
}
// The text of the enum value is the last part of the path, so the route depends on what EnumName
// returns.
Ref<NetworkRequest> NetworkRequestFactory::LogoutFromSso(SsoType type, ResponseCallback callback) {
    return CreateNetworkRequest(Config::Delete("me/logout/" + EnumName(type)), std::move(callback));
}
// The code is escaped because it is a part of the path: a slash or question mark in it would
// otherwise lead to another route.
Ref<NetworkRequest> NetworkRequestFactory::GetRecoveryInfo(const Text& code, ResponseCallbackOf<UserLoginResponse> callback) {
    return CreateNetworkRequest<UserLoginResponse>(Config::Get("account-recovery-info/" + UrlEscape(code)), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::CreateAccount(Ref<UserCreateRequest> request, ResponseCallbackOf<UserLoginResponse> callback) {
    return CreateNetworkRequest<UserLoginResponse>(Config::Post("users", request), std::move(callback));
}
// Alone keeps the request out of batches: QueueNetworkRequest starts it at once instead of
// deferring it to the end of the frame.
Ref<NetworkRequest> NetworkRequestFactory::Open(Ref<OpenRequest> request, ResponseCallbackOf<OpenResponse> callback) {
    return CreateNetworkRequest<OpenResponse>(Config::Post("device/open", request, Config::Alone), std::move(callback));
}

Ref<NetworkRequest> NetworkRequestFactory::Update(Ref<UserUpdateRequest> request, ResponseCallbackOf<UserUpdateResponse> callback) {
    return CreateNetworkRequest<UserUpdateResponse>(Config::Put("me/profile", request), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::Update(Ref<GameCenterUpdateRequest> request, ResponseCallback callback) {
    return CreateNetworkRequest(Config::Post("me/gamecenter", request), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::Update(Ref<GooglePlayGamesRequest> request, ResponseCallback callback) {
    return CreateNetworkRequest(Config::Post("me/googleplaygames", request), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::Update(Ref<SignInWithAppleUpdateRequest> request, ResponseCallback callback) {
    return CreateNetworkRequest(Config::Post("me/signinwithapple", request), std::move(callback));
}

// Sent alone like Open, so it doesn't wait for other requests to fill a batch.
Ref<NetworkRequest> NetworkRequestFactory::AuthorizePusher(Ref<PusherAuthRequest> request, ResponseCallbackOf<PusherAuthResponse> callback) {
    return CreateNetworkRequest<PusherAuthResponse>(Config::Post("pusher/authenticate", request, Config::Alone), std::move(callback));
}
Ref<NetworkRequest> NetworkRequestFactory::AuthorizePusher(Ref<PusherMultiAuthRequest> request, ResponseCallbackOf<PusherMultiAuthResponse> callback) {
    return CreateNetworkRequest<PusherMultiAuthResponse>(Config::Post("pusher/authenticate-multi", request, Config::Alone), std::move(callback));
}

}
