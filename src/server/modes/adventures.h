// Adventures: how far each player has come in the one that runs, his hearts, and the games of its levels.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

int AdventureLevel(Database& database, int userId);  // those that he has won in the running one
void RefillHearts(Database& database, int userId);  // by those that have come with time

}
