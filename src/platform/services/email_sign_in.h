// Accounts by e-mail address and password, besides those that a device knows by itself. No error is success.
#pragma once
#include "platform/services/user_service.h"

namespace Kindrel::EmailSignIn {

void Login(const Text& email, const Text& password, UserService::Done callback);
void Create(const Text& email, const Text& password, UserService::Done callback, const Text& name = nullptr);

// Of the account that is signed in; what is empty stays.
void Update(const Text& email, const Text& password, UserService::Done callback);

}
