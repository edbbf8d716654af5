// Accounts that are known by an e-mail address and a password. Of the password only a slow digest is kept.
#pragma once
#include "base/text.h"

namespace Kindrel {
class ErrorRow;
}

namespace Lexaro::Server {
using namespace Base;

class Database;
struct Call;

// None: the account has them from now on. What is empty stays as it was.
const Kindrel::ErrorRow* SetPassword(Database& database, int userId, const Text& email, const Text& password);
// 0: not the two together, or too many guesses
int FindByPassword(const Call& call, const Text& email, const Text& password);

}
