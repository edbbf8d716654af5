// Accounts with an e-mail address and a password. The database has only a slow digest of each password.
#pragma once
#include "base/text.h"

namespace Kindrel {
class ErrorRow;
}

namespace Lexaro::Server {
using namespace Base;

class Database;
struct Call;

// Sets the address and the password of an account. If one of them is empty, it stays as it was. Returns why
// they were refused, or null.
const Kindrel::ErrorRow* SetPassword(Database& database, int userId, const Text& email, const Text& password);
// The id of the user with this address and password. 0 if there is none, or after too many wrong guesses.
int FindByPassword(const Call& call, const Text& email, const Text& password);

}
