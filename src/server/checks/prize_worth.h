// Estimates what prizes are worth, so that the build can mention a first prize that is worth less than the second.
// Only the build uses this.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

using Quantities = std::map<Text, double>;  // by commodity

// Reads {"Coins": 5}, or a list such as [{"CommodityKey": "Coins", "Quantity": 5}].
Quantities ReadQuantities(const Value& prizes);

// In coins, roughly. Absent if one of the commodities has no known worth.
std::optional<double> WorthOf(const Quantities& prizes);
// Whether `prizes` are clearly worth less than `others`. False if nobody can tell.
bool AreWorthLess(const Quantities& prizes, const Quantities& others);

}
