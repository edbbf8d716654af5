#include "platform/services/email_sign_in.h"

#include "platform/foundation/api/records/account_routes.h"
#include "platform/network/network_service.h"

namespace Kindrel::EmailSignIn {

template <class R>
static Ref<R> Named(const Text& email, const Text& password) {
    if (email.Empty() || password.Empty()) throw InvalidArgument("An e-mail address and a password");
    auto request = Make<R>();
    request->Email = email;
    request->Password = password;
    return request;
}

void Login(const Text& email, const Text& password, UserService::Done callback) {
    Service<UserService>()->Login(Named<UserLoginRequest>(email, password), std::move(callback));
}

void Create(const Text& email, const Text& password, UserService::Done callback, const Text& name) {
    Service<UserService>()->Create(Named<UserCreateRequest>(email, password), name, std::move(callback));
}

void Update(const Text& email, const Text& password, UserService::Done callback) {
    auto request = Make<UserUpdateRequest>();
    request->Email = email;
    request->Password = password;
    auto take = [callback = std::move(callback)](const auto& answer) { callback(answer->Error); };
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::UpdateUser(request), std::move(take)));
}

}
