// Albums, their cards and the packs that hold them: content/server/collections.json. A pack's cards are drawn when it is opened.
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
// their ids
std::vector<Text> MakeCardPacks(Database& database, int userId, const Text& commodityKey, int count);
void AddCollectionCommodities(OrderedMap<Text, Ref<CommodityDto>>& commodities);
int CardRarity(const Text& commodityKey);  // from 1 to 4; 0 for what is no card
int CompletedSets(Database& database, int userId);  // whose prizes he has
bool CanDrawTile(Database& database, int userId, bool byMasterCoins);  // he has the coins
// what comes on top of its prizes just now
std::vector<Ref<LineItemAdjustmentDto>> PackManiaBonus(GameMode mode);
int PackManiaMultiplier(const Text& fixedEventId, GameMode mode);  // of the packs to be won there
void AddPackManiaBonus(Call& call, GameMode mode, TreeClimbRewardResponse& prizes);  // and grants it

}
