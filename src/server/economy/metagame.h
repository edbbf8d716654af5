#pragma once
#include "metagame/api/records/metagame_objects.h"
#include "server/core/database.h"

namespace Lexaro::Server {

std::vector<Ref<UserMetagameObjectDto>> MetagameObjectsOf(Database& database, int userId);
bool HasQuickReaction(Database& database, int userId, const Text& key);
Ref<MetagameObjectDto> FindMetagameObject(const Text& key);  // or null
bool IsLocked(Database& database, int userId, const Text& key);  // "Lock.Duels"; what has no lock is open
Ref<UserMetagameObjectDto> StateOf(Database& database, int userId, const MetagameObjectDto& object);

std::vector<Ref<CommodityDto>> CosmeticCommodities();  // one for each object that has a category

}
