// Lists everything that this server can do. A new feature is added in features.cpp, and nowhere else.
#pragma once
#include "server/core/router.h"

namespace Lexaro::Server {

// Registers the services that tell the game's rules about players.
void RegisterServices(Database& database);
RouterHooks MakeRouterHooks();

// Looks for damaged games and profiles in a new copy of the database. If there are any, this
// pauses the router, restores them in the database from the old copy, and returns true. Then the
// database has to be copied again. `newCopy` may also be the database itself.
bool RestoreDamagedRecords(Database& database, const std::filesystem::path& newCopy,
    const std::filesystem::path& oldCopy, const std::function<std::unique_lock<std::mutex>()>& pauseRouter);

// Called when the copy replaces a damaged database, or a backup program has put back an earlier one. Raises
// the versions of all running games in the file. Clients may know later versions, and refuse older ones.
void RaiseGameVersions(const std::filesystem::path& file);

}
