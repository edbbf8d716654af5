// Albums of cards, and the packs that hold the cards. content/server/collections.json lists them. The cards
// of a pack are drawn when it is opened.
#pragma once
#include "platform/foundation/api/records/inventory.h"
#include "server/core/call.h"

namespace Kindrel {
struct TreeClimbRewardResponse;
}

namespace Lexaro {
struct CommodityDto;
enum class GameMode : int32_t;
}

namespace Lexaro::Server {

bool AreCollectionsOn();
bool IsCardPack(const Text& commodityKey);
// Returns the ids of the new packs.
std::vector<Text> MakeCardPacks(Database& database, int userId, const Text& commodityKey, int count);
void AddCollectionCommodities(OrderedMap<Text, Ref<CommodityDto>>& commodities);
int CardRarity(const Text& commodityKey);  // from 1 to 4; 0 if it isn't a card
int CompletedSetCount(Database& database, int userId);  // those whose prize the player has claimed
int OpenedPackCount(Database& database, int userId);
// Whether the player has enough master coins for a tile, or else enough coins of an album.
bool CanDrawTile(Database& database, int userId, bool byMasterCoins);
// The packs that the current pack mania adds to the player's prizes in a mode.
std::vector<Ref<LineItemAdjustmentDto>> PackManiaBonus(int userId, GameMode mode);
// By how much this fixed event multiplies the packs that players win in a mode.
int PackManiaMultiplier(const Text& fixedEventId, GameMode mode);
// Adds the current bonus to `prizes` and gives it to the player.
void AddPackManiaBonus(Call& call, GameMode mode, TreeClimbRewardResponse& prizes);

}
