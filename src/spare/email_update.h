// Sets the player's address; whoever has it already is signed in, once he has said his password.
#pragma once
#include "platform/foundation/errors.h"
#include "platform/services/user_service.h"

namespace Kindrel {

// An absent password stays as it is.
inline void UpdateEmail(const Text& email, const Text& password, UserService::AskPassword askPassword,
    UserService::Done callback) {
    if (email.Empty()) throw InvalidArgument("email");
    auto request = Make<UserUpdateRequest>();
    request->Email = email;
    request->Password = password;
    Service<UserService>()->Update(request,
        [email, askPassword = std::move(askPassword), callback = std::move(callback)](
            const Ref<Error>& error) mutable {
            if (!askPassword || !Errors::Users::EmailInUse.Is(error)) return callback(error);
            askPassword([email, callback = std::move(callback)](const Text& said) mutable {
                auto login = Make<UserLoginRequest>();
                login->Email = email;
                login->Password = said;
                Service<UserService>()->Login(login, std::move(callback), true);
            });
        });
}

}
