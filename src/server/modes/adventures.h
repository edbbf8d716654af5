// Adventures: how far each player has come in the one that runs, his hearts, and the games of its levels.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

void RefillHearts(Database& database, int userId);  // by those that have come with time

}
