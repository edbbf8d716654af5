// The phone numbers that players have verified, and those in their address books.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

// The players whose numbers are in the user's address book, also those who hide from searches.
std::set<int> ContactsOf(Database& database, int userId);
// Whether the other player's number is in the user's address book. False if the other player hides from
// searches, or has blocked the user.
bool IsContact(Database& database, int userId, int otherId);

}
