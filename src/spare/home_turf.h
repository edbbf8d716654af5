// Requests about the player's home, which the player furnishes with items. Some items have a charm
// (rules/modes/charm_rules.h).
#pragma once
#include "metagame/api/records/home_turf.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro::HomeTurf {

void GetCharms(CallbackFor<CharmsManifestResponse> callback);
void Equip(
    std::vector<Text> equipKeys, std::vector<Text> unequipKeys, CallbackFor<std::vector<Text>> callback);
// Uses up some of the items' charge. `items` has the amounts by commodity key.
void Consume(OrderedMap<Text, int64_t> items, CallbackFor<std::vector<Text>> callback);

}
