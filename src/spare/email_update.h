// Changes the email address of the player's account. If another account has this address, the player can sign
// in to that account with its password.
#pragma once
#include "platform/foundation/errors.h"
#include "platform/services/user_service.h"

namespace Kindrel {

// If `password` is absent, the account keeps its password.
inline void UpdateEmail(const Text& email, const Text& password, UserService::PasswordPrompt askPassword,
    UserService::ErrorCallback callback) {
    if (email.Empty()) throw InvalidArgument("email");
    auto request = Make<UserUpdateRequest>();
    request->Email = email;
    request->Password = password;
    Service<UserService>()->Update(request,
        [email, askPassword = std::move(askPassword), callback = std::move(callback)](
            const Ref<Error>& error) mutable {
            if (!askPassword || !Errors::Users::EmailInUse.Is(error)) return callback(error);
            askPassword([email, callback = std::move(callback)](const Text& enteredPassword) mutable {
                auto login = Make<UserLoginRequest>();
                login->Email = email;
                login->Password = enteredPassword;
                Service<UserService>()->Login(login, std::move(callback), true);
            });
        });
}

}
