// The home that a player furnishes with what he owns. Some of its items carry a charm: rules/modes/charm_rules.h.
#pragma once
#include "metagame/api/records/home_turf.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro::HomeTurf {

void GetCharms(CallbackFor<CharmsManifestResponse> callback);
void Equip(
    std::vector<Text> equipKeys, std::vector<Text> unequipKeys, CallbackFor<std::vector<Text>> callback);
// so much of each one's charge
void Consume(OrderedMap<Text, int64_t> items, CallbackFor<std::vector<Text>> callback);

}
