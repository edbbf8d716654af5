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

// their ids; none for what is no box
std::vector<Text> MakePrizeBoxes(Database& database, int userId, const Text& commodityKey, int count);
// to the stars in the boxes among them
void AddLeagueBonus(Database& database, const std::vector<Ref<GrantedRewardDto>>& won);

// Unopened ones wait in the inbox, a few in an entry. Such an entry is called like its oldest box, so whoever is opening that one
// knows the rest of it.
std::vector<Ref<LexaroRewardInboxEntryModel>> UnopenedBoxes(Database& database, int userId);
// none for any other entry
std::vector<Ref<GrantedRewardDto>> BoxesOfEntry(Database& database, int userId, const Text& id);
Text VersionOfUnopenedBoxes(Database& database, int userId);  // another one whenever a box comes or goes

void DiscloseOdds(CommodityDto& commodity);
void AwardPrizeBox(Call& call, const GameDetailDto& game);  // to its winner, once

}
