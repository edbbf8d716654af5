// Who knows whom by telephone.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

bool IsContact(Database& database, int userId, int otherId);  // the other's number stands in the player's address book

}
