// The masters: sets of tiles that take turns, each earned with a currency of its own. content/server/masters.json.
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

// one set has just ended, one runs, the others are to come
std::vector<Ref<MetagameObjectDto>> MastersObjects();
// the masters' generic currency counts as the running event's
Text CreditedKey(const Text& commodityKey);

void DiscloseMastersCurrency(const Text& boxKey, PrizeBoxMetadata& box);
// What such a box holds of it, to who may take part; null to others. It is that of the event in which the box was won, or else the
// running one's.
Ref<PrizeBoxContentDto> GiveMastersCurrency(Call& call, const Text& boxKey, const Text& currency = {});

}
