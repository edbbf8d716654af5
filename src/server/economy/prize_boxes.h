// Prize boxes, which content/server/prize_boxes.json describes. What a box holds is drawn
// when the player opens it.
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

// Returns the ids of the new boxes, or nothing if the commodity isn't a prize box.
std::vector<Text> MakePrizeBoxes(Database& database, int userId, const Text& commodityKey, int count);
// Marks the prize boxes among these rewards. Their stars get the bonus of the player's league.
void AddLeagueBonus(Database& database, const std::vector<Ref<GrantedRewardDto>>& won);

// Unopened boxes wait in the inbox, several of them in an entry. The entry has the id of its oldest box, so
// that the others can be found from that one.
std::vector<Ref<LexaroRewardInboxEntryModel>> UnopenedBoxes(Database& database, int userId);
// The boxes in such an entry. There are none for other entries.
std::vector<Ref<GrantedRewardDto>> BoxesOfEntry(Database& database, int userId, const Text& id);
Text VersionOfUnopenedBoxes(Database& database, int userId);  // changes when a box is added or opened

// Adds the possible contents and their odds to the description of a prize box.
void DiscloseOdds(CommodityDto& commodity);
// Gives the winner of a game a prize box, once for each game.
void AwardPrizeBox(Call& call, const GameDetailDto& game);

}
