// All that this server can do. A new feature is entered in rooms.cpp, and nowhere else.
#pragma once
#include "server/core/router.h"

namespace Lexaro::Server {

void RegisterServices(Database& database);  // what the game's rules ask about players
Rooms AllRooms();

// Games and profiles that can't be read in a new copy of the database: those that the old one has whole are put back. Pauses the
// router only then. Says whether another copy is to be made.
bool PutBackDamaged(Database& database, const std::filesystem::path& copy, const std::filesystem::path& old,
    const std::function<std::unique_lock<std::mutex>()>& pause);

// of running matches, before it is played on: clients know later ones, and refuse older
void RaiseVersions(const std::filesystem::path& copy);

}
