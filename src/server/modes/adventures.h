// Adventures: each player's progress in the current one, the player's hearts, and the games of the levels.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

int AdventureLevel(Database& database, int userId);  // levels won in the current adventure
void RefillHearts(Database& database, int userId);  // adds the hearts that are due by now

}
