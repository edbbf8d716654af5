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
// false: it is no token
bool GrantCharms(Database& database, int userId, const Text& commodityKey, int count);
// another, if an update has renamed the token
Text KeyOfToday(const Text& commodityKey);
// the kinds and the tokens
std::vector<Ref<CommodityDto>> CharmCommodities();

}
