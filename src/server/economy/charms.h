// Charms are advantages for a limited time. content/server/charms.json lists them. A player gets a charm with
// its token, such as "Charm.UnlimitedDuels.30m".
#pragma once
#include "metagame/api/records/charms.h"
#include "server/core/database.h"

namespace Lexaro {
struct CommodityDto;
}

namespace Lexaro::Server {

// The player's active charm of that group, or null.
Ref<UserCharmDto> ActiveCharm(Database& database, int userId, const Text& group);

// Called when the server's date has moved by `by`. Charms keep the time that they had left.
void MoveCharms(Database& database, TimeSpan by);
// Gives the player the charms for `count` tokens. Returns false if the key isn't that of a token.
bool GrantCharms(Database& database, int userId, const Text& commodityKey, int count);
// The current key of a commodity. It differs from `commodityKey` if an update has renamed the token.
Text CurrentKeyOf(const Text& commodityKey);
// The kinds of charms, and their tokens.
std::vector<Ref<CommodityDto>> CharmCommodities();

}
