// How a text speaks of goods.
#pragma once
#include "base/text.h"

namespace Lexaro {
using namespace Base;

Text CommodityAmount(const Text& commodityKey, int quantity);  // "300 Gems"
// "gemmes" for "Gemmes": many languages give goods no capital
Text InSentence(const Text& commodityName);

}
