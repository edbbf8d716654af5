// The order in which the player has put the letters on the rack: kept on this device, for each game.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

void SaveRackOrder(const Text& gameId, const std::vector<Text>& letters);
std::vector<Text> InRackOrder(const Text& gameId, const std::vector<Text>& letters);  // new ones take the places of those that are gone

}
