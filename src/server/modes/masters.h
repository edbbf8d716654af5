// The masters event (content/server/masters.json): sets of tiles that take turns. Players earn the tiles of
// each set with a currency of its own.
#pragma once
#include "metagame/api/records/metagame_objects.h"
#include "server/core/call.h"

namespace Kindrel {
struct PrizeBoxContentDto;
}

namespace Lexaro {
struct PrizeBoxMetadata;
}

namespace Lexaro::Server {

// All metagame objects of the masters. The currencies have the dates of their events: the previous event, the
// current one, and those that follow.
std::vector<Ref<MetagameObjectDto>> MastersObjects();
// The key under which a player's inventory counts a commodity. The generic masters currency becomes that of
// the current event. All other keys are returned as they are.
Text InventoryKeyOf(const Text& commodityKey);

// Adds the masters currency to the description of what a prize box can hold.
void DiscloseMastersCurrency(const Text& boxKey, PrizeBoxMetadata& box);
// Gives the caller the masters currency of an opened prize box. Returns null if there is none in such boxes,
// or if the masters are still locked for the caller. `currency` is that of the event in which the player got
// the box. If it is empty, the current event's currency is used.
Ref<PrizeBoxContentDto> GiveMastersCurrency(Call& call, const Text& boxKey, const Text& currency = {});

}
