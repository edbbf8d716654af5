// Metagame objects: locks, tile styles, frames, cards and other things that players unlock, earn or buy.
#pragma once
#include "metagame/api/records/metagame_objects.h"
#include "rules/play/api/player_services.h"
#include "server/core/database.h"

namespace Lexaro::Server {

Ref<ManifestResponse> AllMetagameObjects();
std::vector<Ref<UserMetagameObjectDto>> MetagameObjectsOf(Database& database, int userId);
// The tile styles that the player owns. Others may see them.
std::vector<Ref<UserMetagameObjectDto>> TilesOf(Database& database, int userId);
bool HasQuickReaction(Database& database, int userId, const Text& key);
Ref<MetagameObjectDto> FindMetagameObject(const Text& key);  // or null
// Whether a lock such as "Lock.Duels" is closed for the player. False if there is no such lock.
bool IsLocked(Database& database, int userId, const Text& key);
// Finds out what the player has reached with an object. The server remembers when it has first found that the
// player has it. From then on, the player keeps it.
Ref<UserMetagameObjectDto> UpdateObjectState(Database& database, int userId, const MetagameObjectDto& object);

// Answers the questions that the rules of a match ask about metagame objects.
struct MetagameObjects : ICommonMetagameObjectService {
    Ref<MetagameObjectDto> GetObjectByKey(const Text& key) override { return FindMetagameObject(key); }
    std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int userId, MetagameObjectType type) override;
};

// A commodity for each object that has a category.
std::vector<Ref<CommodityDto>> CosmeticCommodities();

}
