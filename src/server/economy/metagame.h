#pragma once
#include "metagame/api/records/metagame_objects.h"
#include "rules/play/api/player_services.h"
#include "server/core/database.h"

namespace Lexaro::Server {

Ref<ManifestResponse> AllMetagameObjects();
std::vector<Ref<UserMetagameObjectDto>> MetagameObjectsOf(Database& database, int userId);
// that he has: what others may see
std::vector<Ref<UserMetagameObjectDto>> TilesOf(Database& database, int userId);
bool HasQuickReaction(Database& database, int userId, const Text& key);
Ref<MetagameObjectDto> FindMetagameObject(const Text& key);  // or null
bool IsLocked(Database& database, int userId, const Text& key);  // "Lock.Duels"; what has no lock is open
Ref<UserMetagameObjectDto> StateOf(Database& database, int userId, const MetagameObjectDto& object);

// For the rules of a match.
struct MetagameObjects : ICommonMetagameObjectService {
    Ref<MetagameObjectDto> GetObjectByKey(const Text& key) override { return FindMetagameObject(key); }
    std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int userId, MetagameObjectType type) override;
};

std::vector<Ref<CommodityDto>> CosmeticCommodities();  // one for each object that has a category

}
