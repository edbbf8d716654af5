// Perks for a while: content/server/charms.json. Whoever is credited a token, "Charm.UnlimitedDuels.30m", gets its charm.
#pragma once
#include "metagame/api/records/charms.h"
#include "server/core/database.h"

namespace Lexaro {
struct CommodityDto;
}

namespace Lexaro::Server {

Ref<UserCharmDto> ActiveCharm(Database& database, int userId, const Text& group);  // or null

void MoveCharms(Database& database, TimeSpan by);  // those that run, when the date has moved by that much
bool GrantCharms(Database& database, int userId, const Text& commodityKey, int count);  // false: it is no token
Text KeyOfToday(const Text& commodityKey);                                              // another, if an update has renamed the token
std::vector<Ref<CommodityDto>> CharmCommodities();                                      // the kinds and the tokens

}
