// All that this server can do. A new feature is entered in rooms.cpp, and nowhere else.
#pragma once
#include "server/core/router.h"

namespace Lexaro::Server {

void RegisterServices(Database& database);  // what the game's rules ask about players
Rooms AllRooms();

}
