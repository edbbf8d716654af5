// Whom players do not want to hear, or to have anything to do with.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

bool HasBlocked(Database& database, int userId, int otherId);
// who has blocked him, or he them
std::set<int> FindApart(Database& database, int userId, const std::vector<int>& others);
// those of them whom he has blocked or muted
std::set<int> Unheard(Database& database, int userId, const std::set<int>& senders);
bool HasMutedRoom(Database& database, int userId, const Text& roomId);

}
