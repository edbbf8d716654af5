// Remembers for each game how the player has left the tiles: their order on the rack, and which ones are laid
// but not played. This is kept on the device.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

void SaveRackOrder(const Text& gameId, const std::vector<Text>& letters);
// Puts the letters in the saved order. New letters take the places of those that are gone.
std::vector<Text> InSavedRackOrder(const Text& gameId, const std::vector<Text>& letters);

// By square. For a blank, it's " " and the letter that the blank stands for.
using LaidLetters = OrderedMap<int, Text>;
void SaveLaidLetters(const Text& gameId, const LaidLetters& letters);
LaidLetters GetLaidLetters(const Text& gameId);

void DeleteSavedTiles(const Text& gameId);  // when the game is gone

}
