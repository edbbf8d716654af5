// Names and amounts of commodities, as texts for the player.
#pragma once
#include "base/text.h"

namespace Lexaro {
using namespace Base;

Text CommodityAmount(const Text& commodityKey, int quantity);  // "300 Gems"
// The name as it is written within a sentence: "gemmes" for "Gemmes". Many languages don't
// capitalise such nouns.
Text InSentence(const Text& commodityName);

}
