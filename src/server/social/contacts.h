// Who knows whom by telephone.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

// whose numbers stand in his address book, also if they hide
std::set<int> ContactsOf(Database& database, int userId);
// the other's number stands in the player's address book
bool IsContact(Database& database, int userId, int otherId);

}
