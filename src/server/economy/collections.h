// Albums, their cards and the packs that hold them: content/server/collections.json. A pack's cards are drawn when it is opened.
#pragma once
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
std::vector<Text> MakeCardPacks(Database& database, int userId, const Text& commodityKey, int count);  // their ids
void AddCollectionCommodities(OrderedMap<Text, Ref<CommodityDto>>& commodities);
void AddPackManiaBonus(Call& call, GameMode mode, TreeClimbRewardResponse& prizes);  // grants what comes on top of them just now

}
