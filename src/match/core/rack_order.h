// How the player has left the tiles: the order on the rack, and those laid but not played. Kept on this device, for each
// game.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

void SaveRackOrder(const Text& gameId, const std::vector<Text>& letters);
// new ones take the places of those that are gone
std::vector<Text> InRackOrder(const Text& gameId, const std::vector<Text>& letters);

using LaidLetters = OrderedMap<int, Text>;  // by square; of a blank " " and the letter it stands for
void SaveLaidLetters(const Text& gameId, const LaidLetters& letters);
LaidLetters GetLaidLetters(const Text& gameId);

void ForgetTiles(const Text& gameId);  // the game is gone

}
