// Players can block or mute each other, and mute chat rooms.
#pragma once
#include "server/core/database.h"

namespace Lexaro::Server {

bool HasBlocked(Database& database, int userId, int otherId);
// Those of the others who have blocked the user, or whom the user has blocked.
std::set<int> FindBlockedEitherWay(Database& database, int userId, const std::vector<int>& others);
// Those of the senders whom the user has blocked or muted.
std::set<int> FindIgnoredSenders(Database& database, int userId, const std::set<int>& senders);
bool HasMutedRoom(Database& database, int userId, const Text& roomId);

}
