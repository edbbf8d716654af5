// Prize boxes: content/server/prize_boxes.json. What one holds is drawn when it is opened.
#pragma once
#include "server/core/call.h"

namespace Kindrel {
struct GrantedRewardDto;
}

namespace Lexaro {
struct CommodityDto;
struct GameDetailDto;
struct LexaroRewardInboxEntryModel;
}

namespace Lexaro::Server {

std::vector<Text> MakePrizeBoxes(Database& database, int userId, const Text& commodityKey, int count);  // their ids; none for what is no box
void AddLeagueBonus(Database& database, const std::vector<Ref<GrantedRewardDto>>& won);                       // to the stars in the boxes among them
Text UnopenedBox(Database& database, int userId, const Text& id);  // its commodity, while it is his to open
std::vector<Ref<LexaroRewardInboxEntryModel>> UnopenedBoxes(Database& database, int userId);  // as the inbox lists them
void DiscloseOdds(CommodityDto& commodity);
void AwardPrizeBox(Call& call, const GameDetailDto& game);  // to its winner, once

}
