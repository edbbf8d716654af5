// Who knows whom by telephone.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

std::set<int> ContactsOf(Database& database, int userId);  // whose numbers stand in his address book, also if they hide
bool IsContact(Database& database, int userId, int otherId);  // the other's number stands in the player's address book

}
