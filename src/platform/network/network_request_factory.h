// Makes requests; whoever asks for one puts it into the queue:
//
//   _network->QueueNetworkRequest(_requests->CreateNetworkRequest(Api::ListChallenges(), [](const auto& answer) { … }));
//
// The callback is called once, on the main thread, never within the call that asks, and never with a null answer.
#pragma once
#include "platform/foundation/api/enums/users.h"
#include "platform/network/network_request.h"

namespace Kindrel {

struct AutoLoginResponse;
struct GameCenterUpdateRequest;
struct GooglePlayGamesRequest;
struct OpenRequest;
struct OpenResponse;
struct PusherAuthRequest;
struct PusherAuthResponse;
struct PusherMultiAuthRequest;
struct PusherMultiAuthResponse;
struct SignInWithAppleUpdateRequest;
struct UserCreateRequest;
struct UserLoginRequest;
struct UserLoginResponse;
struct UserUpdateRequest;
struct UserUpdateResponse;

using ResponseCallback = Function<void(Ref<Response>)>;
template <class M>
using ResponseCallbackOf = Function<void(Ref<ResponseOf<M>>)>;
template <class M>
using CallbackFor = std::type_identity_t<std::conditional_t<std::is_void_v<M>, ResponseCallback, ResponseCallbackOf<M>>>;

class NetworkRequestFactory {
public:
    virtual ~NetworkRequestFactory() = default;

    static Ref<NetworkRequest> CreateNetworkRequest(NetworkRequestConfig config, ResponseCallback callback);
    template <class M>
    static Ref<NetworkRequest> CreateNetworkRequest(NetworkRequestConfig config, ResponseCallbackOf<M> callback);

    template <class M>
    static Ref<NetworkRequest> CreateNetworkRequest(RequestFor<M> request, CallbackFor<M> callback) {
        if constexpr (std::is_void_v<M>) return CreateNetworkRequest(NetworkRequestConfig(std::move(request)), std::move(callback));
        else return CreateNetworkRequest<M>(NetworkRequestConfig(std::move(request)), std::move(callback));
    }

    // ---- The platform's own calls ----

    Ref<NetworkRequest> AutoLogin(ResponseCallbackOf<UserLoginResponse> callback);  // by the device alone
    Ref<NetworkRequest> Login(Ref<UserLoginRequest> request, ResponseCallbackOf<UserLoginResponse> callback);
    Ref<NetworkRequest> LogoutFromSso(SsoType type, ResponseCallback callback);
    Ref<NetworkRequest> GetRecoveryInfo(const Text& code, ResponseCallbackOf<UserLoginResponse> callback);
    Ref<NetworkRequest> CreateAccount(Ref<UserCreateRequest> request, ResponseCallbackOf<UserLoginResponse> callback);
    Ref<NetworkRequest> Open(Ref<OpenRequest> request, ResponseCallbackOf<OpenResponse> callback);
    Ref<NetworkRequest> Update(Ref<UserUpdateRequest> request, ResponseCallbackOf<UserUpdateResponse> callback);
    Ref<NetworkRequest> Update(Ref<GameCenterUpdateRequest> request, ResponseCallback callback);
    Ref<NetworkRequest> Update(Ref<GooglePlayGamesRequest> request, ResponseCallback callback);
    Ref<NetworkRequest> Update(Ref<SignInWithAppleUpdateRequest> request, ResponseCallback callback);
    Ref<NetworkRequest> AuthorizePusher(Ref<PusherAuthRequest> request, ResponseCallbackOf<PusherAuthResponse> callback);
    Ref<NetworkRequest> AuthorizePusher(Ref<PusherMultiAuthRequest> request, ResponseCallbackOf<PusherMultiAuthResponse> callback);

protected:
    template <class M>
    static ResponseCallback Untyped(ResponseCallbackOf<M> callback) {
        if (!callback) return nullptr;
        return [callback = std::move(callback)](Ref<Response> answer) {
            auto typed = answer.As<ResponseOf<M>>();
            callback(typed ? typed : Response::Failure<M>(answer->Error));
        };
    }
};

template <class M>
Ref<NetworkRequest> NetworkRequestFactory::CreateNetworkRequest(NetworkRequestConfig config, ResponseCallbackOf<M> callback) {
    return Make<NetworkRequest>(std::move(config), ResponseOf<M>::record, Untyped<M>(std::move(callback)));
}

}
